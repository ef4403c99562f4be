#pragma once
// The base class of features that cover symbols on the reels with their own (OverlayControllerStrategy.h). Replies say
// which symbols are covered.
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
    // The animator of the symbol's child named SymbolName; null if there is none.
    Animator* FindAnimator(const SlotSymbolStrategy& symbol) const;

    std::string SymbolName;
    int32_t NumberOfReels = 0;
    std::string ActiveState, IdleState;
    Handle<OverlayControllerStrategy> OverlayController;
};

} // namespace ZodaDerira2::Strategies
