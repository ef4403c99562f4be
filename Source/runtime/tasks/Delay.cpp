#include "runtime/tasks/Delay.h"

#include "runtime/tasks/TaskCompletionSource.h"

namespace Qz {

Task<> Delay(IClock& clock, TimeSpan span, CancellationToken token) {
    if (span <= TimeSpan::Zero) co_return;
    token.ThrowIfCancellationRequested();
    TaskCompletionSource<> elapsed;
    const Task<> wait = elapsed.GetTask();
    // Only the timer's callback holds `elapsed`, and the clock owns the callback. Destroying the clock therefore also
    // destroys the waiting coroutine.
    const Timer timer = clock.CallAt(clock.Elapsed() + span, [elapsed = std::move(elapsed)] { elapsed.SetResult(); });
    const CancellationCallback wake(token, [timer] { timer.RunNow(); });
    co_await wait;
    token.ThrowIfCancellationRequested();
}

} // namespace Qz
