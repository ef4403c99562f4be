#include "toolkit/utilities/Contract.h"

namespace Qz::Core::Contract {

void ReportFailureWith(ContractFailureKind failureKind, std::string_view userMessage, TextArguments args) {
    constexpr std::string_view cKinds[] = {"Precondition", "Postcondition", "PostconditionOnException",
                                           "Invariant",    "Assert",        "Assume"};
    std::string message(cKinds[static_cast<size_t>(failureKind)]);
    message += " contract failure: ";
    message += userMessage.empty() ? "<no additional info>" : userMessage;
    message = FormatOrRawWith(InvariantCulture(), message, args);
    QzLogger::LogError("Contracts", message);
    throw InvalidOperationException(message);
}

} // namespace Qz::Core::Contract
