#include "screens/frame/GameConstruct.h"

#include "runtime/numbers/Checked.h"

#include <algorithm>
#include <cmath>

namespace Qz::DeferredClient {

void GameConstruct::Update(float deltaTime) { _frameWorkload->PerformFrameWork(FrameDelta(deltaTime)); }

TimeSpan GameConstruct::FrameDelta(float engineDelta) {
    const TimeSpan now = _clock.Elapsed();
    const std::optional<TimeSpan> last = std::exchange(_lastTick, now);
    if (last) {
        const TimeSpan real = std::min(now - *last, _maxDeltaTime);
        const float scaled = static_cast<float>(real.ticks) * _engineTime.TimeScale;
        if (scaled >= 0 && std::isfinite(scaled)) return TimeSpan{SaturateTo<int64_t>(scaled)};
    }
    return engineDelta >= 0 ? TimeSpan::FromSeconds(engineDelta) : TimeSpan::Zero;
}

} // namespace Qz::DeferredClient
