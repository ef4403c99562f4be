#pragma once
// A signed length of time, counted in ticks of 100 nanoseconds.
//
//     TimeSpan cooldown = TimeSpan::FromHours(1.5);       // from numbers: rounded to whole milliseconds
//     TimeSpan frame{TimeSpan::cTicksPerSecond / 30};     // from ticks: exact
//     cooldown.Hours() == 1 && cooldown.Minutes() == 30;  // the components, all with the span's sign
//     cooldown.TotalMinutes() == 90.0;
//
// Results that are out of range throw OverflowException.
#include <compare>
#include <cstdint>

namespace Qz {

struct TimeSpan {
    static constexpr int64_t cTicksPerMillisecond = 10'000;
    static constexpr int64_t cTicksPerSecond = 1'000 * cTicksPerMillisecond;
    static constexpr int64_t cTicksPerMinute = 60 * cTicksPerSecond;
    static constexpr int64_t cTicksPerHour = 60 * cTicksPerMinute;
    static constexpr int64_t cTicksPerDay = 24 * cTicksPerHour;
    static const TimeSpan Zero, MinValue, MaxValue;

    int64_t ticks = 0;

    static constexpr TimeSpan FromMilliseconds(double value) { return FromNumber(value, 1); }
    static constexpr TimeSpan FromSeconds(double value) { return FromNumber(value, 1'000); }
    static constexpr TimeSpan FromMinutes(double value) { return FromNumber(value, 60'000); }
    static constexpr TimeSpan FromHours(double value) { return FromNumber(value, 3'600'000); }
    static constexpr TimeSpan FromDays(double value) { return FromNumber(value, 86'400'000); }

    constexpr int32_t Days() const { return static_cast<int32_t>(ticks / cTicksPerDay); }
    constexpr int32_t Hours() const { return static_cast<int32_t>(ticks / cTicksPerHour % 24); }
    constexpr int32_t Minutes() const { return static_cast<int32_t>(ticks / cTicksPerMinute % 60); }
    constexpr int32_t Seconds() const { return static_cast<int32_t>(ticks / cTicksPerSecond % 60); }
    constexpr int32_t Milliseconds() const { return static_cast<int32_t>(ticks / cTicksPerMillisecond % 1'000); }

    constexpr double TotalDays() const { return static_cast<double>(ticks) / cTicksPerDay; }
    constexpr double TotalHours() const { return static_cast<double>(ticks) / cTicksPerHour; }
    constexpr double TotalMinutes() const { return static_cast<double>(ticks) / cTicksPerMinute; }
    constexpr double TotalSeconds() const { return static_cast<double>(ticks) / cTicksPerSecond; }
    constexpr double TotalMilliseconds() const { return static_cast<double>(ticks) / cTicksPerMillisecond; }

    friend constexpr auto operator<=>(TimeSpan, TimeSpan) = default;
    friend constexpr TimeSpan operator+(TimeSpan a, TimeSpan b) {
        TimeSpan sum;
        if (__builtin_add_overflow(a.ticks, b.ticks, &sum.ticks)) RaiseTooLong();
        return sum;
    }
    friend constexpr TimeSpan operator-(TimeSpan a, TimeSpan b) {
        TimeSpan difference;
        if (__builtin_sub_overflow(a.ticks, b.ticks, &difference.ticks)) RaiseTooLong();
        return difference;
    }
    constexpr TimeSpan operator-() const { return TimeSpan{} - *this; }
    constexpr TimeSpan& operator+=(TimeSpan other) { return *this = *this + other; }
    constexpr TimeSpan& operator-=(TimeSpan other) { return *this = *this - other; }

private:
    [[noreturn]] static void RaiseTooLong();
    [[noreturn]] static void RaiseNotANumber();

    // Rounds to whole milliseconds, with ties away from zero.
    static constexpr TimeSpan FromNumber(double value, double millisecondsPerUnit) {
        if (value != value) RaiseNotANumber();
        const double milliseconds = value * millisecondsPerUnit + (value < 0 ? -0.5 : 0.5);
        constexpr double limit = static_cast<double>(INT64_MAX / cTicksPerMillisecond);
        if (!(milliseconds <= limit && milliseconds >= -limit)) RaiseTooLong();
        return TimeSpan{static_cast<int64_t>(milliseconds) * cTicksPerMillisecond};
    }
};

inline constexpr TimeSpan TimeSpan::Zero{0}, TimeSpan::MinValue{INT64_MIN}, TimeSpan::MaxValue{INT64_MAX};

} // namespace Qz
