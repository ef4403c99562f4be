#pragma once
// A UTC clock for clients, which never goes backwards. If simulated time followed the device's clock directly, it would
// stand still whenever the player sets that clock back, until the clock has caught up.
//
//     SystemClock device;
//     MonotonicUtcClock clock(device);          // starts at the device's time, then runs independently
//     clock.ResumeFrom(whereThePlayerEnded);    // overrides the start time
#include "runtime/time/Clock.h"

#include <atomic>

namespace Qz::DeferredSim {

class MonotonicUtcClock final : public IClock {
public:
    explicit MonotonicUtcClock(IClock& device) : Device(device), _start(device.UtcNow() - device.Elapsed()) {}

    void ResumeFrom(DateTime utcNow) { _start = utcNow - Elapsed(); } // must be called before the game uses the clock

    DateTime UtcNow() const override { return _start.load() + Elapsed(); }
    TimeSpan Elapsed() const override { return Device.Elapsed(); }
    Timer CallAt(TimeSpan when, std::function<void()> call) override { return Device.CallAt(when, std::move(call)); }

    IClock& Device;

private:
    std::atomic<DateTime> _start; // the UTC time at which the device's elapsed time was zero
};

} // namespace Qz::DeferredSim
