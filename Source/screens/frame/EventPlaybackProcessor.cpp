#include "screens/frame/EventPlaybackProcessor.h"

#include "core/logging/QzLogger.h"

#include <algorithm>

namespace Qz::DeferredClient {

using Core::QzLogger;

namespace {
constexpr std::string_view cProcessorChannel = "EventPlaybackProcessor";
constexpr std::string_view cWorkloadChannel = "EventPlaybackWorkload";
} // namespace

void EventPlaybackProcessor::SetActiveEventTree(Core::EventTree eventTree) {
    const std::vector<Ref<Core::Event>> events = eventTree.RetrieveEvents();
    _events.insert(_events.end(), events.begin(), events.end());
}

Task<> EventPlaybackProcessor::PlaybackEventsAsync(Core::EventTree capturedEvents) {
    SetActiveEventTree(std::move(capturedEvents));
    if (_events.empty()) return CompletedTask();
    if (!_ended) _ended.emplace();
    return _ended->GetTask();
}

void EventPlaybackProcessor::ClearActiveEventPlayback() {
    if (_events.empty()) return;
    ++_playbackId;
    _nextIndex = 0;
    const auto events = std::exchange(_events, {});
    if (const auto ended = std::exchange(_ended, std::nullopt)) ended->SetResult();
}

bool EventPlaybackProcessor::PlaybackSingleEvent() {
    if (_nextIndex < NumEventsInPlayback()) PublishNext();
    EndIfComplete();
    return !_events.empty();
}

void EventPlaybackProcessor::PlaybackEventAndDecendents(const Ref<Core::Event>& evt) {
    PlaybackUpTo(evt, static_cast<int32_t>(evt->Descendants().size()));
}

void EventPlaybackProcessor::PlaybackUpTo(const Ref<Core::Event>& evt, int32_t descendantCount) {
    const auto found = std::ranges::find(_events, evt);
    const int32_t target = found == _events.end() ? -1 : static_cast<int32_t>(found - _events.begin());
    if (target < _nextIndex) {
        QzLogger::LogError(
            cProcessorChannel,
            "Requested dispatch of event (idx: {0}) that has already been played back (playback idx: {1}).", target,
            _nextIndex);
        return;
    }
    const int32_t start = _nextIndex, count = NumEventsInPlayback();
    // Receivers may play later events or end the playback.
    const uint32_t playbackId = _playbackId;
    while (playbackId == _playbackId && _nextIndex <= target + descendantCount) PublishNext();
    if (playbackId != _playbackId) return;
    QzLogger::LogVerbose(cProcessorChannel,
                         "Played back {0} sim events in a future event dispatch. Total playback {1}/{2}.",
                         _nextIndex - start, _nextIndex, count);
    EndIfComplete();
}

// Advances the index before publishing the event, so that a failed event isn't published again and receivers can play
// further events.
void EventPlaybackProcessor::PublishNext() {
    const Ref<Core::Event> event = _events[_nextIndex++]; // a copy, because receivers may add events
    _eventDispatcher->Publish(event);
}

void EventPlaybackProcessor::EndIfComplete() {
    if (_events.empty() || _nextIndex < NumEventsInPlayback()) return;
    QzLogger::LogVerbose(cProcessorChannel, "Sim event playback complete!");
    ClearActiveEventPlayback();
}

WorkloadStatus EventPlaybackWorkload::Status() const {
    return _eventProcessor->NumEventsInPlayback() > 0 ? WorkloadStatus::BlockingWork
                                                      : WorkloadStatus::NoOutstandingWork;
}

WorkloadStatus EventPlaybackWorkload::PerformFrameWork(TimeSpan) {
    const int32_t length = _eventProcessor->NumEventsInPlayback(), start = _eventProcessor->CurrentPlaybackIndex();
    if (length == 0) return WorkloadStatus::NoOutstandingWork;
    QzLogger::LogVerbose(cWorkloadChannel, "Starting event playback");
    int32_t count = 0;
    bool isMoreLeft;
    do {
        isMoreLeft = _eventProcessor->PlaybackSingleEvent();
        ++count;
    } while (isMoreLeft && (!ShouldContinuePlayback || ShouldContinuePlayback()));
    QzLogger::LogVerbose(cWorkloadChannel, "Played back {0} events. Total playback progress: {1}/{2}", count,
                         start + count, length);
    return isMoreLeft ? WorkloadStatus::BlockingWork : WorkloadStatus::NoOutstandingWork;
}

} // namespace Qz::DeferredClient
