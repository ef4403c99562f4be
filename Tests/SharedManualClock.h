#pragma once
// A ManualClock for services that hold their clock.
//
//     const auto clock = New<SharedManualClock>();
//     clock->Advance(TimeSpan::FromSeconds(2));
#include "runtime/objects/Object.h"
#include "runtime/time/ManualClock.h"

namespace Qz {

struct SharedManualClock final : Object, ManualClock {
    using ManualClock::ManualClock;
};

} // namespace Qz
