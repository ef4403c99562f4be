#include "runtime/tasks/Delay.h"

#include "runtime/tasks/TaskCompletionSource.h"

namespace Qz {

Task<> Delay(IClock& clock, TimeSpan span, CancellationToken token) {
    if (span <= TimeSpan::Zero) co_return;
    token.ThrowIfCancellationRequested();
    TaskCompletionSource<> elapsed;
    const Task<> wait = elapsed.GetTask();
    // The timer's callback, which the clock owns, holds `elapsed`. So if the clock is destroyed, the waiting coroutine
    // is destroyed, too.
    const Timer timer = clock.CallAt(clock.Elapsed() + span, [elapsed = std::move(elapsed)] { elapsed.SetResult(); });
    const CancellationCallback wake(token, [timer] { timer.RunNow(); });
    co_await wait;
    token.ThrowIfCancellationRequested();
}

} // namespace Qz
