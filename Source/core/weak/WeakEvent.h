#pragma once
// An event that keeps none of its listeners alive.
//
//     class Wallet : public Object {
//     public:
//         WeakEvent<int>& OnChange() { return _onChange; }
//         …     _onChange.Invoke(_coins);
//     private:
//         WeakEvent<int> _onChange;
//     };
//     wallet->OnChange().Add({this, &Hud::OnCoins}, _removalToken);   // for what a handler can be, see WeakFunc.h
//
// Handlers run in the order in which they were added. They may add and remove handlers, and even destroy the event with
// its owner. Handlers that were removed aren't called any more; those that were added are called from the next time on.
// If a handler throws, the rest aren't called. Pass objects as Refs, so that they live until the last handler has run.
#include "core/weak/WeakRefCollection.h"

namespace Qz::Core {

template<class... A> class WeakEvent {
public:
    WeakEvent() = default;
    WeakEvent(WeakEvent&&) noexcept = default;
    WeakEvent& operator=(WeakEvent&&) noexcept = default;

    void Add(const WeakAction<A...>& action, const Ref<WeakToken>& removalToken = {}) {
        if (!action) throw ArgumentNullException("action");
        if (!_handlers) _handlers = New<WeakHandlers>();
        _handlers->Add(action, removalToken);
    }
    // Removes the first handler that is a copy of this one. So keep the action that you add, as a member for example.
    bool Remove(const WeakAction<A...>& action) { return _handlers && _handlers->Remove(action); }
    bool Remove(WeakAction<A...>&& action) = delete; // a new action is never a copy of an added one
    void Clear() {
        if (_handlers) _handlers->Clear();
    }
    int32_t Count() const { return _handlers ? _handlers->Count() : 0; }

    void Invoke(A... arguments) const {
        if (!_handlers) return;
        _handlers->ForEach([&](const WeakHandler& handler) { WeakAction<A...>::Call(handler, arguments...); });
    }

private:
    Ref<WeakHandlers> _handlers;
};

} // namespace Qz::Core
