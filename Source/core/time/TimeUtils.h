#pragma once
// Converts DateTimes and TimeSpans to and from the formats in which they are stored, transmitted and displayed.
//
//     TimeUtils::FromSecondsSinceUnixEpoch(1614834367)             // 2021-03-04 05:06:07, UTC
//     TimeUtils::AbsoluteDayFromUnixEpochCST(now)                  // the number of the day; days begin at 6:00 UTC
//     TimeUtils::ToExactString(now)                                // "2021-03-04 05:06:07.1234567Z"
//     TimeUtils::FormatTimeSpan(wait)                              // "1d 0h 5m"
//
// Only ToExactString() converts local times to UTC. The other functions ignore a DateTime's Kind().
#include "core/numbers/FixedPointNumber.h"
#include "runtime/time/DateTime.h"

namespace Qz::Core::Time::TimeUtils {

inline constexpr std::string_view DATETIME_FORMAT = "yyyy-MM-dd HH:mm:ss.fffffffZ";
inline constexpr DateTime UnixEpoch = DateTime::UnixEpoch;

int64_t ToMillisecondsSinceUnixEpoch(DateTime time);
int32_t ToSecondsSinceUnixEpoch(DateTime time);
DateTime FromMillisecondsSinceUnixEpoch(int64_t milliseconds);
DateTime FromSecondsSinceUnixEpoch(int64_t seconds);

// Convert between time spans and seconds.
TimeSpan ToTimeSpan(Math::FixedPointNumber seconds);
Math::FixedPointNumber ToFixedPointNumber(TimeSpan span);
int32_t IntSeconds(TimeSpan time);
TimeSpan FromSeconds(int32_t seconds);
TimeSpan FromMinutes(int32_t minutes, int32_t seconds);

int32_t AbsoluteDay(DateTime date); // days since 1 January of year 1
int32_t AbsoluteDayFromUnixEpoch(DateTime date);
int32_t AbsoluteDayFromUnixEpochCST(DateTime date); // always at UTC-6, without daylight saving time
// Returns the number of the time period that contains `date`, or 0 if `timeChunkInSeconds` is 0.
int64_t AbsoluteTimeChunkFromUnixEpoch(DateTime date, int32_t timeChunkInSeconds, int32_t timeZoneOffsetInHours);

std::string ToExactString(DateTime date);
DateTime FromExactString(std::string_view str); // throws FormatException for any other format
std::string FormatTimeSpan(TimeSpan timeSpan);  // without seconds; "NOW" if less than a minute

} // namespace Qz::Core::Time::TimeUtils
