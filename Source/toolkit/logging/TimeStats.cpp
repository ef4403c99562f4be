#include "toolkit/logging/TimeStats.h"

#include "runtime/Exception.h"

#include <algorithm>
#include <numeric>

namespace Qz::Utils {

TimeStats::TimeStats(int32_t window_) {
    if (window_ < 1) throw ArgumentOutOfRangeException("window_");
    _updateDeltas.resize(static_cast<size_t>(window_));
}

void TimeStats::LogTime(TimeSpan elapsed) {
    _updateDeltas[_updateIndex] = elapsed;
    _updateIndex = (_updateIndex + 1) % _updateDeltas.size();
    const auto [min, max] = std::minmax_element(_updateDeltas.begin(), _updateDeltas.end());
    Min = *min;
    Max = *max;
    const TimeSpan sum = std::accumulate(_updateDeltas.begin(), _updateDeltas.end(), TimeSpan());
    Average = TimeSpan{sum.ticks / static_cast<int64_t>(_updateDeltas.size())};
    LifeTimeMin = std::min(LifeTimeMin, Min);
    LifeTimeMax = std::max(LifeTimeMax, Max);
}

} // namespace Qz::Utils
