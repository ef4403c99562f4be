#pragma once
// Replaces symbols that have landed, with effects before and after. The effects are children of the new symbol's look.
//
//     "Wilds": {"Type": "SwapSymbolStrategy", "Strategies": {"ReelSet": "Reels"}, "MetaData": {"SwapSymbolName": "WILD"}}
//     "wait Wilds SwapAllSymbolAssetsFromRevealOutcomeResult"             // where the reply's PossibleWildFeature says
//     "wait Wilds SwapSymbolAssetOnReelFromRevealOutcomeResult Reel3"     // only on that reel
//     Wilds:SwapSymbolAtLocation(3, 0)                                    -- a script names the place itself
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
    Routine SwapSymbolAssetOnReelFromRevealOutcomeResult(Words words); // "Reel3 false": all at the same time
    Routine SwapAllSymbolAssetsFromRevealOutcomeResult();
    Routine ResetEffectsFromRevealOutcomeResult(); // the symbols stay swapped

    Handle<ReelSetStrategy> ReelSet;
    std::string SwapSymbolName = "Wild";
    Words PreEffectsParentName, PostEffectsParentName; // paths below the look
    bool DoRandomPostEffect = false;                   // a random effect of each list, not the first
    bool UseRevealOutcomeSwapSymbolName = false;       // the reply says which symbol it is

private:
    std::vector<Handle<SlotSymbolStrategy>> ReelSetSymbolsToReveal() const;
    SceneObject* TakeEffectsFrom(const SlotSymbolStrategy& symbol);
    void ShowEffect(const SlotSymbolStrategy& symbol, const Words& paths);
    void HideEffects(const SlotSymbolStrategy& symbol, const Words& paths);

    std::vector<Handle<SceneObject>> _effects; // those that it has shown
    std::vector<Handle<Animator>> _animators;  // those that it has disabled
};

// When a reel stops that the reply has locked, swaps all of its symbols.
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
