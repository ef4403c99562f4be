#pragma once
// Helpers for tasks that the client doesn't wait for, or not for long.
//
//     ForgetTask(SendReport(score));                                     // its failure goes to the handlers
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

// The handlers are called with the failure in the current context, or wherever the task ends if
// `continueOnCapturedContext` is false. They aren't called for a cancellation. Without handlers the failure counts as
// unseen (runtime/tasks/UnseenFailures.h).
void ForgetTask(Task<> task, bool continueOnCapturedContext = true);

using ForgottenTaskHandler = Delegate<void(const AggregateException&)>;
void AddOnForgottenTaskException(ForgottenTaskHandler handler);
void RemoveOnForgottenTaskException(const ForgottenTaskHandler& handler);

// Ends when the task has ended and the current context has its next turn; never immediately. Throws
// InvalidOperationException without a context.
Task<> TurnAfter(Task<> task);

// Calls back with the ended task in the current context, never from inside this call. If the callback returns a task,
// the result ends with that one.
template<class T, class F> auto Then(Task<T> task, F continuation) {
    Task<> turn = TurnAfter(task);
    return ContinueWith(std::move(turn), [task = std::move(task), continuation = std::move(continuation)](
                                             const Task<>&) mutable { return continuation(std::move(task)); });
}

// The handler for something that takes too long.
template<class... Parameters> struct TimeoutHandler {
    TimeSpan Timeout;
    std::function<void(const Parameters&...)> HandleTimeout;
};

// Waits for the task to end, but no longer than `timeout`. The task continues anyway, and its failure isn't passed
// on.
Task<> WithTimeout(IClock& clock, Task<> task, TimeSpan timeout, std::function<void()> handleTimeout);

// The same with the time-out of `handler`. Without a handler it returns the task itself, and without a task a completed
// one.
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

// Completes `completion` with the outcome of the task, or with an empty value if the task has none. Does nothing while
// the task runs.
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
