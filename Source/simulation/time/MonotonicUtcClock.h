#pragma once
// The calendar's time for a client, which mustn't run back: simulated time can't, and would stand still until the
// device's clock has caught up. What the player does to that clock meanwhile doesn't matter.
//
//     SystemClock device;
//     MonotonicUtcClock clock(device);          // as the device showed it now, and from here on as time passes
#include "runtime/time/Clock.h"

namespace Qz::DeferredSim {

class MonotonicUtcClock final : public IClock {
public:
    explicit MonotonicUtcClock(IClock& device) : _device(device), _utcAtStart(device.UtcNow() - device.Elapsed()) {}

    DateTime UtcNow() const override { return _utcAtStart + Elapsed(); }
    TimeSpan Elapsed() const override { return _device.Elapsed(); }
    Timer CallAt(TimeSpan when, std::function<void()> call) override { return _device.CallAt(when, std::move(call)); }

private:
    IClock& _device;
    const DateTime _utcAtStart; // of what the device counts from
};

} // namespace Qz::DeferredSim
