#pragma once
// Replays the events of a simulation update one at a time. The events are recorded during the update, then published to
// the presentation. Each event waits until everything that the previous event started has finished.
//
//     auto playback = New<EventPlaybackProcessor>(presentationDispatcher);
//     auto capturer = New<EventCapturer>(New<EventRecorder>(simulation->EventDispatcher()), playback);
//     capturer->StartCapture();
//     simulation->UpdateTo(now);
//     capturer->StopAndSubmitCapture();                      // AbortCapture() if the update failed
//
//     auto workload = New<EventPlaybackWorkload>(playback);  // add it to a ThrottlingWorkloadTree
//     workload->ShouldContinuePlayback = [animations] { return !animations->HasOutstandingWork(); };
//
// To receive an event early, call playback->PlaybackEvent(evt). It immediately publishes all events up to `evt`.
#include "core/events/EventRecorder.h"
#include "runtime/tasks/TaskCompletionSource.h"
#include "screens/frame/IFramePumpedWorkload.h"

#include <optional>

namespace Qz::DeferredClient {

class EventPlaybackProcessor final : public Object {
public:
    explicit EventPlaybackProcessor(Ref<Core::DirectEventDispatcher> eventDispatcher)
        : _eventDispatcher(std::move(eventDispatcher)) {}

    // Appends the events to the current playback.
    void SetActiveEventTree(Core::EventTree eventTree);
    // Does the same, and returns a task that ends with the playback.
    Task<> PlaybackEventsAsync(Core::EventTree capturedEvents);
    void ClearActiveEventPlayback();

    int32_t NumEventsInPlayback() const noexcept { return static_cast<int32_t>(_events.size()); }
    int32_t CurrentPlaybackIndex() const noexcept { return _nextIndex; }

    // Publishes the next event. Returns whether there are more events.
    bool PlaybackSingleEvent();
    // Immediately publish all events of the playback up to `evt`, or up to the last descendant of `evt`.
    void PlaybackEvent(const Ref<Core::Event>& evt) { PlaybackUpTo(evt, 0); }
    void PlaybackEventAndDecendents(const Ref<Core::Event>& evt);

private:
    void PlaybackUpTo(const Ref<Core::Event>& evt, int32_t descendantCount);
    void PublishNext();
    void EndIfComplete();

    Ref<Core::DirectEventDispatcher> _eventDispatcher;
    std::vector<Ref<Core::Event>> _events; // events of the current playback, each followed by its descendants
    int32_t _nextIndex = 0;
    uint32_t _playbackId = 0; // incremented when a playback ends
    std::optional<TaskCompletionSource<>> _ended;
};

class EventCapturer final : public Object {
public:
    EventCapturer(Ref<Core::EventRecorder> recorder, Ref<EventPlaybackProcessor> playback)
        : _recorder(std::move(recorder)), _playback(std::move(playback)) {}

    void StartCapture() { _recorder->StartRecording(); }
    void StopAndSubmitCapture() { _playback->SetActiveEventTree(_recorder->StopRecording()); }
    void AbortCapture() { _recorder->AbortRecording(); }

private:
    Ref<Core::EventRecorder> _recorder;
    Ref<EventPlaybackProcessor> _playback;
};

class EventPlaybackWorkload final : public Object, public IFramePumpedWorkload {
public:
    explicit EventPlaybackWorkload(Ref<EventPlaybackProcessor> eventProcessor)
        : _eventProcessor(std::move(eventProcessor)) {}

    // Called after each event. Returns whether PerformFrameWork may also play the next event. If null, PerformFrameWork
    // plays all events.
    std::function<bool()> ShouldContinuePlayback;

    WorkloadStatus Status() const override;
    WorkloadStatus PerformFrameWork(TimeSpan deltaFrameTime) override;

private:
    Ref<EventPlaybackProcessor> _eventProcessor;
};

} // namespace Qz::DeferredClient
