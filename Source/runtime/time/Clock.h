#pragma once
// Where time comes from. Whoever waits or measures is given an IClock, so that a test can turn the hours by hand.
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

    // What the calendar says. Anyone may set it back.
    virtual DateTime UtcNow() const = 0;
    // The time since some start: it never runs back, and only differences mean anything.
    virtual TimeSpan Elapsed() const = 0;

    // Makes the call once, when Elapsed() reaches `when`, on the thread that the clock runs on. The call must not
    // raise.
    virtual Timer CallAt(TimeSpan when, std::function<void()> call) = 0;
};

} // namespace Qz
