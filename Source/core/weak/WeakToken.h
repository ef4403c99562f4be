#pragma once
// A removal token. A single call to Invoke() undoes everything that was registered with the token.
//
//     Ref<WeakToken> token = New<WeakToken>();
//     coins->OnChange().Add({this, &Hud::OnCoins}, token);
//     _badges.Add(name, badge);
//     token->Add({this, [name](Hud& self) { self._badges.Remove(name); }});   // any other cleanup
//     token->Invoke();
//
// A token doesn't keep any objects alive, and can be reused after Invoke(). Destroying a token undoes nothing.
#include "core/weak/WeakFunc.h"

namespace Qz::Core {

class WeakHandlers;

class WeakToken : public Object {
public:
    // Adds an action that is performed when this token is invoked. Invoking `removalToken` removes the action again.
    void Add(const WeakAction<>& undo, const Ref<WeakToken>& removalToken = {});
    // Adds a child token. If it is still alive, it is invoked together with this token.
    void Add(const Ref<WeakToken>& child);

    // Calls and removes all actions, in the order of addition. If an action throws, that action and all later ones
    // remain.
    void Invoke();

private:
    Ref<WeakHandlers> _undos;
};

} // namespace Qz::Core
