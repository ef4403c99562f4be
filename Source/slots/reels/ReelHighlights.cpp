#include "slots/reels/ReelHighlights.h"

#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(SlotReelHighlightStrategy, ASlotReelHighlightStrategy, (), ())
QZ_STRATEGY(SlotReelTriggeredHighlightStrategy, SlotReelHighlightStrategy, (), ())
QZ_STRATEGY(LandingEffectStrategy, AReelLandingStrategy, (BundleName, EffectPathName, SoundEffect), ())

void SlotReelHighlightStrategy::HighlightReel(SlotReelStrategy& reel) {
    const bool isForAll = !SymbolNames.empty() && SymbolNames.front() == ASlotSymbolSubStrategy::AllSymbolsName;
    const auto isListed = [&](const SlotSymbolStrategy* symbol) {
        return isForAll || std::ranges::find(SymbolNames, symbol->CurrentSymbolName) != SymbolNames.end();
    };
    if (std::ranges::all_of(reel.VisibleSymbols(), isListed)) StartRoutine(ShowEffect(&reel));
}

void SlotReelTriggeredHighlightStrategy::HighlightReel(SlotReelStrategy& reel) {
    if (reel.ReelStopSoundTriggered) StartRoutine(ShowEffect(&reel));
}

void LandingEffectStrategy::OnLand(SlotReelStrategy& reel) {
    const auto symbols = reel.VisibleSymbols();
    const auto hasLanded = [&](const std::string& name) {
        return std::ranges::any_of(symbols, [&](const SlotSymbolStrategy* symbol) {
            return symbol->CurrentSymbolName.find(name) != std::string::npos;
        });
    };
    if (std::ranges::all_of(SymbolNames, hasLanded)) StartRoutine(ShowEffect(&reel));
}

Routine LandingEffectStrategy::ShowEffect(Handle<SlotReelStrategy> reel) {
    Ref<SceneObject> effect;
    co_await BuildSceneObject(Game(), BundleName, EffectPathName, effect, {.parent = &reel->Owner()});
    if (!effect) co_return;
    effect->SetWorldPosition(reel->CenterPosition);
    PlaySound(SoundEffect);
}

} // namespace ZodaDerira2::Strategies
