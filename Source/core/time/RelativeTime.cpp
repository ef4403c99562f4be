#include "core/time/RelativeTime.h"

#include <algorithm>
#include <utility>

namespace Qz::Core::Time {

namespace {

// Adds months, and keeps the day of the month. If the new month is too short, uses its last day.
DateTime AddMonths(DateTime time, int32_t months) {
    CalendarTime t = time.Calendar();
    const int32_t month = t.year * 12 + t.month - 1 + months;
    t.year = month / 12;
    t.month = month % 12 + 1;
    t.day = std::min(t.day, DaysInMonth(t.year, t.month));
    return DateTime(t, time.Kind());
}

RelativeTime PartsOf(TimeSpan span) {
    return {.Seconds = span.Seconds(), .Minutes = span.Minutes(), .Hours = span.Hours(), .Days = span.Days()};
}

// Returns the number of complete periods of `months` months between two times.
int32_t CountPeriods(DateTime earlier, DateTime later, int32_t months) {
    const CalendarTime from = earlier.Calendar(), to = later.Calendar();
    const int32_t count = ((to.year - from.year) * 12 + to.month - from.month) / months;
    return AddMonths(earlier, count * months) > later ? count - 1 : count;
}

} // namespace

RelativeTime RelativeTime::GetRelativeTo(DateTime lhs, DateTime rhs) {
    Relation relation;
    return GetRelativeTo(lhs, rhs, relation);
}

RelativeTime RelativeTime::GetRelativeTo(DateTime lhs, DateTime rhs, Relation& relation) {
    relation = {.HighestInterval = TimeInterval::Second, .ForwardInTime = lhs > rhs};
    const auto [earlier, later] = std::minmax(lhs, rhs);
    const RelativeTime distance = PartsOf(later - earlier);
    if (!distance.Days) {
        relation.HighestInterval = distance.Hours     ? TimeInterval::Hour
                                   : distance.Minutes ? TimeInterval::Minute
                                                      : TimeInterval::Second;
        return distance;
    }
    relation.HighestInterval = TimeInterval::Day;
    if (earlier.Calendar().year == later.Calendar().year) return distance;

    // Years are counted first. If this leads from 29 February to a year without one, months are counted from the 28th.
    const int32_t years = CountPeriods(earlier, later, 12);
    const DateTime lastYear = AddMonths(earlier, years * 12);
    const int32_t months = CountPeriods(lastYear, later, 1);
    RelativeTime result = PartsOf(later - AddMonths(lastYear, months));
    result.Months = months;
    result.Years = years;
    if (years)
        relation.HighestInterval = TimeInterval::Year;
    else if (months)
        relation.HighestInterval = TimeInterval::Month;
    return result;
}

} // namespace Qz::Core::Time
