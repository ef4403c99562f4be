#include "screens/frame/TaskExtensions.h"

#include "runtime/tasks/Delay.h"

#include <algorithm>
#include <mutex>

namespace Qz::DeferredClient {

namespace {

std::mutex sMutex;

std::vector<ForgottenTaskHandler>& Handlers() {
    // Never destroyed, because tasks may still fail during shutdown.
    static auto& sHandlers = *new std::vector<ForgottenTaskHandler>;
    return sHandlers;
}

Task<> WaitAtLeastOneTurn(Task<> task) {
    if (task.HasEnded())
        co_await Yield();
    else
        co_await task.End();
}

Task<> ReportFailure(Task<> task) {
    co_await WaitAtLeastOneTurn(task);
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

Task<> NextTurnAfter(Task<> task) {
    if (!SynchronizationContext::Current())
        throw InvalidOperationException("There is no current context in which the continuation could run.");
    return WaitAtLeastOneTurn(std::move(task));
}

Task<> WithTimeout(IClock& clock, Task<> task, TimeSpan timeout, std::function<void()> handleTimeout) {
    CancellationTokenSource delayCancellation;
    const Task<> delay = Delay(clock, timeout, delayCancellation.GetToken());
    const Task<> first = co_await WhenAny({task, delay});
    if (first == delay)
        handleTimeout();
    else
        delayCancellation.Cancel();
}

} // namespace Qz::DeferredClient
