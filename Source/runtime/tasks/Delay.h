#pragma once
// Waits for a time span, as measured by a clock.
//
//     co_await Delay(clock, TimeSpan::FromMilliseconds(500));
//     co_await Delay(clock, TimeSpan::FromMinutes(2), token);     // cancelled together with the token
//
// A delay of zero or less ends immediately, even if the token is cancelled. Destroying the clock also destroys the
// coroutines that wait for it.
#include "runtime/tasks/Cancellation.h"
#include "runtime/tasks/Task.h"
#include "runtime/time/Clock.h"

namespace Qz {

Task<> Delay(IClock& clock, TimeSpan span, CancellationToken token = {});

} // namespace Qz
