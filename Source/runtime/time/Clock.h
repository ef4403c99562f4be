#pragma once
// Where time comes from. Code that waits or measures time takes an IClock, so that tests can control the time.
//
//     TimeSpan start = clock.Elapsed();
//     Timer timer = clock.CallAt(start + TimeSpan::FromSeconds(5), [] { Remind(); });
//     timer.Cancel();
//
// Coroutines wait with `co_await Delay(clock, span)`, see runtime/tasks/Delay.h. The clocks are SystemClock,
// ManualClock and ScaledClock.
#include "runtime/time/DateTime.h"
#include "runtime/time/Timer.h"

#include <functional>

namespace Qz {

class IClock {
public:
    virtual ~IClock() = default;

    // The date and time of the calendar, which the user may set back.
    virtual DateTime UtcNow() const = 0;
    // The time since some start: it never goes back, and only differences mean anything.
    virtual TimeSpan Elapsed() const = 0;

    // Makes the call once, when Elapsed() reaches `when`, on the thread that the clock runs on. The call must not
    // throw.
    virtual Timer CallAt(TimeSpan when, std::function<void()> call) = 0;
};

} // namespace Qz
