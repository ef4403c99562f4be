#pragma once
// This clock shows a client the calendar's time, and never runs back. If the player sets the device's clock back,
// simulated time would otherwise stand still until that clock has caught up.
//
//     SystemClock device;
//     MonotonicUtcClock clock(device);          // starts with the device's time, and then runs on by itself
//     clock.GoOnFrom(whereThePlayerEnded);      // in place of the device's time
#include "runtime/time/Clock.h"

#include <atomic>

namespace Qz::DeferredSim {

class MonotonicUtcClock final : public IClock {
public:
    explicit MonotonicUtcClock(IClock& device) : Device(device), _start(device.UtcNow() - device.Elapsed()) {}

    void GoOnFrom(DateTime utcNow) { _start = utcNow - Elapsed(); } // call it before the game uses the clock

    DateTime UtcNow() const override { return _start.load() + Elapsed(); }
    TimeSpan Elapsed() const override { return Device.Elapsed(); }
    Timer CallAt(TimeSpan when, std::function<void()> call) override { return Device.CallAt(when, std::move(call)); }

    IClock& Device;

private:
    std::atomic<DateTime> _start; // the date at which the device's count of elapsed time began
};

} // namespace Qz::DeferredSim
