#pragma once
// Advances the time in the player's round of bingo each frame, unless a command or the presentation blocks it.
#include "game/zidor/round/ZidorSim.h"
#include "screens/frame/IFramePumpedWorkload.h"
#include "session/commands/EventCapture.h"
#include "simulation/ISimulationProvider.h"
#include "simulation/time/ITimeProvider.h"

namespace Brackwen::Client {

class ZidorPassiveUpdateWorkload final : public Object, public DeferredClient::IFramePumpedWorkload {
public:
    using WorkloadStatus = DeferredClient::WorkloadStatus;

    // `stopwatch` is the clock of the round's simulations.
    ZidorPassiveUpdateWorkload(Ref<ISimulationProvider<Sim::ZidorSim>> round,
                               Ref<AccumulatedElapsedTimeProvider> stopwatch,
                               Ref<DeferredClient::EventCapturer> eventCapturer)
        : _round(std::move(round)), _stopwatch(std::move(stopwatch)), _eventCapturer(std::move(eventCapturer)) {}

    WorkloadStatus Status() const override {
        return _round->Sim() ? WorkloadStatus::ConsistentWork : WorkloadStatus::NoOutstandingWork;
    }
    WorkloadStatus PerformFrameWork(TimeSpan deltaFrameTime) override;
    WorkloadStatus PerformReentrantFrameWork(TimeSpan) override { return WorkloadStatus::NoOutstandingWork; }

private:
    const Ref<ISimulationProvider<Sim::ZidorSim>> _round;
    const Ref<AccumulatedElapsedTimeProvider> _stopwatch;
    const Ref<DeferredClient::EventCapturer> _eventCapturer;
};

} // namespace Brackwen::Client
