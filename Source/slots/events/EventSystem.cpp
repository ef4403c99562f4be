#include "slots/events/EventSystem.h"

namespace ZodaDerira2 {

void EventSystem::RegisterEvent(EventName event, EventHandler handler) {
    auto& handlers = _handlers[event.text];
    if (std::ranges::find(handlers, handler) == handlers.end()) handlers.push_back(std::move(handler));
}

void EventSystem::UnRegisterEvent(EventName event, const EventHandler& handler) {
    auto* handlers = _handlers.Find(event.text);
    if (!handlers) return;
    std::erase(*handlers, handler);
    if (handlers->empty()) _handlers.Remove(event.text);
}

void EventSystem::UnRegisterAll(const Object& target) {
    for (auto& [event, handlers] : _handlers)
        std::erase_if(handlers, [&](const EventHandler& handler) { return handler.Target().Get() == &target; });
    _handlers.RemoveWhere([](const auto& entry) { return entry.second.empty(); });
}

// A destroyed component stays in memory while one of its routines runs, but its handlers must no longer be called.
static bool IsGone(const EventHandler& handler) {
    const auto component = handler.Target().As<EngineObject>();
    return !handler.IsAlive() || (component && component->IsDestroyed());
}

// The number of nested events is limited, because art and scripts may send an event from its own handler.
void EventSystem::DispatchEvent(EventName event, const Value& data) {
    static constexpr int32_t cMaxNestedEvents = 100;
    static thread_local int32_t tNestedEvents = 0; // not a member, because a handler may destroy this object
    const auto* handlers = _handlers.Find(event.text);
    if (!handlers) return;
    if (tNestedEvents == cMaxNestedEvents)
        throw InvalidOperationException(Format("The event {0} causes itself.", event.text));
    const struct NestedEvent {
        NestedEvent() { ++tNestedEvents; }
        ~NestedEvent() { --tNestedEvents; }
    } nestedEvent;
    for (const EventHandler& handler : std::vector(*handlers)) // a copy, because handlers may change the list
        if (!IsGone(handler)) handler(data);
}

void EventsGroup::RegisterEvent(EventName event, EventHandler handler) {
    const std::pair<std::string, EventHandler> entry{event.text, handler};
    if (std::ranges::find(_registered, entry) != _registered.end()) return;
    // Throws if there is no EventSystem, as in copies of strategies. In that case, `_registered` must stay unchanged.
    _events->RegisterEvent(event, std::move(handler));
    _registered.push_back(entry);
}

void EventsGroup::UnRegisterEvent(EventName event, const EventHandler& handler) {
    const std::pair<std::string, EventHandler> entry{event.text, handler};
    if (std::erase(_registered, entry)) _events->UnRegisterEvent(event, handler);
}

void EventsGroup::UnRegisterAll() {
    for (const auto& [event, handler] : std::exchange(_registered, {})) _events->UnRegisterEvent(event, handler);
}

} // namespace ZodaDerira2
