#pragma once
// Delivers events, at once and on the caller's thread, to those who subscribed. It keeps nobody alive.
//
//     Ref<DirectEventDispatcher> dispatcher = New<DirectEventDispatcher>();
//     dispatcher->SubscribeGlobal(TypeOf<LevelUpEvent>(), RefTo(this));      // an IEventSubscriber
//
// Most code subscribes functions (Subscriber.h) and publishes payloads (Publish.h) instead.
//
// An event goes to three kinds of subscribers, one after the other: those of everything, those of its sender and type
// (scoped), those of its type (global). Who stands in several of them gets it from each. Within a kind, the lower
// DispatchOrder comes first, then the earlier subscription.
//
// Subscribers may publish, subscribe and unsubscribe meanwhile. A change takes effect at once, unless subscribers of
// its kind are being served: then when the outermost publish ends, first the changes of the first kind, then global,
// then scoped ones. UnsubscribeAll is a change of the first kind; it spares what was subscribed after it.
#include "core/events/Event.h"
#include "runtime/collections/Dictionary.h"

#include <array>
#include <map>

namespace Qz::Core {

class IEventSubscriber {
public:
    virtual ~IEventSubscriber() = default;
    virtual void OnEvent(const Ref<DirectEventDispatcher>& dispatcher, const Ref<Event>& evt) = 0;
    // The same for as long as it is subscribed. What must run in the same order wherever a state is loaded gives the id
    // of its owner.
    virtual int64_t DispatchOrder() const { return 0; }
};

class DirectEventDispatcher final : public Object {
public:
    void Publish(Ref<Event> evt);

    // Between the two, events published without a parent get this one. Groups may be ended in any order.
    void BeginEventGroup(const Ref<Event>& evt);
    void EndEventGroup(const Ref<Event>& evt) noexcept;

    // From inside a destructor pass WeakTo(this).
    void SubscribeAll(const WeakRef<IEventSubscriber>& subscriber);
    void SubscribeGlobal(const Type& eventType, const WeakRef<IEventSubscriber>& subscriber);
    void Subscribe(const Type& eventType, const WeakRef<IEventPublisher>& sender,
                   const WeakRef<IEventSubscriber>& subscriber);
    void UnsubscribeAll(const WeakRef<IEventSubscriber>& subscriber); // from every kind
    void UnsubscribeGlobal(const Type& eventType, const WeakRef<IEventSubscriber>& subscriber);
    void Unsubscribe(const Type& eventType, const WeakRef<IEventPublisher>& sender,
                     const WeakRef<IEventSubscriber>& subscriber);

    // At once, also in the middle of a dispatch, which ends there. Closes the open groups.
    void RemoveAllSubscriptions();
    int32_t TimesCleared() const noexcept { return _timesCleared; }

private:
    enum Kind : uint8_t { All, Global, Scoped, cKinds }; // in the order in which changes are applied

    // What a subscription listens to; a catch-all one has neither.
    struct Route {
        WeakRef<IEventPublisher> sender;
        const Type* eventType = nullptr;
        bool operator==(const Route&) const = default;
        int32_t GetHashCode() const noexcept;
    };
    struct Position {
        int64_t order;
        uint64_t time; // of the subscription, in changes
        auto operator<=>(const Position&) const = default;
    };
    // A state that is loaded brings thousands at once, in any order: each finds its position quickly.
    using Entries = std::map<Position, WeakRef<IEventSubscriber>>;
    struct Change {
        enum class Action : uint8_t { Subscribe, Unsubscribe, UnsubscribeAll } action;
        Kind kind;
        Route route;
        WeakRef<IEventSubscriber> subscriber;
        Position position;
    };
    class Serving;

    void Deliver(const Ref<DirectEventDispatcher>& self, Kind kind, const Route& route, const Ref<Event>& evt);
    void Make(Change change);
    void Apply(const Change& change);
    void Add(const Change& change);
    void ApplyQueued();
    void DropDead();

    std::array<Dictionary<Route, Entries>, cKinds> _entries;
    std::array<int32_t, cKinds> _serving{}; // how many dispatches of the kind are on the call stack; All: of any kind
    std::vector<Change> _queued;
    std::vector<Ref<Event>> _openGroups; // the innermost last
    int32_t _timesCleared = 0;
    uint64_t _changes = 0;
    static constexpr uint64_t cFewChanges = 32;
    uint64_t _dropDeadAt = cFewChanges;
};

} // namespace Qz::Core
