#include "core/events/DirectEventDispatcher.h"

#include "core/logging/QzLogger.h"

#include <algorithm>

namespace Qz::Core {

int32_t DirectEventDispatcher::Route::GetHashCode() const noexcept {
    return Qz::Detail::JoinHashes(sender.Hash(), IdentityHash(eventType));
}

// Counts a dispatch in `_activeDispatches` while it runs. Applies the queued changes when the outermost dispatch ends.
class DirectEventDispatcher::DispatchScope {
public:
    DispatchScope(DirectEventDispatcher& dispatcher, Kind kind) noexcept : _dispatcher(dispatcher), _kind(kind) {
        ++_dispatcher._activeDispatches[_kind];
    }
    ~DispatchScope() {
        if (--_dispatcher._activeDispatches[_kind] == 0 && _kind == All) _dispatcher.ApplyQueued();
    }
    DispatchScope(const DispatchScope&) = delete;

private:
    DirectEventDispatcher& _dispatcher;
    Kind _kind;
};

void DirectEventDispatcher::Publish(Ref<Event> evt) {
    if (!evt) throw ArgumentNullException("evt");
    QzLogger::LogDebug("EventPublishSpam", "PUBLISH EVENT {0}", evt);

    const Ref<DirectEventDispatcher> self = RefTo(this); // keeps the dispatcher alive until the event is delivered
    const DispatchScope scope(*this, All);
    // An open group that is published again gets no parent, because it could become its own descendant.
    if (!evt->Parent() && !_openGroups.empty() && std::ranges::find(_openGroups, evt) == _openGroups.end())
        evt->SetParent(_openGroups.back());

    const auto deliver = [&](Kind kind, const Route& route) { Deliver(self, kind, route, evt); };
    deliver(All, {});
    if (evt->Sender()) deliver(Scoped, {evt->Sender(), &evt->EventType()});
    deliver(Global, {{}, &evt->EventType()});
}

void DirectEventDispatcher::Deliver(const Ref<DirectEventDispatcher>& self, Kind kind, const Route& route,
                                    const Ref<Event>& evt) {
    const DispatchScope scope(*this, kind);
    const Entries* entries = _entries[kind].Find(route);
    if (!entries) return;
    // During a dispatch to one kind of subscribers, the entries of that kind don't change, except that
    // RemoveAllSubscriptions removes all of them.
    const int32_t timesCleared = _timesCleared;
    for (auto at = entries->inOrder.begin(); timesCleared == _timesCleared && at != entries->inOrder.end();) {
        const Ref<IEventSubscriber> subscriber = (at++)->second.Lock();
        if (subscriber) subscriber->OnEvent(self, evt);
    }
}

void DirectEventDispatcher::BeginEventGroup(const Ref<Event>& evt) {
    if (std::ranges::find(_openGroups, evt) != _openGroups.end())
        throw InvalidOperationException("The event group is open already.");
    evt->SetParent(_openGroups.empty() ? Ref<Event>() : _openGroups.back());
    _openGroups.push_back(evt);
}

void DirectEventDispatcher::EndEventGroup(const Ref<Event>& evt) noexcept { std::erase(_openGroups, evt); }

void DirectEventDispatcher::SubscribeAll(const WeakRef<IEventSubscriber>& subscriber) {
    ApplyOrQueue({Change::Action::Subscribe, All, {}, {subscriber}});
}
void DirectEventDispatcher::SubscribeGlobal(const Type& eventType, const WeakRef<IEventSubscriber>& subscriber) {
    ApplyOrQueue({Change::Action::Subscribe, Global, {{}, &eventType}, {subscriber}});
}
void DirectEventDispatcher::Subscribe(const Type& eventType, const WeakRef<IEventPublisher>& sender,
                                      const WeakRef<IEventSubscriber>& subscriber) {
    if (!sender.IsEmpty()) ApplyOrQueue({Change::Action::Subscribe, Scoped, {sender, &eventType}, {subscriber}});
}
void DirectEventDispatcher::UnsubscribeAll(const WeakRef<IEventSubscriber>& subscriber) {
    ApplyOrQueue({Change::Action::UnsubscribeAll, All, {}, {subscriber}});
}
void DirectEventDispatcher::UnsubscribeGlobal(const Type& eventType, const WeakRef<IEventSubscriber>& subscriber) {
    ApplyOrQueue({Change::Action::Unsubscribe, Global, {{}, &eventType}, {subscriber}});
}
void DirectEventDispatcher::Unsubscribe(const Type& eventType, const WeakRef<IEventPublisher>& sender,
                                        const WeakRef<IEventSubscriber>& subscriber) {
    if (!sender.IsEmpty()) ApplyOrQueue({Change::Action::Unsubscribe, Scoped, {sender, &eventType}, {subscriber}});
}

void DirectEventDispatcher::ApplyOrQueue(Change change) {
    if (change.subscriber.IsEmpty()) return;
    if (change.action == Change::Action::Subscribe) {
        const Ref<IEventSubscriber> subscriber = change.subscriber.Lock();
        if (!subscriber) return;
        change.position.order = subscriber->DispatchOrder();
    }
    change.position.time = ++_changes;
    if (_activeDispatches[change.kind]) {
        _queued.push_back(std::move(change));
        return;
    }
    // Queued changes to the same subscription are older than this change, and are superseded by it.
    std::erase_if(_queued, [&](const Change& queued) {
        return queued.kind == change.kind && queued.route == change.route && queued.subscriber == change.subscriber;
    });
    if (!_activeDispatches[All]) RemoveDeadEntries();
    Apply(change);
}

void DirectEventDispatcher::Apply(const Change& change) {
    switch (change.action) {
    case Change::Action::Subscribe: Add(change); return;
    case Change::Action::Unsubscribe:
        if (Entries* entries = _entries[change.kind].Find(change.route)) entries->Remove(change.subscriber);
        return;
    case Change::Action::UnsubscribeAll:
        for (auto& kind : _entries) {
            for (auto& [route, entries] : kind) {
                const Position* position = entries.positions.Find(change.subscriber);
                if (position && position->time < change.position.time) entries.Remove(change.subscriber);
            }
        }
        return;
    }
}

void DirectEventDispatcher::Add(const Change& change) {
    Entries& entries = _entries[change.kind][change.route];
    if (const Position* known = entries.positions.Find(change.subscriber)) {
        // If a queued UnsubscribeAll is about to remove the existing subscription, the new one replaces it and isn't
        // removed.
        const bool isLeaving = std::ranges::any_of(_queued, [&](const Change& queued) {
            return queued.action == Change::Action::UnsubscribeAll && queued.subscriber == change.subscriber &&
                   queued.position.time > known->time;
        });
        if (!isLeaving) return;
        entries.Remove(change.subscriber);
    }
    entries.Add(change.position, change.subscriber);
}

void DirectEventDispatcher::Entries::Add(const Position& position, const WeakRef<IEventSubscriber>& subscriber) {
    inOrder.emplace(position, subscriber);
    positions.Add(subscriber, position);
}

void DirectEventDispatcher::Entries::Remove(const WeakRef<IEventSubscriber>& subscriber) {
    const Position* position = positions.Find(subscriber);
    if (!position) return;
    inOrder.erase(*position);
    positions.Remove(subscriber);
}

void DirectEventDispatcher::Entries::RemoveDead() {
    std::erase_if(inOrder, [](const auto& entry) { return !entry.second.IsAlive(); });
    positions.RemoveWhere([](const auto& entry) { return !entry.first.IsAlive(); });
}

void DirectEventDispatcher::ApplyQueued() {
    if (_queued.empty()) return;
    const std::vector<Change> changes = std::exchange(_queued, {});
    RemoveDeadEntries();
    for (const Kind kind : {All, Global, Scoped})
        for (const Change& change : changes)
            if (change.kind == kind) Apply(change);
}

void DirectEventDispatcher::RemoveAllSubscriptions() {
    ++_timesCleared;
    for (auto& kind : _entries)
        for (auto& [route, entries] : kind) entries = {};
    _queued.clear();
    const std::vector<Ref<Event>> closed = std::exchange(_openGroups, {});
}

// Removes the entries of destroyed subscribers and senders. Scanning all entries is expensive, so it is only done after
// about as many changes as there are entries.
void DirectEventDispatcher::RemoveDeadEntries() {
    if (_changes < _removeDeadAt) return;
    uint64_t left = cFewChanges;
    for (auto& kind : _entries) {
        for (auto& [route, entries] : kind) {
            entries.RemoveDead();
            left += entries.inOrder.size();
        }
        kind.RemoveWhere([](const auto& listeners) {
            const auto& [route, entries] = listeners;
            return entries.inOrder.empty() || (!route.sender.IsEmpty() && !route.sender.IsAlive());
        });
    }
    _removeDeadAt = _changes + left;
}

} // namespace Qz::Core
