#pragma once
// Records copies of all events that a dispatcher delivers, so that they can be replayed later.
//
//     Ref<EventRecorder> recorder = New<EventRecorder>(dispatcher);
//     recorder->StartRecording();
//     …
//     EventTree tree = recorder->StopRecording();
//     for (const Ref<Event>& event : tree.RetrieveEvents()) other->Publish(event);
//
// Events published while the group of another recorded event was open become that event's children.
#include "core/events/DirectEventDispatcher.h"

namespace Qz::Core {

class EventTree {
public:
    void Add(Ref<Event> evt) { _roots.push_back(std::move(evt)); }
    bool AnyEvents() const noexcept { return !_roots.empty(); }
    const std::vector<Ref<Event>>& Roots() const noexcept { return _roots; }
    // Removes and returns all events, each followed by its descendants.
    std::vector<Ref<Event>> RetrieveEvents() { return WithDescendants(std::exchange(_roots, {})); }

private:
    std::vector<Ref<Event>> _roots;
};

class EventRecorder final : public Object, public IEventSubscriber {
public:
    explicit EventRecorder(Ref<DirectEventDispatcher> dispatcher) : _dispatcher(std::move(dispatcher)) {}

    // Starts a new recording, and discards a recording in progress. Returns false if there is no dispatcher.
    bool StartRecording();
    EventTree StopRecording(); // empty if nothing was published
    void AbortRecording();     // discards the recorded events

    void OnEvent(const Ref<DirectEventDispatcher>& dispatcher, const Ref<Event>& evt) override;

private:
    static constexpr int32_t cRoot = -1;
    struct Recorded {
        Ref<Event> copy;
        int32_t parent; // the index of the event's parent, recorded earlier, or cRoot
    };

    std::vector<Recorded> EndRecording();

    Ref<DirectEventDispatcher> _dispatcher;
    std::vector<Recorded> _recorded;
    Dictionary<Ref<Event>, int32_t> _copyIndexes; // maps each published event to the index of its latest copy
    bool _isRecording = false;
};

} // namespace Qz::Core
