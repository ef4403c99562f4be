#pragma once
// Runs work on the engine's main thread. Other threads use these functions to access the engine, and the main thread
// uses them to defer work.
//
//     ForgetTask(RunAsync(engine, [hud] { hud->Show(); }));      // immediately if called on the main thread
//     co_await Defer(engine, [hud] { return hud->FadeOut(); });  // always in a later pump of the main thread
//     DelayedCall(engine, TimeSpan::FromSeconds(0.1), [hud] { hud->Refresh(); });
//
// If the engine or the work is null, nothing happens and the returned task has already ended.
#include "runtime/objects/Ref.h"
#include "runtime/tasks/RoutineHost.h"
#include "runtime/tasks/Task.h"

#include <functional>
#include <thread>

namespace Qz {
class SynchronizationContext;
}

namespace Qz::DeferredClient {

class IEngineUtils {
public:
    virtual ~IEngineUtils() = default;
    virtual std::thread::id EngineThreadID() const = 0;
    virtual void Run(const std::function<void()>& work) = 0; // runs `work` on the main thread and waits for it
    virtual RoutineId StartRoutine(Routine routine) = 0;     // delays in the routine use scaled time
    virtual void StopRoutine(RoutineId routine) = 0;
};

class IEngineAsyncUtils : public IEngineUtils {
public:
    virtual SynchronizationContext& EngineSynchronizationContext() = 0;
    virtual Task<> ScaledDelay(TimeSpan delay) = 0;
};

// An action, or a function that returns a task. In the second case, the work is done when the task ends. May be empty.
struct Work {
    Work(std::nullptr_t = nullptr) noexcept {}
    template<class F>
        requires(!std::same_as<F, Work> && std::invocable<F&>)
    Work(F function) {
        if constexpr (std::convertible_to<std::invoke_result_t<F&>, Task<>>)
            start = std::move(function);
        else
            action = std::move(function);
    }

    std::function<void()> action;
    std::function<Task<>()> start;
};

// Performs the work immediately on the current thread. If the work throws, the task fails.
Task<> Perform(Work work);

Task<> RunAsync(const Ref<IEngineAsyncUtils>& utils, Work work);
Task<> Defer(const Ref<IEngineAsyncUtils>& utils, Work work);

void DelayedCall(const Ref<IEngineUtils>& utils, TimeSpan delay, std::function<void()> action);
// Does nothing if the component is destroyed before the delay ends.
void DelayedCall(RoutineHost& host, const WeakRef<Object>& component, TimeSpan delay, std::function<void()> action);

} // namespace Qz::DeferredClient
