#include "runtime/Exception.h"
#include "runtime/time/ManualClock.h"

#include <gmock/gmock.h>

namespace Qz {
namespace {

TEST(TimeSpanTest, RoundsNumbersToWholeMilliseconds) {
    EXPECT_EQ(TimeSpan::FromMilliseconds(0.5).ticks, 10'000);
    EXPECT_EQ(TimeSpan::FromMilliseconds(-0.5).ticks, -10'000);
    EXPECT_EQ(TimeSpan::FromSeconds(1.0004).ticks, 10'000'000);
    EXPECT_EQ(TimeSpan::FromDays(-1.5).ticks, -36 * TimeSpan::cTicksPerHour);
    EXPECT_THROW(TimeSpan::FromDays(1e9), OverflowException);
    EXPECT_THROW(TimeSpan::FromSeconds(-1e300), OverflowException);
    EXPECT_THROW(TimeSpan::FromSeconds(std::numeric_limits<double>::quiet_NaN()), ArgumentException);
}

TEST(TimeSpanTest, PartsHaveTheSignOfTheSpan) {
    const TimeSpan span = -(TimeSpan::FromDays(1) + TimeSpan::FromMinutes(123.5) + TimeSpan::FromMilliseconds(7));
    EXPECT_EQ(span.Days(), -1);
    EXPECT_EQ(span.Hours(), -2);
    EXPECT_EQ(span.Minutes(), -3);
    EXPECT_EQ(span.Seconds(), -30);
    EXPECT_EQ(span.Milliseconds(), -7);
    EXPECT_EQ(TimeSpan::FromMinutes(90).TotalHours(), 1.5);
    EXPECT_THROW(-TimeSpan::MinValue, OverflowException);
    EXPECT_THROW(TimeSpan::MaxValue + TimeSpan{1}, OverflowException);
}

TEST(DateTimeTest, ConvertsEachDayToTheCalendarAndBack) {
    CalendarTime expected;
    // The calendar repeats every 400 years, so later dates needn't be tested.
    for (DateTime day; day < DateTime({402, 1, 1}); day += TimeSpan::FromDays(1)) {
        ASSERT_EQ(day.Calendar(), expected);
        ASSERT_EQ(DateTime(expected), day);
        if (++expected.day <= DaysInMonth(expected.year, expected.month)) continue;
        expected.day = 1;
        if (++expected.month <= 12) continue;
        expected.month = 1;
        ++expected.year;
    }
    EXPECT_EQ(expected, (CalendarTime{402, 1, 1}));
    EXPECT_EQ(DateTime::MaxValue.Calendar(), (CalendarTime{9999, 12, 31, 23, 59, 59, 9'999'999}));
    EXPECT_EQ(DateTime({2024, 2, 29}).DayOfWeek(), 4); // a Thursday
}

TEST(DateTimeTest, ThrowsIfADateDoesntExist) {
    for (const CalendarTime& wrong : std::vector<CalendarTime>{{0, 1, 1},
                                                               {10'000, 1, 1},
                                                               {2023, 0, 1},
                                                               {2023, 13, 1},
                                                               {2023, 2, 29},
                                                               {1900, 2, 29},
                                                               {2023, 1, 0},
                                                               {2023, 1, 1, 24},
                                                               {2023, 1, 1, 0, 60},
                                                               {2023, 1, 1, 0, 0, 60},
                                                               {2023, 1, 1, 0, 0, 0, 10'000'000}})
        EXPECT_THROW(DateTime{wrong}, ArgumentOutOfRangeException)
            << wrong.year << '-' << wrong.month << '-' << wrong.day;
    const TimeSpan tick{1};
    EXPECT_THROW(DateTime::MaxValue + tick, ArgumentOutOfRangeException);
    EXPECT_THROW(DateTime::MinValue - tick, ArgumentOutOfRangeException);
    EXPECT_THROW(DateTime::MinValue + TimeSpan::MinValue, ArgumentOutOfRangeException);
    EXPECT_THROW(DateTime::MaxValue - TimeSpan::MinValue, ArgumentOutOfRangeException);
    EXPECT_THROW(DateTime::FromUnixSeconds(INT64_MAX), ArgumentOutOfRangeException);
    EXPECT_EQ(DateTime::MaxValue - tick + tick, DateTime::MaxValue);
}

TEST(DateTimeTest, UnixTimeIsTruncatedTowardsTheEpoch) {
    const DateTime time({2021, 3, 4, 5, 6, 7, 1'239'999}, DateTimeKind::Local);
    EXPECT_EQ(time.ToUnixSeconds(), 1'614'834'367);
    EXPECT_EQ(time.ToUnixMilliseconds(), 1'614'834'367'123);
    EXPECT_EQ(DateTime::FromUnixMilliseconds(1'614'834'367'123), DateTime({2021, 3, 4, 5, 6, 7, 1'230'000}));
    EXPECT_EQ(DateTime::FromUnixSeconds(-1).Kind(), DateTimeKind::Utc);
    EXPECT_EQ((DateTime::UnixEpoch - TimeSpan{1}).ToUnixMilliseconds(), 0);
}

// Central European time is one hour ahead of UTC. During daylight saving time, it is two hours ahead. That period
// begins on the last Sunday in March and ends on the last Sunday in October, both at 01:00 UTC.
TEST(DateTimeTest, LocalTimeFollowsTheTimeZone) {
    const char* before = getenv("TZ");
    const std::string zone = before ? before : "";
    setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
    tzset();
    const auto utc = [](CalendarTime time) { return DateTime(time, DateTimeKind::Local).ToUniversalTime().Calendar(); };
    EXPECT_EQ(utc({2021, 1, 1, 0}), (CalendarTime{2020, 12, 31, 23}));
    EXPECT_EQ(utc({2021, 7, 1, 0}), (CalendarTime{2021, 6, 30, 22}));
    EXPECT_EQ(utc({2021, 10, 31, 1}), (CalendarTime{2021, 10, 30, 23}));
    EXPECT_EQ(utc({2021, 10, 31, 2, 30}), (CalendarTime{2021, 10, 31, 1, 30})); // occurs twice; the later time is used
    EXPECT_EQ(utc({2021, 3, 28, 2, 30}), (CalendarTime{2021, 3, 28, 1, 30}));   // skipped by the clock change
    const DateTime summer({2021, 7, 1, 12}, DateTimeKind::Utc);
    EXPECT_EQ(summer.ToLocalTime().Calendar().hour, 14);
    EXPECT_EQ(summer.ToLocalTime().Kind(), DateTimeKind::Local);
    EXPECT_EQ(summer.ToLocalTime().ToUniversalTime(), summer);
    EXPECT_EQ(DateTime({1, 1, 1}, DateTimeKind::Local).ToUniversalTime(), DateTime::MinValue);
    if (before)
        setenv("TZ", zone.c_str(), 1);
    else
        unsetenv("TZ");
    tzset();
}

TEST(ManualClockTest, TimersRunInOrderOfTimeAndMayAddOthers) {
    ManualClock clock(DateTime({2021, 3, 4}));
    std::vector<std::pair<char, int64_t>> calls;
    const auto call = [&](char name) { return [&, name] { calls.emplace_back(name, clock.Elapsed().ticks); }; };
    clock.CallAt(TimeSpan{30}, call('c'));
    clock.CallAt(TimeSpan{10}, [&] {
        call('a')();
        clock.CallAt(TimeSpan{20}, call('b'));
        clock.CallAt(TimeSpan{5}, call('p')); // in the past, so it runs immediately
    });
    clock.CallAt(TimeSpan{30}, call('d'));
    const Timer cancelled = clock.CallAt(TimeSpan{15}, call('x'));
    EXPECT_TRUE(cancelled.Cancel());
    EXPECT_FALSE(cancelled.RunNow());
    clock.CallAt(TimeSpan{31}, call('y'));
    clock.Advance(TimeSpan{30});
    EXPECT_THAT(calls, testing::ElementsAre(std::pair('a', 10), std::pair('p', 10), std::pair('b', 20),
                                            std::pair('c', 30), std::pair('d', 30)));
    EXPECT_EQ(clock.UtcNow().Ticks(), DateTime({2021, 3, 4}).Ticks() + 30);
    EXPECT_THROW(clock.Advance(TimeSpan{-1}), ArgumentOutOfRangeException);
}

TEST(ScaledClockTest, ScalesElapsedTimeButNotUtcNow) {
    ManualClock real;
    ScaledClock game(real);
    for (const float scale : {1.0f, 0.5f, 0.0f}) {
        real.Advance(TimeSpan::FromSeconds(2));
        game.TimeScale = scale;
        game.AdvanceScaled(TimeSpan::FromSeconds(2));
    }
    EXPECT_EQ(game.Elapsed(), TimeSpan::FromSeconds(3));
    EXPECT_EQ(game.UtcNow(), real.UtcNow());
}

} // namespace
} // namespace Qz
