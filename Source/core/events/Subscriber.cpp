#include "core/events/Subscriber.h"

#include <algorithm>

namespace Qz::Core {

bool HandlerFilter::Accepts(const EventHandler& candidate) const {
    return (!eventType || eventType == &candidate.EventType()) &&
           (!listener || listener == candidate.Listener().Lock().Get()) && (!handler || *handler == candidate);
}

// The handlers of one route. Every change creates a new list, so a dispatch in progress continues with the old one.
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
    // Returns the old list, because it may hold the last reference to the owner.
    std::shared_ptr<const Handlers> Remove(const HandlerFilter& filter) {
        Handlers next;
        std::ranges::copy_if(*_handlers, std::back_inserter(next),
                             [&](const EventHandler& handler) { return !filter.Accepts(handler); });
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

void Subscriber::SubscribeGlobal(const EventChannel& channel, const EventHandler& handler) {
    Add(channel, {}, handler);
}

void Subscriber::Subscribe(const EventChannel& channel, const Ref<IEventPublisher>& sender,
                           const EventHandler& handler) {
    if (!sender) throw ArgumentNullException("sender");
    Add(channel, sender, handler);
}

void Subscriber::UnsubscribeGlobal(const EventChannel& channel, const HandlerFilter& filter) {
    Remove(channel, {}, filter);
}

void Subscriber::Unsubscribe(const EventChannel& channel, const Ref<IEventPublisher>& sender,
                             const HandlerFilter& filter) {
    if (sender) Remove(channel, sender, filter);
}

void Subscriber::UnsubscribeAll() {
    const std::vector<Route> routes = std::exchange(_routes, {});
    // The lists must be emptied as well. While a handler runs, the dispatcher keeps the handler's list alive, and the
    // list would still receive the events that the handler publishes.
    std::vector<std::shared_ptr<const HandlerList::Handlers>> removed;
    for (const Route& route : routes) removed.push_back(route.handlers->Remove({}));
}

bool Subscriber::Route::HasEnded() const {
    const Ref<DirectEventDispatcher> alive = dispatcher.Lock();
    return !alive || alive->TimesCleared() != timesCleared || (!sender.IsEmpty() && !sender.IsAlive());
}

// Removes and returns matching routes. Callers must destroy the returned routes last, because their handlers may hold
// the last reference to this Subscriber's owner.
template<class Condition> std::vector<Subscriber::Route> Subscriber::RemoveRoutes(const Condition& condition) {
    const auto kept = std::ranges::partition(_routes, std::not_fn(condition)).begin();
    std::vector<Route> removed(std::move_iterator(kept), std::move_iterator(_routes.end()));
    _routes.erase(kept, _routes.end());
    return removed;
}

static constexpr size_t cFewRoutes = 5; // enough for most owners

void Subscriber::Add(const EventChannel& channel, const WeakRef<IEventPublisher>& sender, const EventHandler& handler) {
    const Ref<DirectEventDispatcher>& dispatcher = channel.Active();
    if (!dispatcher) throw ArgumentNullException("dispatcher");
    const int64_t order = DispatchOrder();
    std::vector<Route> ended;
    if (_routes.size() == _routes.capacity()) { // removes ended routes before the list has to grow
        ended = RemoveRoutes(&Route::HasEnded);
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

void Subscriber::Remove(const EventChannel& channel, const WeakRef<IEventPublisher>& sender,
                        const HandlerFilter& filter) {
    std::vector<std::shared_ptr<const HandlerList::Handlers>> removed;
    for (const Ref<DirectEventDispatcher>& dispatcher : channel.All())
        for (const Route& route : _routes)
            if (route.dispatcher == dispatcher && route.sender == sender)
                removed.push_back(route.handlers->Remove(filter));
    const std::vector<Route> emptied = RemoveRoutes([](const Route& route) { return route.handlers->IsEmpty(); });
}

} // namespace Qz::Core
