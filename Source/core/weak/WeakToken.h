#pragma once
// Takes back, all at once, what was registered with it.
//
//     Ref<WeakToken> token = New<WeakToken>();
//     coins->OnChange().Add({this, &Hud::OnCoins}, token);
//     _badges.Add(name, badge);
//     token->Add({this, [name](Hud& self) { self._badges.Remove(name); }});   // whatever else there is to undo
//     token->Invoke();
//
// It keeps nothing alive, and can be used again afterwards. Dropping it undoes nothing.
#include "core/weak/WeakFunc.h"

namespace Qz::Core {

class WeakHandlers;

class WeakToken : public Object {
public:
    // What to do when this one is invoked. `removalToken` takes that back.
    void Add(const WeakAction<>& undo, const Ref<WeakToken>& removalToken = {});
    // Invokes the child, too, if it still lives.
    void Add(const Ref<WeakToken>& child);

    // Does it all, in the order of registration, and forgets it. If something fails, that and what comes after it stay.
    void Invoke();

private:
    Ref<WeakHandlers> _undos;
};

} // namespace Qz::Core
