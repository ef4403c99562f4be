#pragma once
// Delivers events to their subscribers, synchronously and on the caller's thread. It doesn't keep subscribers alive.
//
//     Ref<DirectEventDispatcher> dispatcher = New<DirectEventDispatcher>();
//     dispatcher->SubscribeGlobal(TypeOf<LevelUpEvent>(), RefTo(this));      // an IEventSubscriber
//
// Most code subscribes functions (Subscriber.h) and publishes payloads (Publish.h) instead.
//
// An event goes to three kinds of subscribers in turn: those for all events, those for its sender and type (scoped),
// and those for its type (global). A subscriber of several kinds gets it once for each. Within a kind, the lower
// DispatchOrder comes first, then the earlier subscription.
//
// Subscribers may publish, subscribe and unsubscribe during a dispatch. Subscriptions for all events, and those of a
// kind that is being served, only change when the outermost dispatch ends: first those for all events, then the global
// ones, then the scoped ones. Others change immediately. UnsubscribeAll always waits for that end; it doesn't remove
// subscriptions that were made after it.
#include "core/events/Event.h"
#include "runtime/collections/Dictionary.h"

#include <array>
#include <map>

namespace Qz::Core {

class IEventSubscriber {
public:
    virtual ~IEventSubscriber() = default;
    virtual void OnEvent(const Ref<DirectEventDispatcher>& dispatcher, const Ref<Event>& evt) = 0;
    // Subscribers with a lower value are served first. The value must not change while they are subscribed. If the
    // order must be the same after a state is loaded, return the id of the subscriber's owner.
    virtual int64_t DispatchOrder() const { return 0; }
};

class DirectEventDispatcher final : public Object {
public:
    void Publish(Ref<Event> evt);

    // Events that are published between these two calls, and have no parent, get `evt` as their parent. Groups may be
    // ended in any order.
    void BeginEventGroup(const Ref<Event>& evt);
    void EndEventGroup(const Ref<Event>& evt) noexcept;

    // To unsubscribe in a destructor, pass WeakTo(this).
    void SubscribeAll(const WeakRef<IEventSubscriber>& subscriber);
    void SubscribeGlobal(const Type& eventType, const WeakRef<IEventSubscriber>& subscriber);
    void Subscribe(const Type& eventType, const WeakRef<IEventPublisher>& sender,
                   const WeakRef<IEventSubscriber>& subscriber);
    void UnsubscribeAll(const WeakRef<IEventSubscriber>& subscriber); // ends its subscriptions of every kind
    void UnsubscribeGlobal(const Type& eventType, const WeakRef<IEventSubscriber>& subscriber);
    void Unsubscribe(const Type& eventType, const WeakRef<IEventPublisher>& sender,
                     const WeakRef<IEventSubscriber>& subscriber);

    // Takes effect immediately, even in the middle of a dispatch, which ends there. It also closes the open groups.
    void RemoveAllSubscriptions();
    int32_t TimesCleared() const noexcept { return _timesCleared; }

private:
    enum Kind : uint8_t { All, Global, Scoped, cKinds }; // queued changes are applied in this order

    // What a subscription listens to. For all events, neither field is set.
    struct Route {
        WeakRef<IEventPublisher> sender;
        const Type* eventType = nullptr;
        bool operator==(const Route&) const = default;
        int32_t GetHashCode() const noexcept;
    };
    struct Position {
        int64_t order;
        uint64_t time; // how many changes the dispatcher had seen when the subscription was made
        auto operator<=>(const Position&) const = default;
    };
    // The subscribers of one route, in the order in which they are served. Loading a state adds thousands in one go, in
    // any order, so each must be found and placed quickly.
    struct Entries {
        std::map<Position, WeakRef<IEventSubscriber>> inOrder;
        Dictionary<WeakRef<IEventSubscriber>, Position> positions;

        void Add(const Position& position, const WeakRef<IEventSubscriber>& subscriber);
        void Remove(const WeakRef<IEventSubscriber>& subscriber);
        void RemoveDead();
    };
    struct Change {
        enum class Action : uint8_t { Subscribe, Unsubscribe, UnsubscribeAll } action;
        Kind kind;
        Route route;
        WeakRef<IEventSubscriber> subscriber;
        Position position;
    };
    class Serving;

    void Deliver(const Ref<DirectEventDispatcher>& self, Kind kind, const Route& route, const Ref<Event>& evt);
    void ApplyOrQueue(Change change);
    void Apply(const Change& change);
    void Add(const Change& change);
    void ApplyQueued();
    void DropDead();

    std::array<Dictionary<Route, Entries>, cKinds> _entries;
    // How many dispatches of each kind are on the call stack. _serving[All] is above 0 during any dispatch.
    std::array<int32_t, cKinds> _serving{};
    std::vector<Change> _queued;
    std::vector<Ref<Event>> _openGroups; // the innermost last
    int32_t _timesCleared = 0;
    uint64_t _changes = 0;
    static constexpr uint64_t cFewChanges = 32;
    uint64_t _dropDeadAt = cFewChanges;
};

} // namespace Qz::Core
