#pragma once
// The minimum, maximum and average duration of an operation's most recent runs, for logging.
//
//     TimeStats stats(60);                                 // covers the last 60 runs
//     stats.LogTime(elapsed);
//     QzLogger::LogNormal("Sim", "update: {0} on average, {1} at most", stats.Average, stats.Max);
//
// Until the window is full, the missing durations count as zero.
#include "runtime/time/TimeSpan.h"

#include <vector>

namespace Qz::Utils {

class TimeStats {
public:
    explicit TimeStats(int32_t window_);
    void LogTime(TimeSpan elapsed);

    TimeSpan Min = TimeSpan::MaxValue;
    TimeSpan Max = TimeSpan::MinValue;
    TimeSpan Average;
    TimeSpan LifeTimeMin = TimeSpan::MaxValue;
    TimeSpan LifeTimeMax = TimeSpan::MinValue;

private:
    std::vector<TimeSpan> _updateDeltas;
    size_t _updateIndex = 0;
};

} // namespace Qz::Utils
