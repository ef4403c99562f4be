#include "runtime/time/DateTime.h"

#include "runtime/Exception.h"

#include <algorithm>
#include <ctime>

namespace Qz {

namespace {

// Returns how far the device's local time is ahead of UTC.
TimeSpan LocalOffsetAt(int64_t utcTicks) {
    const time_t seconds = (utcTicks - DateTime::cUnixEpochTicks) / TimeSpan::cTicksPerSecond;
    tm fields{};
    localtime_r(&seconds, &fields);
    return TimeSpan{fields.tm_gmtoff * TimeSpan::cTicksPerSecond};
}

DateTime Clamped(int64_t ticks, DateTimeKind kind) {
    return DateTime(std::clamp(ticks, int64_t{0}, DateTime::cMaxTicks), kind);
}

} // namespace

void DateTime::RaiseOutOfRange(const char* paramName) {
    throw ArgumentOutOfRangeException(paramName, "The date and time must be between year 1 and year 9999.");
}

DateTime DateTime::ToUniversalTime() const {
    if (Kind() == DateTimeKind::Utc) return *this;
    const TimeSpan before = LocalOffsetAt(Ticks() - TimeSpan::cTicksPerDay);
    const TimeSpan after = LocalOffsetAt(Ticks() + TimeSpan::cTicksPerDay);
    const auto fits = [&](TimeSpan offset) { return LocalOffsetAt(Ticks() - offset.ticks) == offset; };
    // When daylight saving time begins or ends, one local hour is skipped or occurs twice. Times in that hour are
    // interpreted as standard time, which has the smaller offset.
    const TimeSpan offset = fits(before) == fits(after) ? std::min(before, after) : fits(before) ? before : after;
    return Clamped(Ticks() - offset.ticks, DateTimeKind::Utc);
}

DateTime DateTime::ToLocalTime() const {
    if (Kind() == DateTimeKind::Local) return *this;
    return Clamped(Ticks() + LocalOffsetAt(Ticks()).ticks, DateTimeKind::Local);
}

} // namespace Qz
