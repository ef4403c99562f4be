#pragma once
// This clock shows a client the calendar's time, and never runs back. If the player sets the device's clock back,
// simulated time would otherwise stand still until that clock has caught up.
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
    const DateTime _utcAtStart; // the date at which the device's count of elapsed time began
};

} // namespace Qz::DeferredSim
