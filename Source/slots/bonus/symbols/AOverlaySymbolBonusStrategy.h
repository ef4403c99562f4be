#pragma once
// A feature that shows a symbol of its own over those of the reels (OverlayControllerStrategy.h), as replies say.
//
//     "call Sticky Init", "call Sticky ShowBonusSymbol", …, "call Sticky CleanUp"
#include "engine/animation/Animator.h"
#include "slots/bonus/OverlayControllerStrategy.h"

namespace ZodaDerira2::Strategies {

class AOverlaySymbolBonusStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AOverlaySymbolBonusStrategy>& type);
    virtual void Init() {}
    virtual void ShowBonusSymbol() = 0;
    virtual void CleanUp(); // clears all reels

protected:
    virtual void ClearReel(int32_t reel) { OverlayController->ActivateSymbols(reel, SymbolName, {}, false); }
    Animator* FindAnimator(const SlotSymbolStrategy& symbol) const; // the animator of its look

    std::string SymbolName;
    int32_t NumberOfReels = 0;
    std::string ActiveState, IdleState;
    Handle<OverlayControllerStrategy> OverlayController;
};

} // namespace ZodaDerira2::Strategies
