#pragma once
// Helpers for tasks that run in the background or have a timeout.
//
//     ForgetTask(SendReport(score));                                     // failures are reported to the handlers
//     AddOnForgottenTaskException(WeakDelegate(this, &ExceptionManager::HandleForgottenTaskException));
//
//     ForgetTask(Then(dispatched, [panel](const Task<bool>& done) { panel->Close(done.Result()); }));
//
//     TimeoutHandler<std::string> slow{TimeSpan::FromSeconds(1), [](const std::string& name) { LogSlow(name); }};
//     co_await WithTimeout(clock, LoadSounds(name), &slow, name);
#include "runtime/tasks/AggregateException.h"
#include "runtime/tasks/Combine.h"
#include "runtime/tasks/TaskCompletionSource.h"
#include "runtime/time/Clock.h"
#include "runtime/types/Delegate.h"

namespace Qz::DeferredClient {

// If the task fails, passes the failure to the handlers. They run in the current context, or wherever the task ends if
// `continueOnCapturedContext` is false. Cancellations aren't reported. If there are no handlers, the failure counts as
// unseen (runtime/tasks/UnseenFailures.h).
void ForgetTask(Task<> task, bool continueOnCapturedContext = true);

using ForgottenTaskHandler = Delegate<void(const AggregateException&)>;
void AddOnForgottenTaskException(ForgottenTaskHandler handler);
void RemoveOnForgottenTaskException(const ForgottenTaskHandler& handler);

// Returns a task that ends in the current context after `task` has ended, but never before this function returns.
// Throws InvalidOperationException if there is no current context.
Task<> NextTurnAfter(Task<> task);

// Calls `continuation` with the ended task in the current context, but never before this function returns. If the
// continuation returns a task, the task returned by Then ends with it.
template<class T, class F> auto Then(Task<T> task, F continuation) {
    Task<> turn = NextTurnAfter(task);
    return ContinueWith(std::move(turn), [task = std::move(task), continuation = std::move(continuation)](
                                             const Task<>&) mutable { return continuation(std::move(task)); });
}

// A timeout, and the function that is called when it expires.
template<class... Parameters> struct TimeoutHandler {
    TimeSpan Timeout;
    std::function<void(const Parameters&...)> HandleTimeout;
};

// Waits for the task to end, but no longer than `timeout`. When the timeout expires, calls `handleTimeout`, and the
// task continues. Failures of the task aren't propagated.
Task<> WithTimeout(IClock& clock, Task<> task, TimeSpan timeout, std::function<void()> handleTimeout);

// Does the same with the timeout and function of `handler`. If `handler` is null, returns the task itself. If the task
// is null, returns a completed task.
template<class... Parameters>
Task<> WithTimeout(IClock& clock, Task<> task, const TimeoutHandler<Parameters...>* handler,
                   std::type_identity_t<Parameters>... parameters) {
    if (!task) return CompletedTask();
    if (!handler) return task;
    return WithTimeout(clock, std::move(task), handler->Timeout,
                       [handle = handler->HandleTimeout, ... parameters = std::move(parameters)] {
                           if (handle) handle(parameters...);
                       });
}

// Completes `completion` with the outcome of the task. If the task has no result, uses a default value. Does nothing
// while the task is running.
template<class T, class U> void CompleteFromTask(const TaskCompletionSource<T>& completion, const Task<U>& task) {
    if (task.HasFailed())
        completion.SetFailures(task.AllFailures());
    else if (task.WasCancelled())
        completion.SetCancelled();
    else if (!task.HasSucceeded())
        return;
    else if constexpr (std::is_void_v<T>)
        completion.SetResult();
    else if constexpr (std::is_void_v<U>)
        completion.SetResult(T());
    else
        completion.SetResult(task.Result());
}

} // namespace Qz::DeferredClient
