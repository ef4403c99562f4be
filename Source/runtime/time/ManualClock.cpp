#include "runtime/time/ManualClock.h"

#include "runtime/Exception.h"
#include "runtime/numbers/Checked.h"

#include <algorithm>

namespace Qz {

void ManualClock::Advance(TimeSpan span) {
    if (span < TimeSpan::Zero) throw ArgumentOutOfRangeException("span", "A clock doesn't run backwards.");
    const TimeSpan end = Elapsed() + span;
    for (std::optional<TimeSpan> due = _timers.NextDue(); due && *due <= end; due = _timers.NextDue()) {
        _elapsed = std::max(Elapsed(), *due);
        _timers.RunNext(*due);
    }
    _elapsed = std::max(Elapsed(), end);
}

void ScaledClock::AdvanceScaled(TimeSpan realSpan) {
    Advance(TimeSpan{CheckedTo<int64_t>(static_cast<float>(realSpan.ticks) * TimeScale)});
}

} // namespace Qz
