#include "session/rounds/ZidorPassiveUpdateWorkload.h"

namespace Brackwen::Client {

DeferredClient::WorkloadStatus ZidorPassiveUpdateWorkload::PerformFrameWork(TimeSpan deltaFrameTime) {
    const Ref<Sim::ZidorSim> round = _round->Sim();
    if (!round) return WorkloadStatus::NoOutstandingWork;
    EventCapture capture(*_eventCapturer);
    _stopwatch->AddSimTime(deltaFrameTime);
    round->RoomSim()->RunBots(round->CommandTime());
    round->UpdateTo(round->NextUpdateTime());
    capture.Submit();
    return WorkloadStatus::ConsistentWork;
}

} // namespace Brackwen::Client
