#pragma once
// A clock that is an Object, for containers that can only hold objects. It forwards all calls to another clock. That
// clock must outlive it.
//
//     services.AddInstance<IClock>(New<SharedClock>(clock));
#include "runtime/objects/Object.h"
#include "runtime/time/Clock.h"

namespace Qz {

class SharedClock final : public Object, public IClock {
public:
    explicit SharedClock(IClock& clock) : _clock(clock) {}
    DateTime UtcNow() const override { return _clock.UtcNow(); }
    TimeSpan Elapsed() const override { return _clock.Elapsed(); }
    Timer CallAt(TimeSpan when, std::function<void()> call) override { return _clock.CallAt(when, std::move(call)); }

private:
    IClock& _clock;
};

} // namespace Qz
