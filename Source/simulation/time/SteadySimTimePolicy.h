#pragma once
// A fixed time, for simulations that are only queried.
//
//     auto policy = New<SteadySimTimePolicy>(SimTime(clock.UtcNow()));
#include "simulation/time/ISimTimePolicy.h"

namespace Qz::DeferredSim {

class SteadySimTimePolicy final : public Object, public ISimTimePolicy, public ISimTimeData {
public:
    explicit SteadySimTimePolicy(SimTime steadyTime = {}) : _steadyTime(steadyTime) {}
    static void Describe(DescriptionOf<SteadySimTimePolicy>& type);

    SimTime Now() const override { return _steadyTime; }

    Ref<ISimTimeData> GenerateInitialTimeData() override { return RefTo(this); }
    Ref<ISimTimeData> RebindTimeData(const Ref<ISimTimeData>&) override { return RefTo(this); }
    SimTime GetCurrentTime(const ISimTimeData&) const override { return _steadyTime; }
    SimTime DetermineNextUpdateTime(const Simulation&, const ISimTimeData&) const override { return _steadyTime; }
    // Throws NotSupportedException unless `newNow` is the current time.
    void AdvanceSimTime(ISimTimeData& simTimeData, SimTime newNow, SimTime targetTime) override;
    void OnStalled(ISimTimeData&, SimTime) override {}

private:
    SimTime _steadyTime;
};

} // namespace Qz::DeferredSim
