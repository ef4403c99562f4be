#pragma once
// A reference-counted ManualClock, for services that keep their clock alive.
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
