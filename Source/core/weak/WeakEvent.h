#pragma once
// An event that doesn't keep its listeners alive.
//
//     class Wallet : public Object {
//     public:
//         WeakEvent<int>& OnChange() { return _onChange; }
//         …     _onChange.Invoke(_coins);
//     private:
//         WeakEvent<int> _onChange;
//     };
//     wallet->OnChange().Add({this, &Hud::OnCoins}, _removalToken);   // WeakFunc.h describes the kinds of handlers
//
// Handlers are called in the order in which they were added. They may add and remove handlers, and even destroy the
// event with its owner. Removed handlers aren't called any more, and added handlers aren't called until the next
// Invoke(). If a handler throws, the remaining ones aren't called. Pass objects as Refs, so that they stay alive until
// the last handler has returned.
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
    // Removes the first handler that is a copy of `action`. To be able to remove a handler, keep the added action, for
    // example as a member.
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
