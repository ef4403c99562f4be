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
// DirectEventDispatcher.h. Changes made by a handler hold from the next event on. After UnsubscribeAll the owner hears
// of no further event; the one that is being served still reaches its other handlers for the same events.
#include "core/events/EventChannel.h"
#include "core/events/EventHandler.h"

#include <optional>

namespace Qz::Core {

// Which handlers to remove: all, those of a listener, those for a type of events, or a certain one. A filter that
// leaves something open accepts any value there.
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
    // Where the owner's handlers stand among those of other owners (see IEventSubscriber::DispatchOrder). It is asked
    // at each subscription, and may refuse it by raising.
    virtual int64_t DispatchOrder() const { return 0; }

private:
    class HandlerList;
    struct Route {
        WeakRef<DirectEventDispatcher> dispatcher;
        WeakRef<IEventPublisher> sender; // empty for any sender
        const Type* eventType;
        Ref<HandlerList> handlers; // the dispatcher knows it weakly, so the subscription ends with it
        int32_t timesCleared;      // the dispatcher's count at that time: clearing it again ends the subscription

        bool IsOver() const;
    };

    void Add(const EventChannel& where, const WeakRef<IEventPublisher>& sender, const EventHandler& handler);
    void Remove(const EventChannel& where, const WeakRef<IEventPublisher>& sender, const HandlerFilter& which);

    template<class Condition> std::vector<Route> Take(const Condition& condition);

    std::vector<Route> _routes;
    std::shared_ptr<const void> _ownerLives; // destroyed first: a list that is being served ends there
};

} // namespace Qz::Core
