#include "core/events/EventHandlerSubscriber.h"

#include <algorithm>

namespace Qz::Core {

// A registered handler. Each registration is a separate subscriber, so that dispatchers call the handlers in the order
// of registration. Its subscriptions end when it is destroyed.
class EventHandlerSubscriber::Registration final : public Object, public IEventSubscriber {
public:
    Registration(Ref<Object> owner, const EventHandler& handler) : _owner(std::move(owner)), _handler(handler) {}

    const EventHandler& Handler() const noexcept { return _handler; }
    void OnEvent(const Ref<DirectEventDispatcher>&, const Ref<Event>& evt) override { _handler.Invoke(evt); }

private:
    Ref<Object> _owner;
    EventHandler _handler;
};

void EventHandlerSubscriber::SubscribeToDispatcher(const Ref<DirectEventDispatcher>& eventDispatcher) {
    if (!eventDispatcher) throw ArgumentNullException("eventDispatcher");
    std::erase_if(_dispatchers, [&](const auto& known) { return !known.IsAlive() || known == eventDispatcher; });
    _dispatchers.push_back(eventDispatcher);
    for (const Ref<Registration>& each : _registrations)
        eventDispatcher->SubscribeGlobal(each->Handler().EventType(), each);
}

void EventHandlerSubscriber::UnsubscribeFromDispatcher(const Ref<DirectEventDispatcher>& eventDispatcher) {
    if (!std::erase_if(_dispatchers, [&](const auto& known) { return known == eventDispatcher; })) return;
    for (const Ref<Registration>& each : _registrations)
        eventDispatcher->UnsubscribeGlobal(each->Handler().EventType(), each);
}

void EventHandlerSubscriber::Add(Ref<Object> owner, const EventHandler& handler) {
    const Ref<Registration> added = New<Registration>(std::move(owner), handler);
    _registrations.push_back(added);
    for (const WeakRef<DirectEventDispatcher>& each : _dispatchers)
        if (const Ref<DirectEventDispatcher> dispatcher = each.Lock())
            dispatcher->SubscribeGlobal(handler.EventType(), added);
}

void EventHandlerSubscriber::Remove(const EventHandler& handler) {
    const auto known = std::ranges::find(_registrations, handler, &Registration::Handler);
    if (known == _registrations.end()) return;
    const Ref<Registration> removed = *known; // destroyed last: it may hold the last Ref to the handler
    _registrations.erase(known);
}

} // namespace Qz::Core
