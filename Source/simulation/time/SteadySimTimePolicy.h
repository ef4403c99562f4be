#pragma once
// Time that stands still, for simulations that only answer questions.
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
    void AdvanceSimTime(ISimTimeData& simTimeData, SimTime newNow, SimTime targetTime) override; // throws
    void OnStalled(ISimTimeData&, SimTime) override {}

private:
    SimTime _steadyTime;
};

} // namespace Qz::DeferredSim
