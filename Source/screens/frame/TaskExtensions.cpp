#include "screens/frame/TaskExtensions.h"

#include "runtime/tasks/Delay.h"

#include <algorithm>
#include <mutex>

namespace Qz::DeferredClient {

namespace {

std::mutex sMutex;

std::vector<ForgottenTaskHandler>& Handlers() {
    // The list is never destroyed, because tasks may fail until the very end.
    static auto& sHandlers = *new std::vector<ForgottenTaskHandler>;
    return sHandlers;
}

Task<> WaitForTurn(Task<> task) {
    if (task.HasEnded())
        co_await Yield();
    else
        co_await task.End();
}

Task<> ReportFailure(Task<> task) {
    co_await WaitForTurn(task);
    std::unique_lock lock(sMutex);
    const std::vector<ForgottenTaskHandler> handlers = Handlers();
    lock.unlock();
    if (handlers.empty() || !task.HasFailed()) co_return;
    const AggregateException failure = task.AllFailures();
    for (const ForgottenTaskHandler& handler : handlers) handler(failure);
}

} // namespace

void ForgetTask(Task<> task, bool continueOnCapturedContext) {
    const SynchronizationContext::Scope scope(continueOnCapturedContext ? SynchronizationContext::Current() : nullptr);
    (void)ReportFailure(std::move(task));
}

void AddOnForgottenTaskException(ForgottenTaskHandler handler) {
    std::lock_guard lock(sMutex);
    Handlers().push_back(std::move(handler));
}

void RemoveOnForgottenTaskException(const ForgottenTaskHandler& handler) {
    std::lock_guard lock(sMutex);
    const auto found = std::ranges::find(Handlers(), handler);
    if (found != Handlers().end()) Handlers().erase(found);
}

Task<> TurnAfter(Task<> task) {
    if (!SynchronizationContext::Current())
        throw InvalidOperationException("There is no current context in which the continuation could run.");
    return WaitForTurn(std::move(task));
}

Task<> WithTimeout(IClock& clock, Task<> task, TimeSpan timeout, std::function<void()> handleTimeout) {
    CancellationTokenSource inTime;
    const Task<> delay = Delay(clock, timeout, inTime.GetToken());
    const Task<> first = co_await WhenAny({task, delay});
    if (first == delay)
        handleTimeout();
    else
        inTime.Cancel();
}

} // namespace Qz::DeferredClient
