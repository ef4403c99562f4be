#include "core/time/TimeUtils.h"
#include "core/time/RelativeTime.h"
#include "runtime/Exception.h"

#include <gtest/gtest.h>

namespace Qz::Core::Time {
namespace {

DateTime At(CalendarTime time) { return DateTime(time, DateTimeKind::Utc); }

TEST(TimeUtils, CountsFromTheUnixEpoch) {
    const DateTime after = TimeUtils::UnixEpoch + TimeSpan::FromSeconds(1.9);
    const DateTime before = TimeUtils::UnixEpoch - TimeSpan::FromSeconds(0.5);
    EXPECT_EQ(TimeUtils::ToSecondsSinceUnixEpoch(after), 1);
    EXPECT_EQ(TimeUtils::ToSecondsSinceUnixEpoch(before), 0);
    EXPECT_EQ(TimeUtils::ToMillisecondsSinceUnixEpoch(before), -500);
    EXPECT_EQ(TimeUtils::FromMillisecondsSinceUnixEpoch(1900), after);
    EXPECT_EQ(TimeUtils::FromSecondsSinceUnixEpoch(-86400), At({1969, 12, 31}));
}

TEST(TimeUtils, CalculatesDayAndPeriodNumbers) {
    EXPECT_EQ(TimeUtils::AbsoluteDay(At({2, 1, 1, 23})), 365);
    EXPECT_EQ(TimeUtils::AbsoluteDayFromUnixEpoch(At({1970, 1, 2, 5})), 1);
    EXPECT_EQ(TimeUtils::AbsoluteDayFromUnixEpochCST(At({1970, 1, 2, 5})), 0);
    EXPECT_EQ(TimeUtils::AbsoluteDayFromUnixEpochCST(At({1970, 1, 2, 6})), 1);
    EXPECT_EQ(TimeUtils::AbsoluteTimeChunkFromUnixEpoch(At({1970, 1, 1, 2, 30}), 3600, 0), 2);
    EXPECT_EQ(TimeUtils::AbsoluteTimeChunkFromUnixEpoch(At({1970, 1, 1, 2, 30}), 3600, -1), 1);
    EXPECT_EQ(TimeUtils::AbsoluteTimeChunkFromUnixEpoch(At({1970, 1, 1, 2, 30}), 0, 0), 0);
}

TEST(TimeUtils, ConvertsSeconds) {
    EXPECT_EQ(TimeUtils::ToTimeSpan(Math::FixedPointNumber(1.5)), TimeSpan::FromSeconds(1.5));
    EXPECT_EQ(TimeUtils::ToFixedPointNumber(TimeSpan::FromSeconds(-1.5)), Math::FixedPointNumber(-1.5));
    EXPECT_EQ(TimeUtils::IntSeconds(TimeSpan::FromSeconds(-1.9)), -1);
    EXPECT_EQ(TimeUtils::FromMinutes(INT32_MAX, 1).ticks, (int64_t{INT32_MAX} * 60 + 1) * TimeSpan::cTicksPerSecond);
}

TEST(TimeUtils, ExactStringsParseBackToTheSameTime) {
    const DateTime moment = At({2024, 1, 31, 17, 5, 9, 1'234'567});
    EXPECT_EQ(TimeUtils::ToExactString(moment), "2024-01-31 17:05:09.1234567Z");
    EXPECT_EQ(TimeUtils::FromExactString(TimeUtils::ToExactString(moment.ToLocalTime())), moment);
    EXPECT_THROW(TimeUtils::FromExactString("2024-01-31 17:05:09Z"), FormatException);
}

TEST(TimeUtils, FormatsTimeSpansInDaysHoursAndMinutes) {
    const struct {
        TimeSpan span;
        const char* text;
    } cases[] = {
        {TimeSpan::FromMinutes(24 * 60 + 5), "1d 0h 5m"},
        {TimeSpan::FromHours(2), "2h 0m"},
        {TimeSpan::FromMinutes(3), "3m"},
        {TimeSpan::FromSeconds(59), "NOW"},
        {TimeSpan::FromDays(-3), "NOW"},
    };
    for (const auto& c : cases) EXPECT_EQ(TimeUtils::FormatTimeSpan(c.span), c.text);
}

TEST(RelativeTime, CountsInCalendarUnits) {
    using enum RelativeTime::TimeInterval;
    const struct {
        DateTime later, earlier;
        RelativeTime distance;
        RelativeTime::TimeInterval highest;
    } cases[] = {
        {At({2021, 3, 20}), At({2020, 12, 15}), {.Days = 5, .Months = 3}, Month},
        {At({2021, 3, 20}), At({2021, 1, 15}), {.Days = 64}, Day},
        {At({2022, 3, 15}), At({2021, 1, 15}), {.Months = 2, .Years = 1}, Year},
        {At({2023, 1, 15}), At({2021, 1, 15}), {.Years = 2}, Year},
        {At({2021, 5, 10}), At({2020, 5, 20}), {.Days = 20, .Months = 11}, Month},
        {At({2021, 1, 1, 1}), At({2020, 12, 31}), {.Hours = 1, .Days = 1}, Day},
        {At({2021, 3, 29}), At({2020, 2, 29}), {.Days = 1, .Months = 1, .Years = 1}, Year},
        {At({2021, 1, 2}), At({2021, 1, 1}), {.Days = 1}, Day},
        {At({2021, 1, 1, 0, 0, 1}), At({2020, 12, 31, 23, 58}), {.Seconds = 1, .Minutes = 2}, Minute},
    };
    for (const auto& c : cases) {
        RelativeTime::Relation relation;
        EXPECT_EQ(RelativeTime::GetRelativeTo(c.later, c.earlier, relation), c.distance);
        EXPECT_EQ(relation.HighestInterval, c.highest);
        EXPECT_TRUE(relation.ForwardInTime);
        EXPECT_EQ(RelativeTime::GetRelativeTo(c.earlier, c.later, relation), c.distance);
        EXPECT_FALSE(relation.ForwardInTime);
    }
    RelativeTime::Relation relation;
    EXPECT_EQ(RelativeTime::GetRelativeTo(cases[0].later, cases[0].later, relation), RelativeTime());
    EXPECT_FALSE(relation.ForwardInTime);
}

} // namespace
} // namespace Qz::Core::Time
