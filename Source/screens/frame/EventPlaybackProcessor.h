#pragma once
// Shows step by step what a simulation did in one go: its events are recorded, and replayed to the presentation one
// after the other, each when everything that the previous one started is over.
//
//     auto playback = New<EventPlaybackProcessor>(presentationDispatcher);
//     auto capturer = New<EventCapturer>(New<EventRecorder>(simulation->EventDispatcher()), playback);
//     capturer->StartCapture();
//     simulation->UpdateTo(now);
//     capturer->StopAndSubmitCapture();                      // AbortCapture() if that failed
//
//     auto workload = New<EventPlaybackWorkload>(playback);  // part of the frame: see ThrottlingWorkloadTree.h
//     workload->ShouldContinuePlayback = [animations] { return !animations->HasOutstandingWork(); };
//
// To get an event before its turn, call playback->PlaybackEvent(evt): it is published immediately, after all that come
// before it.
#include "core/events/EventRecorder.h"
#include "runtime/tasks/TaskCompletionSource.h"
#include "screens/frame/IFramePumpedWorkload.h"

#include <optional>

namespace Qz::DeferredClient {

class EventPlaybackProcessor final : public Object {
public:
    explicit EventPlaybackProcessor(Ref<Core::DirectEventDispatcher> eventDispatcher)
        : _eventDispatcher(std::move(eventDispatcher)) {}

    // The events are played after those that are still in playback.
    void SetActiveEventTree(Core::EventTree eventTree);
    // The same; ends when the playback does.
    Task<> PlaybackEventsAsync(Core::EventTree capturedEvents);
    void ClearActiveEventPlayback();

    int32_t NumEventsInPlayback() const noexcept { return static_cast<int32_t>(_events.size()); }
    int32_t CurrentPlaybackIndex() const noexcept { return _next; }

    // Publishes the next event, and returns whether there are more.
    bool PlaybackSingleEvent();
    // Publish an event of the playback before its turn, after all that come before it.
    void PlaybackEvent(const Ref<Core::Event>& evt) { PlaybackUpTo(evt, 0); }
    void PlaybackEventAndDecendents(const Ref<Core::Event>& evt);

private:
    void PlaybackUpTo(const Ref<Core::Event>& evt, int32_t countBehind);
    void PublishNext();
    void EndIfComplete();

    Ref<Core::DirectEventDispatcher> _eventDispatcher;
    std::vector<Ref<Core::Event>> _events; // those of the active playback, each followed by its descendants; or none
    int32_t _next = 0;
    uint32_t _playback = 0; // changes with every playback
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

    // Called after each event; returns whether the next one may follow in the same call. If it is null, all events do.
    std::function<bool()> ShouldContinuePlayback;

    WorkloadStatus Status() const override;
    WorkloadStatus PerformFrameWork(TimeSpan deltaFrameTime) override;

private:
    Ref<EventPlaybackProcessor> _eventProcessor;
};

} // namespace Qz::DeferredClient
