#pragma once
// Uses the wall clock time that client and server agree on. The meta simulation uses this policy.
//
//     auto policy = New<WallClockSimTimePolicy>(scaledTimeProvider);
//
// Between commands, the simulation only advances when a timer is due.
#include "simulation/time/ISimTimePolicy.h"
#include "simulation/time/ITimeProvider.h"

namespace Qz::DeferredSim {

class WallClockSimTimePolicy final : public Object, public ISimTimePolicy {
public:
    class WallClockTimeData final : public Object, public ISimTimeData {
    public:
        explicit WallClockTimeData(SimTime now = {}) : CurrentTime(now) {}
        static void Describe(DescriptionOf<WallClockTimeData>& type);
        SimTime Now() const override { return CurrentTime; }

        SimTime CurrentTime;
    };

    explicit WallClockSimTimePolicy(Ref<ITimeProvider> timeProvider) : _timeProvider(std::move(timeProvider)) {}

    Ref<ISimTimeData> GenerateInitialTimeData() override;
    Ref<ISimTimeData> RebindTimeData(const Ref<ISimTimeData>& simTimeData) override;
    SimTime GetCurrentTime(const ISimTimeData& simTimeData) const override;
    SimTime DetermineNextUpdateTime(const Simulation& simulation, const ISimTimeData& simTimeData) const override;
    void AdvanceSimTime(ISimTimeData& simTimeData, SimTime newNow, SimTime targetTime) override;
    void OnStalled(ISimTimeData&, SimTime) override {}

private:
    Ref<ITimeProvider> _timeProvider;
};

} // namespace Qz::DeferredSim
