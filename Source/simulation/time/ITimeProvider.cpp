#include "simulation/time/ITimeProvider.h"

#include "runtime/types/Describe.h"

namespace Qz::DeferredSim {

void ITimeProvider::Describe(DescriptionOf<ITimeProvider>& type) {
    type.Property("CoordinatedNow", &ITimeProvider::CoordinatedNow);
}

void AccumulatedElapsedTimeProvider::AddSimTime(TimeSpan deltaTime) {
    if (deltaTime < TimeSpan::Zero) throw ArgumentOutOfRangeException("'deltaTime' only positive time spans allowed");
    _elapsedSimTime = _elapsedSimTime.load() + deltaTime;
}

TimeSpan ElapsedWallclockTimeProvider::ElapsedSimTime() const {
    const std::lock_guard lock(_mutex);
    return _elapsedSimTime;
}
TimeSpan ElapsedWallclockTimeProvider::CurrentElapsedTime() const {
    const std::lock_guard lock(_mutex);
    return _elapsedSimTime + (_clock.Elapsed() - _lastUpdate);
}
void ElapsedWallclockTimeProvider::AdvanceSimTime() {
    const std::lock_guard lock(_mutex);
    const TimeSpan now = _clock.Elapsed();
    _elapsedSimTime += now - _lastUpdate;
    _lastUpdate = now;
}
void ElapsedWallclockTimeProvider::ResetUpdateTime() {
    const std::lock_guard lock(_mutex);
    _lastUpdate = _clock.Elapsed();
}

} // namespace Qz::DeferredSim
