#pragma once
// Calls the same method of several strategies, one after the other. If one fails, that is reported, and the others are
// still called.
//
//     co_await InTurn(Overlays, &AReelOverlaySubStrategy::Run, locks);
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2 {

template<class T, class... P, class... A>
Routine InTurn(std::vector<Handle<T>> others, Routine (T::*moment)(P...), A... arguments) {
    for (const Handle<T>& each : others)
        if (const auto other = RefTo(each.Get())) // kept alive, because a script may destroy it during the wait
            co_await SlotGame::Reported(((*other).*moment)(arguments...));
}

} // namespace ZodaDerira2
