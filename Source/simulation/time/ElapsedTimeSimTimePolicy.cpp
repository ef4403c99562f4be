#include "simulation/time/ElapsedTimeSimTimePolicy.h"

#include "serialization/Markup.h"
#include "simulation/Simulation.h"

namespace Qz::DeferredSim {

using ElapsedTimeData = ElapsedTimeSimTimePolicy::ElapsedTimeData;

void ElapsedTimeData::Describe(DescriptionOf<ElapsedTimeData>& type) {
    using Serialization::SerializedField;
    type.Inside<ElapsedTimeSimTimePolicy>().Implements<ISimTimeData>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    type.Field("LastMeasuredElapsedTimePoint", &ElapsedTimeData::LastMeasuredElapsedTimePoint).Mark(SerializedField());
    type.Field("Now", &ElapsedTimeData::CurrentTime).Mark(SerializedField());
}

static const ElapsedTimeData& Data(const ISimTimeData& data) { return dynamic_cast<const ElapsedTimeData&>(data); }
static ElapsedTimeData& Data(ISimTimeData& data) { return dynamic_cast<ElapsedTimeData&>(data); }

Ref<ISimTimeData> ElapsedTimeSimTimePolicy::GenerateInitialTimeData() {
    return New<ElapsedTimeData>(_elapsedTimeProvider->ElapsedSimTime());
}

Ref<ISimTimeData> ElapsedTimeSimTimePolicy::RebindTimeData(const Ref<ISimTimeData>& simTimeData) {
    const TimeSpan elapsed = _elapsedTimeProvider->ElapsedSimTime();
    const auto data = simTimeData.As<ElapsedTimeData>();
    if (!data) return New<ElapsedTimeData>(elapsed, simTimeData->Now());
    data->LastMeasuredElapsedTimePoint = elapsed;
    return data;
}

SimTimeSpan ElapsedTimeSimTimePolicy::FramesUntil(const ISimTimeData& simTimeData, TimeSpan elapsed) const {
    const TimeSpan passed = elapsed - Data(simTimeData).LastMeasuredElapsedTimePoint;
    return SimTimeSpan::FromFrames(_ticksPerSimFrame == 0 ? 0 : passed.ticks / _ticksPerSimFrame);
}

SimTime ElapsedTimeSimTimePolicy::GetSimTime(const ISimTimeData& simTimeData, TimeSpan elapsed) const {
    return simTimeData.Now() + FramesUntil(simTimeData, elapsed);
}

SimTime ElapsedTimeSimTimePolicy::GetCurrentTime(const ISimTimeData& simTimeData) const {
    return GetSimTime(simTimeData, _elapsedTimeProvider->ElapsedSimTime());
}

SimTime ElapsedTimeSimTimePolicy::DetermineNextUpdateTime(const Simulation& simulation,
                                                          const ISimTimeData& simTimeData) const {
    const SimTime candidate = GetCurrentTime(simTimeData);
    const bool isUpdateDue = candidate - simTimeData.Now() >= MinIntervalBetweenUpdates() ||
                             simulation.DetermineNextInterestingEvent(candidate);
    return isUpdateDue ? candidate : simTimeData.Now();
}

void ElapsedTimeSimTimePolicy::AdvanceSimTime(ISimTimeData& simTimeData, SimTime newNow, SimTime) {
    ElapsedTimeData& data = Data(simTimeData);
    data.LastMeasuredElapsedTimePoint += GetElapsedTime(newNow, data.CurrentTime);
    data.CurrentTime = newNow;
}

void ElapsedTimeSimTimePolicy::OnStalled(ISimTimeData& simTimeData, SimTime) {
    Data(simTimeData).LastMeasuredElapsedTimePoint = _elapsedTimeProvider->ElapsedSimTime();
}

void ElapsedTimeSimTimePolicy::SetCurrentTime(ISimTimeData& simTimeData, SimTime target) {
    Data(simTimeData).LastMeasuredElapsedTimePoint =
        _elapsedTimeProvider->ElapsedSimTime() - GetElapsedTime(target, simTimeData.Now());
}

TimeSpan ElapsedTimeSimTimePolicy::GetTargetElapsedTime(const ISimTimeData& simTimeData, SimTime simTime) const {
    return Data(simTimeData).LastMeasuredElapsedTimePoint + GetElapsedTime(simTime, simTimeData.Now());
}

TimeSpan ElapsedTimeSimTimePolicy::GetUnquantizedElapsedTime(const ISimTimeData& simTimeData) const {
    return _elapsedTimeProvider->ElapsedSimTime() - Data(simTimeData).LastMeasuredElapsedTimePoint +
           GetElapsedTime(simTimeData.Now(), SimTime::Zero);
}

} // namespace Qz::DeferredSim
