#pragma once
// Where a simulation's time comes from. The policy makes the time data, which is stored with the simulation, and says
// how far time has come; the simulation moves on when its owner tells it to.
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
    // The data to go on with after a simulation was loaded; may be the same.
    virtual Ref<ISimTimeData> RebindTimeData(const Ref<ISimTimeData>& simTimeData) = 0;

    virtual SimTime GetCurrentTime(const ISimTimeData& simTimeData) const = 0; // of a command that is issued now
    // How far the simulation should be advanced now, when nothing else happens.
    virtual SimTime DetermineNextUpdateTime(const Simulation& simulation, const ISimTimeData& simTimeData) const = 0;

    virtual void AdvanceSimTime(ISimTimeData& simTimeData, SimTime newNow, SimTime targetTime) = 0;
    virtual void OnStalled(ISimTimeData& simTimeData, SimTime targetTimeWithoutStall) = 0;
};

} // namespace Qz::DeferredSim
