#include "core/events/Subscriber.h"

#include <algorithm>

namespace Qz::Core {

bool HandlerFilter::Accepts(const EventHandler& candidate) const {
    return (!eventType || eventType == &candidate.EventType()) &&
           (!listener || listener == candidate.Listener().Lock().Get()) && (!handler || *handler == candidate);
}

// The handlers of one route. Changes create a new list, so a dispatch iterates over the list with which it started.
class Subscriber::HandlerList final : public Object, public IEventSubscriber {
public:
    using Handlers = std::vector<EventHandler>;

    HandlerList(const EventHandler& first, int64_t dispatchOrder, std::weak_ptr<const void> ownerLives)
        : _handlers(std::make_shared<const Handlers>(1, first)), _dispatchOrder(dispatchOrder),
          _ownerLives(std::move(ownerLives)) {}

    int64_t DispatchOrder() const override { return _dispatchOrder; }
    void OnEvent(const Ref<DirectEventDispatcher>&, const Ref<Event>& evt) override {
        const std::shared_ptr<const Handlers> handlers = _handlers;
        for (size_t at = handlers->size(); at-- > 0 && !_ownerLives.expired();) (*handlers)[at].Invoke(evt);
    }

    bool IsEmpty() const { return _handlers->empty(); }
    void Add(const EventHandler& handler) {
        Handlers next;
        next.reserve(_handlers->size() + 1);
        std::ranges::copy_if(*_handlers, std::back_inserter(next), &EventHandler::IsAlive);
        next.push_back(handler);
        Replace(std::move(next));
    }
    // Returns the old list, which may hold the last reference to the owner.
    std::shared_ptr<const Handlers> Remove(const HandlerFilter& which) {
        Handlers next;
        std::ranges::copy_if(*_handlers, std::back_inserter(next),
                             [&](const EventHandler& handler) { return !which.Accepts(handler); });
        return Replace(std::move(next));
    }

private:
    std::shared_ptr<const Handlers> Replace(Handlers next) {
        return std::exchange(_handlers, std::make_shared<const Handlers>(std::move(next)));
    }

    std::shared_ptr<const Handlers> _handlers;
    int64_t _dispatchOrder;
    std::weak_ptr<const void> _ownerLives;
};

void Subscriber::SubscribeGlobal(const EventChannel& where, const EventHandler& handler) { Add(where, {}, handler); }

void Subscriber::Subscribe(const EventChannel& where, const Ref<IEventPublisher>& sender, const EventHandler& handler) {
    if (!sender) throw ArgumentNullException("sender");
    Add(where, sender, handler);
}

void Subscriber::UnsubscribeGlobal(const EventChannel& where, const HandlerFilter& which) { Remove(where, {}, which); }

void Subscriber::Unsubscribe(const EventChannel& where, const Ref<IEventPublisher>& sender,
                             const HandlerFilter& which) {
    if (sender) Remove(where, sender, which);
}

void Subscriber::UnsubscribeAll() {
    const std::vector<Route> gone = std::exchange(_routes, {});
    // Also empties the lists: the dispatcher keeps that of a running handler alive, and events that the handler
    // publishes would still reach it.
    std::vector<std::shared_ptr<const HandlerList::Handlers>> removed;
    for (const Route& route : gone) removed.push_back(route.handlers->Remove({}));
}

bool Subscriber::Route::IsOver() const {
    const Ref<DirectEventDispatcher> alive = dispatcher.Lock();
    return !alive || alive->TimesCleared() != timesCleared || (!sender.IsEmpty() && !sender.IsAlive());
}

// Callers must destroy the returned routes last: their handlers may hold the last reference to this Subscriber's owner.
template<class Condition> std::vector<Subscriber::Route> Subscriber::Take(const Condition& condition) {
    const auto kept = std::ranges::partition(_routes, std::not_fn(condition)).begin();
    std::vector<Route> taken(std::move_iterator(kept), std::move_iterator(_routes.end()));
    _routes.erase(kept, _routes.end());
    return taken;
}

static constexpr size_t cFewRoutes = 5; // as many as most owners ever need

void Subscriber::Add(const EventChannel& where, const WeakRef<IEventPublisher>& sender, const EventHandler& handler) {
    const Ref<DirectEventDispatcher>& dispatcher = where.Active();
    if (!dispatcher) throw ArgumentNullException("dispatcher");
    const int64_t order = DispatchOrder();
    std::vector<Route> over;
    if (_routes.size() == _routes.capacity()) { // removes ended routes before the list has to grow
        over = Take(&Route::IsOver);
        if (_routes.empty()) _routes.reserve(cFewRoutes);
    }

    const Type& eventType = handler.EventType();
    const auto known = std::ranges::find_if(_routes, [&](const Route& route) {
        return route.eventType == &eventType && route.dispatcher == dispatcher && route.sender == sender &&
               route.timesCleared == dispatcher->TimesCleared();
    });
    if (known != _routes.end()) return known->handlers->Add(handler);

    if (!_ownerLives) _ownerLives = std::make_shared<char>();
    const Ref<HandlerList> handlers = New<HandlerList>(handler, order, _ownerLives);
    _routes.push_back({dispatcher, sender, &eventType, handlers, dispatcher->TimesCleared()});
    if (sender.IsEmpty())
        dispatcher->SubscribeGlobal(eventType, handlers);
    else
        dispatcher->Subscribe(eventType, sender, handlers);
}

void Subscriber::Remove(const EventChannel& where, const WeakRef<IEventPublisher>& sender, const HandlerFilter& which) {
    std::vector<std::shared_ptr<const HandlerList::Handlers>> removed;
    for (const Ref<DirectEventDispatcher>& dispatcher : where.All())
        for (const Route& route : _routes)
            if (route.dispatcher == dispatcher && route.sender == sender)
                removed.push_back(route.handlers->Remove(which));
    const std::vector<Route> emptied = Take([](const Route& route) { return route.handlers->IsEmpty(); });
}

} // namespace Qz::Core
