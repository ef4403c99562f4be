#pragma once
// A date and time from year 1 to year 9999, with a resolution of 100 nanoseconds. Its kind says whether it is in UTC or
// in local time.
//
//     DateTime launch({2021, 3, 4, 5, 6, 7}, DateTimeKind::Utc);
//     DateTime next = launch + TimeSpan::FromHours(8);    // keeps the kind
//     CalendarTime c = next.Calendar();                   // c.year == 2021, c.hour == 13
//     int64_t stamp = next.ToUnixMilliseconds();
//
// Comparisons and differences ignore the kind. Results outside the range throw ArgumentOutOfRangeException.
#include "runtime/time/TimeSpan.h"

namespace Qz {

enum class DateTimeKind : uint8_t { Unspecified, Utc, Local };

struct CalendarTime {
    int32_t year = 1;
    int32_t month = 1;
    int32_t day = 1;
    int32_t hour = 0;
    int32_t minute = 0;
    int32_t second = 0;
    int32_t ticks = 0; // fraction of the second, 0 to 9'999'999

    friend constexpr bool operator==(const CalendarTime&, const CalendarTime&) = default;
};

class DateTime {
public:
    static constexpr int64_t cMaxTicks = 3'155'378'975'999'999'999;
    static constexpr int64_t cUnixEpochTicks = 621'355'968'000'000'000;
    static const DateTime MinValue, MaxValue, UnixEpoch;

    constexpr DateTime() = default;
    // `ticks` is counted from the start of year 1.
    explicit constexpr DateTime(int64_t ticks, DateTimeKind kind = DateTimeKind::Unspecified)
        : _word(static_cast<uint64_t>(ticks) | static_cast<uint64_t>(kind) << cKindShift) {
        if (ticks < 0 || ticks > cMaxTicks) RaiseOutOfRange("ticks");
    }
    explicit constexpr DateTime(const CalendarTime& time, DateTimeKind kind = DateTimeKind::Unspecified)
        : DateTime(TicksOf(time), kind) {}

    constexpr int64_t Ticks() const { return static_cast<int64_t>(_word & cTickMask); }
    constexpr DateTimeKind Kind() const { return static_cast<DateTimeKind>(_word >> cKindShift); }
    // Changes the kind without converting the time.
    constexpr DateTime WithKind(DateTimeKind kind) const { return DateTime(Ticks(), kind); }

    constexpr CalendarTime Calendar() const;
    // Returns midnight at the start of the day.
    constexpr DateTime Date() const { return DateTime(Ticks() - TimeOfDay().ticks, Kind()); }
    constexpr TimeSpan TimeOfDay() const { return TimeSpan{Ticks() % TimeSpan::cTicksPerDay}; }
    // Returns 0 for Sunday.
    constexpr int32_t DayOfWeek() const { return static_cast<int32_t>((Ticks() / TimeSpan::cTicksPerDay + 1) % 7); }

    // Converts between UTC and the device's time zone. ToUniversalTime treats a time of unspecified kind as local,
    // ToLocalTime treats it as UTC.
    DateTime ToUniversalTime() const;
    DateTime ToLocalTime() const;

    // Treats every time as UTC, regardless of its kind. Fractions of a unit are truncated towards 1970.
    constexpr int64_t ToUnixSeconds() const { return (Ticks() - cUnixEpochTicks) / TimeSpan::cTicksPerSecond; }
    constexpr int64_t ToUnixMilliseconds() const {
        return (Ticks() - cUnixEpochTicks) / TimeSpan::cTicksPerMillisecond;
    }
    static constexpr DateTime FromUnixSeconds(int64_t seconds) { return FromUnix(seconds, TimeSpan::cTicksPerSecond); }
    static constexpr DateTime FromUnixMilliseconds(int64_t milliseconds) {
        return FromUnix(milliseconds, TimeSpan::cTicksPerMillisecond);
    }

