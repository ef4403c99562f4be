#pragma once
// The event handlers of one owner. They end with it.
//
//     class Hud : public Object {
//         Hud() {
//             _subscriber.SubscribeGlobal(domain, {this, &Hud::OnLevelUp});          // from any sender
//             _subscriber.Subscribe(player, {this, &Hud::OnPortraitChanged});        // from one, on his dispatcher
//             _subscriber.UnsubscribeGlobal(domain, TypeOf<LevelUpEvent>());
//         }
//         Subscriber _subscriber;
//     };
//
// For what a handler can be, see EventHandler.h; for where, EventChannel.h. A subscription belongs to one dispatcher,
// of a domain to the one that is active; unsubscribing from a domain reaches all of the thread's.
//
// The handlers of one owner for the same events run from the newest to the oldest; for the order among owners, see
// DirectEventDispatcher.h. Changes made by a handler hold from the next event on.
#include "core/events/EventChannel.h"
#include "core/events/EventHandler.h"

#include <optional>

namespace Qz::Core {

// Which handlers to remove: all, those of a listener, those for a type of events, or a certain one. What isn't said
// doesn't matter.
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
    ~Subscriber();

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

    // For the subscriptions that follow: where the owner stands among the others (IEventSubscriber::DispatchOrder).
    void SetDispatchOrder(int64_t order) noexcept { _dispatchOrder = order; }

private:
    class HandlerList;
    struct Route {
        WeakRef<DirectEventDispatcher> dispatcher;
        WeakRef<IEventPublisher> sender; // empty: any
        const Type* eventType;
        Ref<HandlerList> handlers; // which the dispatcher knows weakly: the subscription ends with it
        int32_t timesCleared;      // of the dispatcher; when he is cleared again, this is over

        bool IsOver() const;
    };

    void Add(const EventChannel& where, const WeakRef<IEventPublisher>& sender, const EventHandler& handler);
    void Remove(const EventChannel& where, const WeakRef<IEventPublisher>& sender, const HandlerFilter& which);

    template<class Condition> std::vector<Route> Take(const Condition& condition);

    std::vector<Route> _routes;
    int64_t _dispatchOrder = 0;
};

} // namespace Qz::Core
