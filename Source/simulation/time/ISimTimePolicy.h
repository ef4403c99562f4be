#pragma once
// Determines where a simulation's time comes from. The policy creates the time data that is stored with the simulation,
// and returns the current time. The simulation itself advances only when its owner calls UpdateTo().
//
// The policies are ElapsedTimeSimTimePolicy, WallClockSimTimePolicy and SteadySimTimePolicy.
#include "runtime/objects/Ref.h"
#include "simulation/time/SimTime.h"

namespace Qz::DeferredSim {

class Simulation;

class ISimTimeData {
public:
    virtual ~ISimTimeData() = default;
    virtual SimTime Now() const = 0;
};

class ISimTimePolicy {
public:
    virtual ~ISimTimePolicy() = default;

    virtual Ref<ISimTimeData> GenerateInitialTimeData() = 0;
    // Returns the time data for a simulation that has just been loaded. The result may be the same object.
    virtual Ref<ISimTimeData> RebindTimeData(const Ref<ISimTimeData>& simTimeData) = 0;

    virtual SimTime GetCurrentTime(const ISimTimeData& simTimeData) const = 0; // the time of a command issued now
    // Returns the time to which the simulation should be advanced now if there is no command to process.
    virtual SimTime DetermineNextUpdateTime(const Simulation& simulation, const ISimTimeData& simTimeData) const = 0;

    virtual void AdvanceSimTime(ISimTimeData& simTimeData, SimTime newNow, SimTime targetTime) = 0;
    virtual void OnStalled(ISimTimeData& simTimeData, SimTime targetTimeWithoutStall) = 0;
};

} // namespace Qz::DeferredSim
