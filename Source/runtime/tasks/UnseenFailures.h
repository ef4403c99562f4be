#pragma once
// Where the failures of tasks go that nobody looked at: neither waited for, nor asked for.
//
//     SetUnseenFailureHandler([](const std::exception_ptr& failure) { Log(MessageOf(failure)); });
//
// The handler is called on any thread, when the last handle of the failed task goes. Until one is set, they are written
// to the standard error stream.
#include <exception>
#include <functional>

namespace Qz {

void SetUnseenFailureHandler(std::function<void(const std::exception_ptr&)> handler);
void ReportUnseenFailure(const std::exception_ptr& failure) noexcept;

} // namespace Qz
