#include "core/weak/WeakToken.h"

#include "core/weak/WeakRefCollection.h"

namespace Qz::Core {

void WeakToken::Add(const WeakAction<>& undo, const Ref<WeakToken>& removalToken) {
    if (!undo) throw ArgumentNullException("action");
    if (!_undos) _undos = New<WeakHandlers>();
    _undos->Add(undo, removalToken);
}

void WeakToken::Add(const Ref<WeakToken>& child) { Add({child, &WeakToken::Invoke}); }

void WeakToken::Invoke() {
    if (_undos) _undos->Drain([](const WeakHandler& undo) { WeakAction<>::Call(undo); });
}

} // namespace Qz::Core
