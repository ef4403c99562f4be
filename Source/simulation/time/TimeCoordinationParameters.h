#pragma once
// How one player's coordinated clock is set. Comes with new players and new sessions, as "time_coord":
//
//     {"offset": 50000000, "debug_offset": 1.5, "scale": "2"}          // ticks, seconds, a fixed-point number
#include "core/numbers/FixedPointNumber.h"
#include "runtime/json/JsonValue.h"
#include "runtime/time/TimeSpan.h"

namespace Qz::DeferredSim {

struct TimeCoordinationParameters {
    TimeSpan Offset;      // from the device's clock to the server's
    TimeSpan DebugOffset; // added to the resulting time
    Core::Math::FixedPointNumber Scale = Core::Math::FixedPointNumber::One;
    int64_t QzID = 0; // the player

    // Missing values have the defaults above, and so do all if `json` is null.
    static TimeCoordinationParameters FromJson(const JsonObject* json, int64_t qzid);
};

} // namespace Qz::DeferredSim
