#pragma once
// The policy says where a simulation's time comes from. It makes the time data, which is stored with the simulation,
// and knows how far time has come. The simulation itself moves on only when its owner tells it to.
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
    // Returns the time data with which a loaded simulation continues. It may be the same object.
    virtual Ref<ISimTimeData> RebindTimeData(const Ref<ISimTimeData>& simTimeData) = 0;

    virtual SimTime GetCurrentTime(const ISimTimeData& simTimeData) const = 0; // for a command that is issued now
    // Says how far the simulation should be advanced now, when nothing else happens.
    virtual SimTime DetermineNextUpdateTime(const Simulation& simulation, const ISimTimeData& simTimeData) const = 0;

    virtual void AdvanceSimTime(ISimTimeData& simTimeData, SimTime newNow, SimTime targetTime) = 0;
    virtual void OnStalled(ISimTimeData& simTimeData, SimTime targetTimeWithoutStall) = 0;
};

} // namespace Qz::DeferredSim
