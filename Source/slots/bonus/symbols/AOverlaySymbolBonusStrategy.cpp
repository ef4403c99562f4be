#include "slots/bonus/symbols/AOverlaySymbolBonusStrategy.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(AOverlaySymbolBonusStrategy, AViewStrategy,
            (SymbolName, NumberOfReels, ActiveState, IdleState, OverlayController), (Init, ShowBonusSymbol, CleanUp))

void AOverlaySymbolBonusStrategy::CleanUp() {
    for (int32_t reel = 0; reel < ClampCount(NumberOfReels); ++reel) ClearReel(reel);
}

Animator* AOverlaySymbolBonusStrategy::FindAnimator(const SlotSymbolStrategy& symbol) const {
    const SceneObject* look = symbol.SlotSymbolObject->Find(SymbolName);
    return look ? look->Get<Animator>() : nullptr;
}

} // namespace ZodaDerira2::Strategies
