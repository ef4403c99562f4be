#include "screens/frame/MainThread.h"

#include "runtime/tasks/Combine.h"
#include "runtime/tasks/Delay.h"

namespace Brackwen::Client {

void MainThread::Run(const std::function<void()>& work) {
    if (!work) return;
    if (std::this_thread::get_id() == _thread) return work();
    const Task<> done = Defer(_world.MainThread, work);
    done.Wait();
    done.ThrowUnlessSucceeded();
}

RoutineId MainThread::StartRoutine(Routine routine) {
    return _world.Routines.Start(std::move(routine), WeakTo<Object>(this));
}

Task<> MainThread::ScaledDelay(TimeSpan delay, CancellationToken token) {
    return Delay(_world.GameTime, delay, std::move(token));
}

} // namespace Brackwen::Client
