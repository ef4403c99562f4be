#pragma once
// Provides access to the client's main thread, for other threads and for work that spans several frames.
//
//     engine->Run([hud] { hud->Show(); });                        // callable from any thread; waits for the work
//     co_await engine->ScaledDelay(TimeSpan::FromSeconds(2));     // in game time, which stops during pauses
//     co_await engine->ScaledDelay(TimeSpan::FromSeconds(2), token);
//
// The container also provides the MainThread as IEngineUtils and IEngineAsyncUtils.
#include "runtime/tasks/Cancellation.h"
#include "screens/EngineNames.h"
#include "screens/frame/IEngineUtils.h"

namespace Brackwen::Client {

class MainThread final : public Object, public DeferredClient::IEngineAsyncUtils {
public:
    explicit MainThread(World& world) : _world(world) {} // must be called on the main thread

    std::thread::id EngineThreadID() const override { return _thread; }
    SynchronizationContext& EngineSynchronizationContext() override { return _world.MainThread; }

    // Deadlocks if the main thread is waiting for the calling thread.
    void Run(const std::function<void()>& work) override;
    RoutineId StartRoutine(Routine routine) override;
    void StopRoutine(RoutineId routine) override { _world.Routines.Stop(routine); }

    Task<> ScaledDelay(TimeSpan delay) override { return ScaledDelay(delay, {}); }
    Task<> ScaledDelay(TimeSpan delay, CancellationToken token);

private:
    World& _world;
    const std::thread::id _thread = std::this_thread::get_id();
};

} // namespace Brackwen::Client
