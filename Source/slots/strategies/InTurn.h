#pragma once
// Runs the same routine on several strategies, one after another. If a routine throws, the exception is reported, and
// the remaining strategies still run.
//
//     co_await InTurn(Overlays, &AReelOverlaySubStrategy::Run, locks);
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2 {

template<class T, class... P, class... A>
Routine InTurn(std::vector<Handle<T>> strategies, Routine (T::*method)(P...), A... arguments) {
    for (const Handle<T>& each : strategies)
        if (const auto strategy = RefTo(each.Get())) // kept alive: a script may destroy the strategy during the wait
            co_await SlotGame::CatchAndReport(((*strategy).*method)(arguments...));
}

} // namespace ZodaDerira2
