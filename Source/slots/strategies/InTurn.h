#pragma once
// Lets several strategies do the same one after the other: each waits for the end of the one before. A failure of one
// is reported, and keeps none of the others from its turn.
//
//     co_await InTurn(Overlays, &AReelOverlaySubStrategy::Run, locks);
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2 {

template<class T, class... P, class... A>
Routine InTurn(std::vector<Handle<T>> others, Routine (T::*moment)(P...), A... arguments) {
    for (const Handle<T>& other : others)
        if (other) co_await SlotGame::Reported(((*other).*moment)(arguments...));
}

} // namespace ZodaDerira2
