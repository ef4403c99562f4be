#pragma once
// Advances the time of the player's simulation in each frame in which no command is being executed.
#include "screens/frame/EventPlaybackProcessor.h"
#include "session/commands/InstanceSafeMetaGameTimeUpdater.h"

namespace Brackwen::Client {

class MetaGamePassiveUpdateWorkload final : public Object, public DeferredClient::IFramePumpedWorkload {
public:
    using WorkloadStatus = DeferredClient::WorkloadStatus;

    MetaGamePassiveUpdateWorkload(Ref<InstanceSafeMetaGameTimeUpdater> timeUpdater, Ref<ITimeProvider> timeProvider,
                                  Ref<DeferredClient::EventCapturer> eventCapturer)
        : _timeUpdater(std::move(timeUpdater)), _timeProvider(std::move(timeProvider)),
          _eventCapturer(std::move(eventCapturer)) {}

    WorkloadStatus Status() const override { return WorkloadStatus::ConsistentWork; }
    WorkloadStatus PerformFrameWork(TimeSpan deltaFrameTime) override;
    WorkloadStatus PerformReentrantFrameWork(TimeSpan) override { return WorkloadStatus::NoOutstandingWork; }

private:
    Ref<InstanceSafeMetaGameTimeUpdater> _timeUpdater;
    Ref<ITimeProvider> _timeProvider;
    Ref<DeferredClient::EventCapturer> _eventCapturer;
};

} // namespace Brackwen::Client
