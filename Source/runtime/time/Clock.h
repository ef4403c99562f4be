#pragma once
// The interface of all clocks. Code that waits or measures time takes an IClock, so that tests can control the time.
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

    // Returns the current date and time. It goes backwards if the user sets back the device's clock.
    virtual DateTime UtcNow() const = 0;
    // Returns the time since an arbitrary start. It never goes backwards, and only differences are meaningful.
    virtual TimeSpan Elapsed() const = 0;

    // Invokes `call` once, when Elapsed() reaches `when`, on the thread that runs the clock. `call` must not throw.
    virtual Timer CallAt(TimeSpan when, std::function<void()> call) = 0;
};

} // namespace Qz
