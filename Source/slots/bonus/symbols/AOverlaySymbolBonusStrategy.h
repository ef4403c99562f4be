#pragma once
// Base class of features that cover symbols on the reels with overlay symbols (OverlayControllerStrategy.h). The
// replies specify which symbols are covered.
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
    virtual void CleanUp(); // clears the overlay symbols of all reels

protected:
    virtual void ClearReel(int32_t reel) { OverlayController->ActivateSymbols(reel, SymbolName, {}, false); }
    // Returns the Animator of the symbol's child named SymbolName, or null if there is none.
    Animator* FindAnimator(const SlotSymbolStrategy& symbol) const;

    std::string SymbolName;
    int32_t NumberOfReels = 0;
    std::string ActiveState, IdleState;
    Handle<OverlayControllerStrategy> OverlayController;
};

} // namespace ZodaDerira2::Strategies
