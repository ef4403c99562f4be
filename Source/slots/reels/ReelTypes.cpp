#include "slots/SlotTypes.h"
#include "slots/reels/ExpandingSymbolStrategy.h"
#include "slots/reels/IndependentReels.h"
#include "slots/reels/LandedSymbolStrategies.h"
#include "slots/reels/ReelHighlights.h"
#include "slots/reels/ReelOverlayAssets.h"
#include "slots/reels/ReelSetAnticipationStrategy.h"
#include "slots/reels/ReelSpinNudgeBounceStrategy.h"
#include "slots/reels/ReelSubStrategies.h"
#include "slots/reels/SymbolDepthStrategies.h"
#include "slots/reels/SymbolOrderStrategies.h"
#include "slots/reels/playfields/ExpandSymbolInReelStrategy.h"
#include "slots/reels/playfields/ReelsLockedAnimationStrategy.h"

namespace ZodaDerira2 {

using namespace Strategies;

void RegisterReelTypes() {
    Types::Register({
        &TypeOf<AdditionalReelSpinSubStrategiesStrategy>(),
        &TypeOf<AdjustSlotSymbolDepthStrategy>(),
        &TypeOf<AdjustSymbolOrderInLayerReelSubStrategy>(),
        &TypeOf<AdjustSymbolsOrderInLayerStrategy>(),
        &TypeOf<AnimateSymbolsInReelSubStrategy>(),
        &TypeOf<AudioOnModelTriggerReelSubStrategy>(),
        &TypeOf<ExpandingSymbolStrategy>(),
        &TypeOf<ExpandSymbolInReelAnimationSubStrategy>(),
        &TypeOf<ExpandSymbolInReelObjectToggleSubStrategy>(),
        &TypeOf<ExpandSymbolInReelStrategy>(),
        &TypeOf<ForceAdjustSlotSymbolDepthStrategy>(),
        &TypeOf<IndependentReelLockStrategy>(),
        &TypeOf<IndependentSlotReelStrategy>(),
        &TypeOf<LandingEffectStrategy>(),
        &TypeOf<MultiSlotsPaylineContainerUtilityStrategy>(),
        &TypeOf<MultiSlotsReelSetStrategy>(),
        &TypeOf<MultiSlotsReelSetUtilityStrategy>(),
        &TypeOf<OversizedSymbolStrategy>(),
        &TypeOf<ReelColumnLockAnimationCondition>(),
        &TypeOf<ReelColumnLockSpinSubStrategy>(),
        &TypeOf<ReelOverlayAssetAnimationSubStrategy>(),
        &TypeOf<ReelOverlayAssetToggleSubStrategy>(),
        &TypeOf<ReelOverlayStrategy>(),
        &TypeOf<ReelOverlaySymbolSwapSubStrategy>(),
        &TypeOf<ReelSetAnticipationStrategy>(),
        &TypeOf<ReelSetStrategy>(),
        &TypeOf<ReelsLockedAnimationStrategy>(),
        &TypeOf<ReelSpinConfiguration>(),
        &TypeOf<ReelSpinNudgeBounceStrategy>(),
        &TypeOf<ReelSpinStrategy>(),
        &TypeOf<ReelStopStrategy>(),
        &TypeOf<SlotReelHighlightStrategy>(),
        &TypeOf<SlotReelStrategy>(),
        &TypeOf<SlotReelTriggeredHighlightStrategy>(),
        &TypeOf<SymbolAtPositionsConditionStrategy>(),
        &TypeOf<SymbolLandingValidConditionStrategy>(),
        &TypeOf<SymbolMultiplierReelSubStrategy>(),
        &TypeOf<TallSymbolReorderStrategy>(),
        &TypeOf<ValidateReelLockStrategy>(),
        &TypeOf<ZanbaraAdjustSlotSymbolDepthStrategy>(),
    });
}

} // namespace ZodaDerira2
