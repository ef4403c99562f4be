#include "runtime/tasks/AggregateException.h"

namespace Qz {

namespace {

std::string MessageOfAll(const std::vector<std::exception_ptr>& failures) {
    std::string message = "One or more errors occurred.";
    for (const std::exception_ptr& failure : failures) message += " (" + MessageOf(failure) + ")";
    return message;
}

} // namespace

AggregateException::AggregateException(std::vector<std::exception_ptr> failures)
    : Exception(MessageOfAll(failures), failures.empty() ? nullptr : failures.front()), _failures(std::move(failures)) {
}

} // namespace Qz
