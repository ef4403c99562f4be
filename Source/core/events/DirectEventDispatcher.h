#pragma once
// Delivers events to their subscribers, synchronously and on the caller's thread. Subscribers aren't kept alive.
//
//     Ref<DirectEventDispatcher> dispatcher = New<DirectEventDispatcher>();
//     dispatcher->SubscribeGlobal(TypeOf<LevelUpEvent>(), RefTo(this));      // an IEventSubscriber
//
// Most code subscribes functions (Subscriber.h) and publishes payloads (Publish.h) instead.
//
// An event is delivered to three kinds of subscribers in turn: those to all events, those to its sender and type
// (scoped), and those to its type (global). A subscriber of several kinds receives the event once for each. Within a
// kind, subscribers are served in ascending DispatchOrder, and those with the same DispatchOrder in the order in which
// they subscribed.
//
// Subscribers may publish, subscribe and unsubscribe during a dispatch. Changes to subscriptions to all events, and to
// those of a kind that is being served, are queued until the outermost dispatch ends. They are then applied in this
// order: all events, global, scoped. Other changes take effect immediately. During a dispatch, UnsubscribeAll is always
// queued. It doesn't remove subscriptions made after the call.
#include "core/events/Event.h"
#include "runtime/collections/Dictionary.h"

#include <array>
#include <map>

namespace Qz::Core {

class IEventSubscriber {
public:
    virtual ~IEventSubscriber() = default;
    virtual void OnEvent(const Ref<DirectEventDispatcher>& dispatcher, const Ref<Event>& evt) = 0;
    // Subscribers with a lower value are served first. The value must not change while the subscriber is subscribed. If
    // the order must survive saving and loading, return the id of the subscriber's owner.
    virtual int64_t DispatchOrder() const { return 0; }
};

class DirectEventDispatcher final : public Object {
public:
    void Publish(Ref<Event> evt);

    // Events published between BeginEventGroup and EndEventGroup get `evt` as their parent, unless they already have
    // one. Groups may be ended in any order.
    void BeginEventGroup(const Ref<Event>& evt);
    void EndEventGroup(const Ref<Event>& evt) noexcept;

    // To unsubscribe in a destructor, pass WeakTo(this).
    void SubscribeAll(const WeakRef<IEventSubscriber>& subscriber);
    void SubscribeGlobal(const Type& eventType, const WeakRef<IEventSubscriber>& subscriber);
    void Subscribe(const Type& eventType, const WeakRef<IEventPublisher>& sender,
                   const WeakRef<IEventSubscriber>& subscriber);
    void UnsubscribeAll(const WeakRef<IEventSubscriber>& subscriber); // removes subscriptions of every kind
    void UnsubscribeGlobal(const Type& eventType, const WeakRef<IEventSubscriber>& subscriber);
    void Unsubscribe(const Type& eventType, const WeakRef<IEventPublisher>& sender,
                     const WeakRef<IEventSubscriber>& subscriber);

    // Takes effect immediately, and stops a dispatch in progress. Also closes the open event groups.
    void RemoveAllSubscriptions();
    int32_t TimesCleared() const noexcept { return _timesCleared; }

private:
    enum Kind : uint8_t { All, Global, Scoped, cKinds }; // queued changes are applied in this order

    // Identifies the events of a subscription. Subscriptions to all events set neither field, and global ones only the
    // type.
    struct Route {
        WeakRef<IEventPublisher> sender;
        const Type* eventType = nullptr;
        bool operator==(const Route&) const = default;
        int32_t GetHashCode() const noexcept;
    };
    struct Position {
        int64_t order;
        uint64_t time; // sequence number of the change that added the subscription
        auto operator<=>(const Position&) const = default;
    };
    // The subscribers of one route, in dispatch order. Lookups and insertions must be fast, because loading a saved
    // state adds thousands of subscribers in arbitrary order.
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
    class DispatchScope;

    void Deliver(const Ref<DirectEventDispatcher>& self, Kind kind, const Route& route, const Ref<Event>& evt);
    void ApplyOrQueue(Change change);
    void Apply(const Change& change);
    void Add(const Change& change);
    void ApplyQueued();
    void RemoveDeadEntries();

    std::array<Dictionary<Route, Entries>, cKinds> _entries;
    // The number of dispatches of each kind on the call stack. _activeDispatches[All] is positive during any dispatch.
    std::array<int32_t, cKinds> _activeDispatches{};
    std::vector<Change> _queued;
    std::vector<Ref<Event>> _openGroups; // the innermost group is the last
    int32_t _timesCleared = 0;
    uint64_t _changes = 0;
    static constexpr uint64_t cFewChanges = 32;
    uint64_t _removeDeadAt = cFewChanges;
};

} // namespace Qz::Core
