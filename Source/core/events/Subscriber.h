#pragma once
// The event handlers of one owner. They are unsubscribed when it is destroyed.
//
//     class Hud : public Object {
//         Hud() {
//             _subscriber.SubscribeGlobal(domain, {this, &Hud::OnLevelUp});          // from any sender
//             _subscriber.Subscribe(player, {this, &Hud::OnPortraitChanged});        // from one, on its dispatcher
//             _subscriber.UnsubscribeGlobal(domain, TypeOf<LevelUpEvent>());
//         }
//         Subscriber _subscriber;
//     };
//
// EventHandler.h shows what a handler can be, and EventChannel.h where to subscribe. A subscription belongs to one
// dispatcher, which for a domain is the active one. Unsubscribing from a domain applies to all of the thread's
// dispatchers.
//
// The handlers of one owner for the same events run from the newest to the oldest; for the order among owners, see
// DirectEventDispatcher.h. Changes made by a handler take effect from the next event on: even after UnsubscribeAll, the
// current event still reaches the owner's other handlers for the same events.
#include "core/events/EventChannel.h"
#include "core/events/EventHandler.h"

#include <optional>

namespace Qz::Core {

// Which handlers to remove: all, those of a listener, those for a type of events, or a certain one. Fields that aren't
// set match any value.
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

    void SubscribeGlobal(const EventChannel& where, const EventHandler& handler);
    void Subscribe(const EventChannel& where, const Ref<IEventPublisher>& sender, const EventHandler& handler);
    void Subscribe(const Ref<IEventPublisher>& sender, const EventHandler& handler) {
        Subscribe(sender->EventDispatcher(), sender, handler);
    }

    void UnsubscribeGlobal(const EventChannel& where, const HandlerFilter& which = {});
    void Unsubscribe(const EventChannel& where, const Ref<IEventPublisher>& sender, const HandlerFilter& which = {});
    void Unsubscribe(const Ref<IEventPublisher>& sender, const HandlerFilter& which = {}) {
        Unsubscribe(sender->EventDispatcher(), sender, which);
    }
    void UnsubscribeAll();

protected:
    // The position of the owner's handlers among those of other owners (see IEventSubscriber::DispatchOrder). It is
    // called at each subscription, which it can refuse by throwing.
    virtual int64_t DispatchOrder() const { return 0; }

private:
    class HandlerList;
    struct Route {
        WeakRef<DirectEventDispatcher> dispatcher;
        WeakRef<IEventPublisher> sender; // empty for any sender
        const Type* eventType;
        Ref<HandlerList> handlers; // held weakly by the dispatcher, so the subscription ends with it
        int32_t timesCleared;      // TimesCleared() when subscribed; the next clearing ends the subscription

        bool IsOver() const;
    };

    void Add(const EventChannel& where, const WeakRef<IEventPublisher>& sender, const EventHandler& handler);
    void Remove(const EventChannel& where, const WeakRef<IEventPublisher>& sender, const HandlerFilter& which);

    template<class Condition> std::vector<Route> Take(const Condition& condition);

    std::vector<Route> _routes;
    std::shared_ptr<const void> _ownerLives; // destroyed first, so that a running HandlerList calls no more handlers
};

} // namespace Qz::Core
