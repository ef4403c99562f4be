#pragma once
// How long something took lately, for a line in the log.
//
//     TimeStats stats(60);                                 // over the last 60 times
//     stats.LogTime(elapsed);
//     QzLogger::LogNormal("Sim", "update: {0} on average, {1} at most", stats.Average, stats.Max);
//
// Until that many times were logged, the missing ones count as zero.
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
