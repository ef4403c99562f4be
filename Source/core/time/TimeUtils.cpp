#include "core/time/TimeUtils.h"

#include "runtime/text/Format.h"
#include "runtime/text/TimeText.h"

namespace Qz::Core::Time::TimeUtils {

int64_t ToMillisecondsSinceUnixEpoch(DateTime time) {
    return TruncateTo<int64_t>((time - UnixEpoch).TotalMilliseconds());
}
int32_t ToSecondsSinceUnixEpoch(DateTime time) { return TruncateTo<int32_t>((time - UnixEpoch).TotalSeconds()); }

DateTime FromMillisecondsSinceUnixEpoch(int64_t milliseconds) { return DateTime::FromUnixMilliseconds(milliseconds); }
DateTime FromSecondsSinceUnixEpoch(int64_t seconds) { return DateTime::FromUnixSeconds(seconds); }

TimeSpan ToTimeSpan(Math::FixedPointNumber seconds) {
    return TimeSpan{seconds.MultiplyToLong(TimeSpan::cTicksPerSecond)};
}
Math::FixedPointNumber ToFixedPointNumber(TimeSpan span) {
    return Math::FixedPointNumber::Divide(span.ticks, TimeSpan::cTicksPerSecond);
}

int32_t IntSeconds(TimeSpan time) { return static_cast<int32_t>(time.ticks / TimeSpan::cTicksPerSecond); }
TimeSpan FromSeconds(int32_t seconds) { return FromMinutes(0, seconds); }
TimeSpan FromMinutes(int32_t minutes, int32_t seconds) {
    return TimeSpan{(int64_t{60} * minutes + seconds) * TimeSpan::cTicksPerSecond};
}

int32_t AbsoluteDay(DateTime date) { return (date - DateTime::MinValue).Days(); }
int32_t AbsoluteDayFromUnixEpoch(DateTime date) { return (date - UnixEpoch).Days(); }
int32_t AbsoluteDayFromUnixEpochCST(DateTime date) { return (date - UnixEpoch - TimeSpan::FromHours(6)).Days(); }

int64_t AbsoluteTimeChunkFromUnixEpoch(DateTime date, int32_t timeChunkInSeconds, int32_t timeZoneOffsetInHours) {
    if (timeChunkInSeconds == 0) return 0;
    const TimeSpan local = date - UnixEpoch + TimeSpan::FromHours(timeZoneOffsetInHours);
    return TruncateTo<int64_t>(local.TotalSeconds()) / timeChunkInSeconds;
}

std::string ToExactString(DateTime date) { return TextOf(date.ToUniversalTime(), DATETIME_FORMAT); }
DateTime FromExactString(std::string_view str) { return ParseExact(str, DATETIME_FORMAT); }

std::string FormatTimeSpan(TimeSpan timeSpan) {
    const int32_t days = timeSpan.Days(), hours = timeSpan.Hours(), minutes = timeSpan.Minutes();
    if (days > 0) return Format("{0}d {1}h {2}m", days, hours, minutes);
    if (hours > 0) return Format("{0}h {1}m", hours, minutes);
    if (minutes > 0) return Format("{0}m", minutes);
    return "NOW";
}

} // namespace Qz::Core::Time::TimeUtils
