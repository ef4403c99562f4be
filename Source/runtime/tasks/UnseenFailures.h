#pragma once
// Reports unobserved failures: those of tasks that nothing waited for, and whose failure nothing read.
//
//     SetUnseenFailureHandler([](const std::exception_ptr& failure) { Log(MessageOf(failure)); });
//
// The handler may be called on any thread, when the last handle of the failed task is destroyed. Until a handler is
// set, failures are written to the standard error stream.
#include <exception>
#include <functional>

namespace Qz {

void SetUnseenFailureHandler(std::function<void(const std::exception_ptr&)> handler);
void ReportUnseenFailure(const std::exception_ptr& failure) noexcept;

} // namespace Qz
