#pragma once
// Lets the parts of a running slot machine communicate through named events, without knowing each other. Each event
// carries one value.
//
//     Ref<EventSystem> events = New<EventSystem>();
//     EventsGroup mine(events);                                   // unregisters its handlers when it is destroyed
//     mine.RegisterEvent(CoreEvents::REEL_STOPPED, HandlerOf(this, &Hud::Handle_REEL_STOPPED));
//     events->DispatchEvent(CoreEvents::REEL_STOPPED, reel);      // calls all handlers before it returns
//
// A handler receives the event's value as `const Value&`, or takes no parameter. Handlers with the same target and
// function are equal, and each event keeps only one of them. A handler that is registered while an event is being
// dispatched isn't called until the next event. A handler that is unregistered during a dispatch is still called,
// unless its target has been destroyed. If a handler throws, the remaining ones aren't called, and DispatchEvent()
// passes the exception on. It also throws if an event causes itself. Strategies have shortcuts for these functions
// (strategies/AViewStrategy.h).
#include "runtime/collections/Dictionary.h"
#include "runtime/types/Delegate.h"
#include "slots/events/GameEvents.h"

namespace ZodaDerira2 {

using EventHandler = Delegate<void(const Value& data)>;

class EventSystem : public Object {
public:
    bool EventHasRegistration(EventName event) const { return _handlers.Find(event.text); }
    void RegisterEvent(EventName event, EventHandler handler);
    void UnRegisterEvent(EventName event, const EventHandler& handler);
    void UnRegisterAll(const Object& target);

    void DispatchEvent(EventName event, const Value& data = {});

private:
    Dictionary<std::string, std::vector<EventHandler>> _handlers; // by event; the lists are never empty
};

// The event handlers of one owner. They are unregistered when the group is destroyed.
class EventsGroup {
public:
    explicit EventsGroup(Ref<EventSystem> events = {}) : _events(std::move(events)) {}
    EventsGroup(EventsGroup&&) noexcept = default;
    EventsGroup& operator=(EventsGroup&& other) noexcept {
        UnRegisterAll();
        _events = std::move(other._events);
        _registered = std::exchange(other._registered, {});
        return *this;
    }
    ~EventsGroup() { UnRegisterAll(); }

    void RegisterEvent(EventName event, EventHandler handler);
    void UnRegisterEvent(EventName event, const EventHandler& handler);
    void UnRegisterAll();

private:
    Ref<EventSystem> _events;
    std::vector<std::pair<std::string, EventHandler>> _registered;
};

namespace Detail {
template<class C> struct WithoutData {
    void (C::*function)();
    void operator()(C& target, const Value&) const { (target.*function)(); }
};
} // namespace Detail

template<class C, class B> EventHandler HandlerOf(C* target, void (B::*function)(const Value&)) {
    return EventHandler::Bound<C>(WeakTo(target), function);
}
template<class C, class B> EventHandler HandlerOf(C* target, void (B::*function)()) {
    return EventHandler::Bound<C>(WeakTo(target), Detail::WithoutData<B>{function});
}

} // namespace ZodaDerira2