    friend constexpr bool operator==(DateTime a, DateTime b) { return a.Ticks() == b.Ticks(); }
    friend constexpr auto operator<=>(DateTime a, DateTime b) { return a.Ticks() <=> b.Ticks(); }
    friend constexpr TimeSpan operator-(DateTime a, DateTime b) { return TimeSpan{a.Ticks() - b.Ticks()}; }
    friend constexpr DateTime operator+(DateTime time, TimeSpan span) {
        if (span.ticks < -time.Ticks() || span.ticks > cMaxTicks - time.Ticks()) RaiseOutOfRange("value");
        return DateTime(time.Ticks() + span.ticks, time.Kind());
    }
    friend constexpr DateTime operator-(DateTime time, TimeSpan span) {
        if (span.ticks > time.Ticks() || span.ticks < time.Ticks() - cMaxTicks) RaiseOutOfRange("value");
        return DateTime(time.Ticks() - span.ticks, time.Kind());
    }
    constexpr DateTime& operator+=(TimeSpan span) { return *this = *this + span; }
    constexpr DateTime& operator-=(TimeSpan span) { return *this = *this - span; }

private:
    static constexpr int cKindShift = 62;
    static constexpr uint64_t cTickMask = (uint64_t{1} << cKindShift) - 1;

    [[noreturn]] static void RaiseOutOfRange(const char* paramName);
    static constexpr int64_t TicksOf(const CalendarTime& time);
    static constexpr DateTime FromUnix(int64_t units, int64_t ticksPerUnit) {
        int64_t ticks = 0;
        if (__builtin_mul_overflow(units, ticksPerUnit, &ticks)) RaiseOutOfRange("value");
        return DateTime(cUnixEpochTicks, DateTimeKind::Utc) + TimeSpan{ticks};
    }

    uint64_t _word = 0; // the kind in the top two bits, the ticks in the others
};

constexpr bool IsLeapYear(int32_t year) { return year % 4 == 0 && (year % 100 != 0 || year % 400 == 0); }

constexpr int32_t DaysInMonth(int32_t year, int32_t month) {
    constexpr int8_t days[] = {31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
    return days[month - 1] + (month == 2 && IsLeapYear(year));
}

// Both conversions use years that begin on 1 March, so that a leap day is the last day of its year. Day 0 is 1 March of
// year 0, 306 days before the start of year 1. The five months from March to July have 153 days, and so do those from
// August to December.
constexpr int64_t DateTime::TicksOf(const CalendarTime& t) {
    if (t.year < 1 || t.year > 9999) RaiseOutOfRange("year");
    if (t.month < 1 || t.month > 12) RaiseOutOfRange("month");
    if (t.day < 1 || t.day > DaysInMonth(t.year, t.month)) RaiseOutOfRange("day");
    if (t.hour < 0 || t.hour > 23) RaiseOutOfRange("hour");
    if (t.minute < 0 || t.minute > 59) RaiseOutOfRange("minute");
    if (t.second < 0 || t.second > 59) RaiseOutOfRange("second");
    if (t.ticks < 0 || t.ticks >= TimeSpan::cTicksPerSecond) RaiseOutOfRange("ticks");
    const int32_t year = t.month > 2 ? t.year : t.year - 1;
    const int32_t month = t.month > 2 ? t.month - 3 : t.month + 9;
    const int64_t days = year * 365 + year / 4 - year / 100 + year / 400 + (month * 153 + 2) / 5 + t.day - 1 - 306;
    return days * TimeSpan::cTicksPerDay + t.hour * TimeSpan::cTicksPerHour + t.minute * TimeSpan::cTicksPerMinute +
           t.second * TimeSpan::cTicksPerSecond + t.ticks;
}

constexpr CalendarTime DateTime::Calendar() const {
    constexpr int32_t daysPer400Years = 146'097;
    const int32_t days = static_cast<int32_t>(Ticks() / TimeSpan::cTicksPerDay) + 306;
    const int32_t dayOfEra = days % daysPer400Years;
    const int32_t yearOfEra = (dayOfEra - dayOfEra / 1'460 + dayOfEra / 36'524 - dayOfEra / 146'096) / 365;
    const int32_t dayOfYear = dayOfEra - (yearOfEra * 365 + yearOfEra / 4 - yearOfEra / 100);
    const int32_t month = (dayOfYear * 5 + 2) / 153;
    const TimeSpan time = TimeOfDay();
    return {.year = days / daysPer400Years * 400 + yearOfEra + (month > 9),
            .month = month < 10 ? month + 3 : month - 9,
            .day = dayOfYear - (month * 153 + 2) / 5 + 1,
            .hour = time.Hours(),
            .minute = time.Minutes(),
            .second = time.Seconds(),
            .ticks = static_cast<int32_t>(time.ticks % TimeSpan::cTicksPerSecond)};
}

inline constexpr DateTime DateTime::MinValue{}, DateTime::MaxValue{cMaxTicks},
    DateTime::UnixEpoch{cUnixEpochTicks, DateTimeKind::Utc};

} // namespace Qz
