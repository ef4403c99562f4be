#include "core/events/Event.h"

#include "core/helpers/TreeWalks.h"

namespace Qz::Core {

namespace {
constexpr size_t cAlignment = alignof(ControlBlock);
constexpr size_t cPayloadOffset = (sizeof(Event) + cAlignment - 1) / cAlignment * cAlignment;
} // namespace

Ref<Event> Event::Create(const EventPayload& payload, Ref<IEventPublisher> sender, Ref<Event> parent) {
    const size_t extraBytes = cPayloadOffset - sizeof(Event) + payload.storage->size;
    return NewWithExtraBytes<Event>(extraBytes, payload, std::move(sender), std::move(parent));
}

Event::Event(const EventPayload& payload, Ref<IEventPublisher> sender, Ref<Event> parent)
    : _storage(payload.storage), _sender(std::move(sender)), _parent(std::move(parent)) {
    payload.constructAt(const_cast<void*>(Payload()), payload.data);
}

Event::~Event() { _storage->destroy(const_cast<void*>(Payload())); }

const void* Event::Payload() const noexcept { return reinterpret_cast<const std::byte*>(this) + cPayloadOffset; }

std::vector<Ref<Event>> Event::Descendants() const { return WithDescendants(_children); }

Ref<Event> Event::Clone() const {
    std::vector<Ref<Event>> children;
    children.reserve(_children.size());
    for (const Ref<Event>& child : _children) children.push_back(child->Clone());
    return CreateEventGroup(std::move(children));
}

Ref<Event> Event::CreateEventGroup(std::vector<Ref<Event>> children) const {
    Ref<Event> group = Create({*_storage, Payload()}, _sender, _parent);
    group->_children = std::move(children);
    return group;
}

std::string Event::ToString() const {
    std::string data;
    try {
        if (_storage->text) _storage->text(data, Payload(), {}, InvariantCulture());
    } catch (const std::exception&) {
        data.clear(); // Publish logs the event, and mustn't fail because of a payload that can't be formatted
    }
    const std::string& type = EventType().FullName();
    return GetType().FullName() + '<' + type + ">(" + (data.empty() ? type : data) + ')';
}

std::vector<Ref<Event>> WithDescendants(std::span<const Ref<Event>> events) {
    std::vector<Ref<Event>> all;
    for (const Ref<Event>& root : events)
        for (const Ref<Event>& event : DepthFirstPreTraversal(root, [](const Ref<Event>& e) { return e->Children(); }))
            all.push_back(event);
    return all;
}

} // namespace Qz::Core
