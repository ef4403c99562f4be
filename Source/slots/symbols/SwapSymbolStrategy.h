#pragma once
// Replaces symbols that have landed, with effects before and after the swap. The effects are children of the new
// symbol's look.
//
//     "Wilds": {"Type": "SwapSymbolStrategy", "Strategies": {"ReelSet": "Reels"}, "MetaData": {"SwapSymbolName": "WILD"}}
//     "wait Wilds SwapAllSymbolAssetsFromRevealOutcomeResult"             // at the positions in PossibleWildFeature
//     "wait Wilds SwapSymbolAssetOnReelFromRevealOutcomeResult Reel3"     // only on reel 3
//     Wilds:SwapSymbolAtLocation(3, 0)                                    -- at a position chosen by a script
#include "engine/animation/Animator.h"
#include "slots/model/SymbolModels.h"
#include "slots/reels/ReelSetStrategy.h"

namespace ZodaDerira2::Strategies {

class SwapSymbolStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<SwapSymbolStrategy>& type);
    void Destroyed() override;

    Routine SwapSymbolAsset(Handle<SlotSymbolStrategy> symbol, bool showOverlay);
    Routine SwapSymbolsInReelSlot(Handle<SlotReelStrategy> reel);
    void SwapSymbolAtLocation(int32_t reel, int32_t row);
    Routine SwapSymbolAssetOnReelFromRevealOutcomeResult(Words words); // "Reel3 false" doesn't wait for each swap
    Routine SwapAllSymbolAssetsFromRevealOutcomeResult();
    Routine ResetEffectsFromRevealOutcomeResult(); // hides the effects; the symbols stay swapped

    Handle<ReelSetStrategy> ReelSet;
    std::string SwapSymbolName = "Wild";
    Words PreEffectsParentName, PostEffectsParentName; // paths relative to the look
    bool DoRandomPostEffect = false;                   // picks a random effect from each list, not the first
    bool UseRevealOutcomeSwapSymbolName = false;       // whether the reply specifies SwapSymbolName

private:
    std::vector<Handle<SlotSymbolStrategy>> ReelSetSymbolsToReveal() const;
    SceneObject* PrepareLookForEffects(const SlotSymbolStrategy& symbol);
    void ShowEffect(const SlotSymbolStrategy& symbol, const Words& paths);
    void HideEffects(const SlotSymbolStrategy& symbol, const Words& paths);

    std::vector<Handle<SceneObject>> _shownEffects;
    std::vector<Handle<Animator>> _disabledAnimators;
};

// Swaps all symbols on a reel when it stops, if the reply locks this reel.
class SymbolSwapInReelSubStrategy final : public ASlotReelSubStrategy {
public:
    static void Describe(DescriptionOf<SymbolSwapInReelSubStrategy>& type);
    Routine OnReelStart() override { co_await NextFrame(); }
    Routine OnReelStop() override { return SwapSymbolFromReelColumnLockOutcome(); }

private:
    Routine SwapSymbolFromReelColumnLockOutcome();
    Handle<Strategies::SwapSymbolStrategy> SwapSymbolStrategy;
};

} // namespace ZodaDerira2::Strategies
