#pragma once
// The time between two DateTimes, in calendar units.
//
//     RelativeTime::Relation relation;
//     RelativeTime distance = RelativeTime::GetRelativeTo(end, now, relation);
//     // {.Days = 5, .Months = 3}, relation.ForwardInTime, relation.HighestInterval == TimeInterval::Month
//
// If both are in the same calendar year, months aren't counted: 20 March is 64 days after 15 January.
#include "runtime/time/DateTime.h"

namespace Qz::Core::Time {

struct RelativeTime {
    enum class TimeInterval : int32_t { Second, Minute, Hour, Day, Month, Year };

    struct Relation {
        TimeInterval HighestInterval = TimeInterval::Second; // the largest unit that isn't zero
        bool ForwardInTime = true;                           // whether the first DateTime is after the second
    };

    int32_t Seconds = 0;
    int32_t Minutes = 0;
    int32_t Hours = 0;
    int32_t Days = 0;
    int32_t Months = 0;
    int32_t Years = 0;

    static RelativeTime GetRelativeTo(DateTime lhs, DateTime rhs);
    static RelativeTime GetRelativeTo(DateTime lhs, DateTime rhs, Relation& relation);

    bool operator==(const RelativeTime&) const = default;
};

} // namespace Qz::Core::Time
