#include "core/events/EventRecorder.h"

#include <algorithm>

namespace Qz::Core {

bool EventRecorder::StartRecording() {
    if (_isRecording) AbortRecording();
    if (!_dispatcher) return false;
    _isRecording = true;
    _dispatcher->SubscribeAll(WeakTo(this));
    return true;
}

void EventRecorder::AbortRecording() { EndRecording(); }

void EventRecorder::OnEvent(const Ref<DirectEventDispatcher>&, const Ref<Event>& evt) {
    const int32_t* parent = evt->Parent() ? _copyIndexes.Find(evt->Parent()) : nullptr;
    _recorded.push_back({evt->Clone(), parent ? *parent : cRoot});
    _copyIndexes[evt] = static_cast<int32_t>(_recorded.size()) - 1;
}

EventTree EventRecorder::StopRecording() {
    const std::vector<Recorded> recorded = EndRecording();
    // Iterates backwards, so that all children of an event are processed before the event itself.
    std::vector<std::vector<Ref<Event>>> children(recorded.size());
    std::vector<Ref<Event>> roots;
    for (size_t at = recorded.size(); at-- > 0;) {
        const auto& [copy, parent] = recorded[at];
        std::ranges::reverse(children[at]);
        (parent == cRoot ? roots : children[parent])
            .push_back(children[at].empty() ? copy : copy->CreateEventGroup(std::move(children[at])));
    }
    EventTree tree;
    std::for_each(roots.rbegin(), roots.rend(), [&](Ref<Event>& root) { tree.Add(std::move(root)); });
    return tree;
}

std::vector<EventRecorder::Recorded> EventRecorder::EndRecording() {
    if (_dispatcher) _dispatcher->UnsubscribeAll(WeakTo(this));
    _isRecording = false;
    _copyIndexes.Clear();
    return std::exchange(_recorded, {});
}

} // namespace Qz::Core
