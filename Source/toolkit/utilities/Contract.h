#pragma once
// Checks preconditions and other contracts, and throws if they are violated.
//
//     Contract::RequiresNotNull(player, "player");
//     Contract::Requires<ArgumentException>(count > 0, "{0} is no count", count);
//     Contract::ReportFailure(Contract::ContractFailureKind::Invariant, "{0} of {1} slots", used, all);
//
// All functions except RequiresNotNull log the failure on the channel "Contracts" before they throw.
#include "core/logging/QzLogger.h"

namespace Qz::Core::Contract {

enum class ContractFailureKind : int32_t {
    Precondition,
    Postcondition,
    PostconditionOnException,
    Invariant,
    Assert,
    Assume
};

// Throws a `Failure` with its default message if the condition is false. `userMessage` is only logged.
template<class Failure, HasText... Args>
void Requires(bool condition, std::string_view userMessage, const Args&... args) {
    if (condition) return;
    QzLogger::LogError("Contracts", userMessage, args...);
    throw Failure();
}

template<class T> void RequiresNotNull(const T& value, std::string_view name) {
    if (value == nullptr) throw ArgumentNullException(std::string(name));
}

// Throws InvalidOperationException with the formatted message.
[[noreturn]] void ReportFailureWith(ContractFailureKind failureKind, std::string_view userMessage, TextArguments args);
template<HasText... Args>
[[noreturn]] void ReportFailure(ContractFailureKind failureKind, std::string_view userMessage, const Args&... args) {
    ReportFailureWith(failureKind, userMessage, std::initializer_list<TextArgument>{args...});
}

} // namespace Qz::Core::Contract
