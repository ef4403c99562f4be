#pragma once
// The settings of a player's coordinated clock. They are passed as "time_coord" when a player is created or a session
// starts:
//
//     {"offset": 50000000, "debug_offset": 1.5, "scale": "2"}          // ticks, seconds, a fixed-point number
#include "core/numbers/FixedPointNumber.h"
#include "runtime/json/JsonValue.h"
#include "runtime/time/TimeSpan.h"

namespace Qz::DeferredSim {

struct TimeCoordinationParameters {
    TimeSpan Offset;      // server time minus device time
    TimeSpan DebugOffset; // added to the resulting time
    Core::Math::FixedPointNumber Scale = Core::Math::FixedPointNumber::One;
    int64_t QzID = 0; // the player's id

    // Missing values have the defaults above. A null `json` is treated as an empty object.
    static TimeCoordinationParameters FromJson(const JsonObject* json, int64_t qzid);
};

} // namespace Qz::DeferredSim
