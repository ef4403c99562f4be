#pragma once
// Reports the failures of tasks that were never noticed: nothing waited for the task or read its failure.
//
//     SetUnseenFailureHandler([](const std::exception_ptr& failure) { Log(MessageOf(failure)); });
//
// The handler is called on any thread, when the last handle of the failed task is destroyed. Until a handler is set,
// failures are written to the standard error stream.
#include <exception>
#include <functional>

namespace Qz {

void SetUnseenFailureHandler(std::function<void(const std::exception_ptr&)> handler);
void ReportUnseenFailure(const std::exception_ptr& failure) noexcept;

} // namespace Qz
