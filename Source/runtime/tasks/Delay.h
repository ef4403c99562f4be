#pragma once
// Waits for a clock.
//
//     co_await Delay(clock, TimeSpan::FromMilliseconds(500));
//     co_await Delay(clock, TimeSpan::FromMinutes(2), token);     // cancelled when the token is
//
// Zero and less take no time, whatever the token says. Whoever waits for a clock that goes is destroyed.
#include "runtime/tasks/Cancellation.h"
#include "runtime/tasks/Task.h"
#include "runtime/time/Clock.h"

namespace Qz {

Task<> Delay(IClock& clock, TimeSpan span, CancellationToken token = {});

} // namespace Qz
