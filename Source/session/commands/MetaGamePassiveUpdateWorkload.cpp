#include "session/commands/MetaGamePassiveUpdateWorkload.h"

#include "session/commands/EventCapture.h"

namespace Brackwen::Client {

DeferredClient::WorkloadStatus MetaGamePassiveUpdateWorkload::PerformFrameWork(TimeSpan) {
    EventCapture capture(*_eventCapturer);
    _timeUpdater->UpdateTimeTo(_timeProvider->CoordinatedNow());
    capture.Submit();
    return WorkloadStatus::ConsistentWork;
}

} // namespace Brackwen::Client
