#include "simulation/transport/PerfMetric.h"

namespace Qz::Multiplayer {

void PerfMetric::Stop() {
    if (std::exchange(_isStopped, true)) return;
    Count(_name, static_cast<int64_t>((_clock.Elapsed() - _start).TotalMilliseconds()), M1, M2, M3, M4);
}

void PerfMetric::Count(std::string_view name, int64_t value, std::string_view m1, std::string_view m2,
                       std::string_view m3, std::string_view m4) {
    if (Writer) Writer->Write(name, m1, m2, m3, m4, value);
}

} // namespace Qz::Multiplayer
