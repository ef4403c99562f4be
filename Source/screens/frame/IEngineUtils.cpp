#include "screens/frame/IEngineUtils.h"

#include "runtime/tasks/Combine.h"
#include "runtime/tasks/TaskCompletionSource.h"

namespace Qz::DeferredClient {

namespace {

Routine CallAfter(TimeSpan delay, std::function<void()> action) {
    co_await delay;
    action();
}

} // namespace

// A coroutine, so that `work` and its captures stay alive until the task ends.
Task<> Perform(Work work) {
    if (work.action) work.action();
    const Task<> task = work.start ? work.start() : Task<>();
    if (task) co_await task;
}

Task<> RunAsync(const Ref<IEngineAsyncUtils>& utils, Work work) {
    if (!utils) return CompletedTask();
    if (std::this_thread::get_id() == utils->EngineThreadID()) return Perform(std::move(work));
    return Defer(utils, std::move(work));
}

Task<> Defer(const Ref<IEngineAsyncUtils>& utils, Work work) {
    if (!utils || (!work.action && !work.start)) return CompletedTask();
    return Qz::Defer(utils->EngineSynchronizationContext(),
                     [work = std::move(work)]() mutable { return Perform(std::move(work)); });
}

void DelayedCall(const Ref<IEngineUtils>& utils, TimeSpan delay, std::function<void()> action) {
    if (utils && action) utils->StartRoutine(CallAfter(delay, std::move(action)));
}

void DelayedCall(RoutineHost& host, const WeakRef<Object>& component, TimeSpan delay, std::function<void()> action) {
    if (component.IsAlive() && action) host.Start(CallAfter(delay, std::move(action)), component);
}

} // namespace Qz::DeferredClient
