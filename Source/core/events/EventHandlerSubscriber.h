#pragma once
// A list of handler objects, each for events of one type from any sender. The list can subscribe to several
// dispatchers.
//
//     class Greeter : public Object, public IEventHandler<LevelUpEvent> { … };
//     handlers->RegisterHandler<LevelUpEvent>(New<Greeter>());               // kept alive by the list
//     handlers->SubscribeToDispatcher(simulation->EventDispatcher());
//
// Handlers for the same type are called in the order of registration. A handler registered twice is called twice.
#include "core/events/DirectEventDispatcher.h"
#include "core/events/EventHandler.h"

namespace Qz::Core {

template<class T> class IEventHandler {
public:
    virtual ~IEventHandler() = default;
    virtual void OnEvent(const Ref<IEventPublisher>& sender, const T& evtData) = 0;
};

class EventHandlerSubscriber final : public Object {
public:
    void SubscribeToDispatcher(const Ref<DirectEventDispatcher>& eventDispatcher);
    void UnsubscribeFromDispatcher(const Ref<DirectEventDispatcher>& eventDispatcher);

    template<class T> void RegisterHandler(const Ref<IEventHandler<T>>& eventHandler) {
        Add(RefTo(eventHandler.AsObject()), {eventHandler, &IEventHandler<T>::OnEvent});
    }
    template<class T> void RemoveHandler(const Ref<IEventHandler<T>>& eventHandler) {
        Remove({eventHandler, &IEventHandler<T>::OnEvent});
    }

private:
    class Registration;

    void Add(Ref<Object> owner, const EventHandler& handler);
    void Remove(const EventHandler& handler);

    std::vector<Ref<Registration>> _registrations;
    std::vector<WeakRef<DirectEventDispatcher>> _dispatchers;
};

} // namespace Qz::Core
