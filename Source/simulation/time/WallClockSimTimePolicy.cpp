#include "simulation/time/WallClockSimTimePolicy.h"

#include "serialization/Markup.h"
#include "simulation/Simulation.h"

namespace Qz::DeferredSim {

using WallClockTimeData = WallClockSimTimePolicy::WallClockTimeData;

void WallClockTimeData::Describe(DescriptionOf<WallClockTimeData>& type) {
    type.Inside<WallClockSimTimePolicy>().Implements<ISimTimeData>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    type.Field("Now", &WallClockTimeData::CurrentTime).Mark(Serialization::SerializedField());
}

Ref<ISimTimeData> WallClockSimTimePolicy::GenerateInitialTimeData() {
    return New<WallClockTimeData>(_timeProvider->CoordinatedNow());
}

Ref<ISimTimeData> WallClockSimTimePolicy::RebindTimeData(const Ref<ISimTimeData>& simTimeData) {
    if (simTimeData.As<WallClockTimeData>()) return simTimeData;
    return New<WallClockTimeData>(simTimeData->Now());
}

SimTime WallClockSimTimePolicy::GetCurrentTime(const ISimTimeData&) const { return _timeProvider->CoordinatedNow(); }

SimTime WallClockSimTimePolicy::DetermineNextUpdateTime(const Simulation& simulation,
                                                        const ISimTimeData& simTimeData) const {
    const SimTime now = _timeProvider->CoordinatedNow();
    return simulation.DetermineNextInterestingEvent(now) ? now : simTimeData.Now();
}

void WallClockSimTimePolicy::AdvanceSimTime(ISimTimeData& simTimeData, SimTime newNow, SimTime) {
    dynamic_cast<WallClockTimeData&>(simTimeData).CurrentTime = newNow;
}

} // namespace Qz::DeferredSim
