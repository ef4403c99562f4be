#include "slots/reels/ReelSetAddOns.h"

#include "slots/reels/SlotReelStrategy.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(AValidateReelAnticipationStrategy, AViewStrategy, (), ())
QZ_STRATEGY(AReelSetAnticipationStrategy, AViewStrategy,
            (SymbolName, CombinedSymbolsList, MinimumAnticipationSymbolCount, MinimumTriggeringSymbolCount,
             ValidIndices, AnticipationDelay, AnticipationDestroyDelay, OffSet, AnticipationBundleName,
             AnticipationWinPathNames, AnticipationLosePathNames, AnticipationSoundName, AnticipationEffectY,
             AnticipationEffectZ, AnticipationThreshold, ValidateAnticipationStrategy),
            (SetValidIndices, SetMinimumAnticipationSymbolCount, StopAnticipationEffect))
QZ_STRATEGY(AReelStopSoundStrategy, AViewStrategy, (), (Reset))
QZ_STRATEGY(ASlotReelHighlightStrategy, AViewStrategy,
            (SymbolNames, HighlightBundleName, HighlightPathName, HighlightSoundName, HighlightDisplayDelay), ())
QZ_STRATEGY(AReelLandingStrategy, AViewStrategy, (SymbolNames), (Reset))
QZ_STRATEGY(AReelStopStrategy, AViewStrategy, (), ())
QZ_STRATEGY(ReelStopStrategy, AReelStopStrategy, (), ())

Routine ASlotReelHighlightStrategy::ShowEffect(Handle<SlotReelStrategy> reel) {
    PlaySound(HighlightSoundName);
    Ref<SceneObject> effect;
    co_await BuildSceneObject(*this, HighlightBundleName, HighlightPathName, effect);
    if (effect) effect->SetWorldPosition(reel->CenterPosition);
    co_await TimeSpan::FromSeconds(HighlightDisplayDelay);
    if (effect) GetWorld().Destroy(*effect);
}

void ReelStopStrategy::Handle_REEL_STOPPED(const Value& data) {
    if (!data.Is<SlotReelStrategy>()) return;
    const auto reel = data.As<Ref<SlotReelStrategy>>();
    for (const auto& symbol : std::vector(reel->SlotSymbolStrategies)) // a copy, because scripts may change the list
        if (symbol && symbol->RowIndex >= 0)
            DispatchEvent(ArtEvent::SYMBOL_LANDED_TRIGGERED, std::vector<int32_t>{reel->ReelIndex, symbol->RowIndex});
}

} // namespace ZodaDerira2::Strategies
