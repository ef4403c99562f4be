#pragma once
// Keeps copies of all events that a dispatcher delivers, to play them back later.
//
//     Ref<EventRecorder> recorder = New<EventRecorder>(dispatcher);
//     recorder->StartRecording();
//     …
//     EventTree tree = recorder->StopRecording();
//     for (const Ref<Event>& event : tree.RetrieveEvents()) other->Publish(event);
//
// Events that were published in the open group of another recorded event become its children.
#include "core/events/DirectEventDispatcher.h"

namespace Qz::Core {

class EventTree {
public:
    void Add(Ref<Event> evt) { _roots.push_back(std::move(evt)); }
    bool AnyEvents() const noexcept { return !_roots.empty(); }
    const std::vector<Ref<Event>>& Roots() const noexcept { return _roots; }
    // Takes all events out of the tree, each followed by its descendants.
    std::vector<Ref<Event>> RetrieveEvents() { return WithDescendants(std::exchange(_roots, {})); }

private:
    std::vector<Ref<Event>> _roots;
};

class EventRecorder final : public Object, public IEventSubscriber {
public:
    explicit EventRecorder(Ref<DirectEventDispatcher> dispatcher) : _dispatcher(std::move(dispatcher)) {}

    // Starts a recording, and discards one that is still running. Returns false if there is no dispatcher to record.
    bool StartRecording();
    EventTree StopRecording(); // empty if nothing was published
    void AbortRecording();     // forgets what was recorded

    void OnEvent(const Ref<DirectEventDispatcher>& dispatcher, const Ref<Event>& evt) override;

private:
    static constexpr int32_t cRoot = -1;
    struct Recorded {
        Ref<Event> copy;
        int32_t parent; // the index of the event's parent, which is before it, or cRoot
    };

    std::vector<Recorded> Take();

    Ref<DirectEventDispatcher> _dispatcher;
    std::vector<Recorded> _recorded;
    Dictionary<Ref<Event>, int32_t> _places; // for each published event, the index of its latest copy
    bool _isRecording = false;
};

} // namespace Qz::Core
