#pragma once
// Undoes, in one call, everything that was registered with it.
//
//     Ref<WeakToken> token = New<WeakToken>();
//     coins->OnChange().Add({this, &Hud::OnCoins}, token);
//     _badges.Add(name, badge);
//     token->Add({this, [name](Hud& self) { self._badges.Remove(name); }});   // whatever else there is to undo
//     token->Invoke();
//
// The token keeps nothing alive, and can be used again after Invoke. Destroying it undoes nothing.
#include "core/weak/WeakFunc.h"

namespace Qz::Core {

class WeakHandlers;

class WeakToken : public Object {
public:
    // Adds something to do when this token is invoked. Invoking `removalToken` removes it again.
    void Add(const WeakAction<>& undo, const Ref<WeakToken>& removalToken = {});
    // When this token is invoked, the child is too, if it still lives.
    void Add(const Ref<WeakToken>& child);

    // Calls everything that was added, in the order of addition, and removes it. If a callback throws, that one and
    // those after it stay.
    void Invoke();

private:
    Ref<WeakHandlers> _undos;
};

} // namespace Qz::Core
