#pragma once
// The event handlers of one owner. They are unsubscribed when the owner is destroyed.
//
//     class Hud : public Object {
//         Hud() {
//             _subscriber.SubscribeGlobal(domain, {this, &Hud::OnLevelUp});          // from any sender
//             _subscriber.Subscribe(player, {this, &Hud::OnPortraitChanged});        // from one sender
//             _subscriber.UnsubscribeGlobal(domain, TypeOf<LevelUpEvent>());
//         }
//         Subscriber _subscriber;
//     };
//
// EventHandler.h describes the kinds of handlers, and EventChannel.h the channels. Subscribing to a domain uses the
// thread's active dispatcher. Unsubscribing from a domain applies to all of the thread's dispatchers.
//
// An owner's handlers for the same events are called in reverse order of subscription. DirectEventDispatcher.h defines
// the order among owners. Changes made by a handler take effect with the next event: even after UnsubscribeAll, the
// current event is still delivered to the owner's other handlers for the same events.
#include "core/events/EventChannel.h"
#include "core/events/EventHandler.h"

#include <optional>

namespace Qz::Core {

// Selects the handlers to remove: all, those of a listener, those for an event type, or a specific one. Fields that
// aren't set match any value.
struct HandlerFilter {
    HandlerFilter() = default;
    HandlerFilter(const Object* listener_) : listener(listener_) {}
    HandlerFilter(const Type& eventType_, const Object* listener_ = nullptr)
        : eventType(&eventType_), listener(listener_) {}
    HandlerFilter(EventHandler handler_) : handler(std::move(handler_)) {}
    template<class L, class F>
    HandlerFilter(L* listener_, F function) : handler(EventHandler(listener_, std::move(function))) {}

    bool Accepts(const EventHandler& candidate) const;

    const Type* eventType = nullptr;
    const Object* listener = nullptr;
    std::optional<EventHandler> handler;
};

class Subscriber {
public:
    Subscriber() = default;
    Subscriber(const Subscriber&) = delete;
    virtual ~Subscriber() = default;

    void SubscribeGlobal(const EventChannel& channel, const EventHandler& handler);
    void Subscribe(const EventChannel& channel, const Ref<IEventPublisher>& sender, const EventHandler& handler);
    void Subscribe(const Ref<IEventPublisher>& sender, const EventHandler& handler) {
        Subscribe(sender->EventDispatcher(), sender, handler);
    }

    void UnsubscribeGlobal(const EventChannel& channel, const HandlerFilter& filter = {});
    void Unsubscribe(const EventChannel& channel, const Ref<IEventPublisher>& sender, const HandlerFilter& filter = {});
    void Unsubscribe(const Ref<IEventPublisher>& sender, const HandlerFilter& filter = {}) {
        Unsubscribe(sender->EventDispatcher(), sender, filter);
    }
    void UnsubscribeAll();

protected:
    // Returns the position of the owner's handlers among those of other owners (see IEventSubscriber::DispatchOrder).
    // Called for each subscription. An override can refuse the subscription by throwing.
    virtual int64_t DispatchOrder() const { return 0; }

private:
    class HandlerList;
    struct Route {
        WeakRef<DirectEventDispatcher> dispatcher;
        WeakRef<IEventPublisher> sender; // empty for any sender
        const Type* eventType;
        Ref<HandlerList> handlers; // held weakly by the dispatcher: destroying the list ends the subscription
        int32_t timesCleared;      // the dispatcher's TimesCleared() at the time of subscription

        bool HasEnded() const;
    };

    void Add(const EventChannel& channel, const WeakRef<IEventPublisher>& sender, const EventHandler& handler);
    void Remove(const EventChannel& channel, const WeakRef<IEventPublisher>& sender, const HandlerFilter& filter);

    template<class Condition> std::vector<Route> RemoveRoutes(const Condition& condition);

    std::vector<Route> _routes;
    std::shared_ptr<const void> _ownerLives; // destroyed first, so that a running HandlerList calls no more handlers
};

} // namespace Qz::Core
