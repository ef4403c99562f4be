#include "slots/SlotTypes.h"
#include "slots/bonus/OverlayControllerStrategy.h"
#include "slots/bonus/boost/BetBoosterAdapterStrategy.h"
#include "slots/bonus/boost/BetTierHelpers.h"
#include "slots/bonus/boost/BetTierSlider.h"
#include "slots/bonus/boost/BoostTierLooks.h"
#include "slots/bonus/boost/BoostedPaylinesWinCelebrationStrategy.h"
#include "slots/bonus/boost/BoostedReelStripManager.h"
#include "slots/bonus/boost/BoostedSymbolTierFX.h"
#include "slots/bonus/jackpots/NTierProgressiveContainer.h"
#include "slots/bonus/jackpots/ProgressiveAdapterStrategy.h"
#include "slots/bonus/jackpots/ProgressiveOverlay.h"
#include "slots/bonus/jackpots/ProgressivePoolCounterView.h"
#include "slots/bonus/jackpots/ProgressiveReelEffectStrategy.h"
#include "slots/bonus/jackpots/ProgressiveSymbolFrame.h"
#include "slots/bonus/jackpots/ProgressiveTicker.h"
#include "slots/bonus/jackpots/ProgressiveWinCelebrationContainer.h"
#include "slots/bonus/picks/BonusAccumulatorStrategy.h"
#include "slots/bonus/picks/BonusStateMessageStrategy.h"
#include "slots/bonus/picks/FreeSpinMessages.h"
#include "slots/bonus/picks/FreeSpinRollUpStrategy.h"
#include "slots/bonus/picks/PickerStrategy.h"
#include "slots/bonus/picks/SymbolOrFreeSpinPickerSubStrategy.h"
#include "slots/bonus/picks/WheelStripStrategy.h"
#include "slots/bonus/symbols/ExpandingSymbolBonusStrategy.h"
#include "slots/bonus/symbols/QuorrixBalls.h"
#include "slots/bonus/symbols/QuorrixEnding.h"
#include "slots/bonus/symbols/RevealRemappedSymbolsStrategy.h"
#include "slots/bonus/symbols/TansoliChoreographyEventStrategy.h"

namespace ZodaDerira2 {

using namespace Strategies;

void RegisterBonusTypes() {
    Types::Register({
        &TypeOf<BetTierWritableModelHelper>(),
        &TypeOf<BoostedFreeSpinsWritableModelHelper>(),
        &TypeOf<FreeSpinsBetTierWritableModelHelper>(),
        &TypeOf<BetTierExtractor>(),
        &TypeOf<BetTierSlider>(),
        &TypeOf<BetSelectionThemeConfig>(),
        &TypeOf<BetBoosterAdapterStrategy>(),
        &TypeOf<BetBoosterOverlaySubStrategy>(),
        &TypeOf<BoostedReelStripManager>(),
        &TypeOf<BoostedSymbolTierFX>(),
        &TypeOf<BoostedPaylinesWinCelebrationStrategy>(),
        &TypeOf<BoostedFreeSpinsBetTierMessage>(),
        &TypeOf<BoostTierToObjectToggleStrategy>(),
        &TypeOf<BoostTierToTriggerAnimStrategy>(),
        &TypeOf<BetTierAnimationStrategy>(),
        &TypeOf<PickButtonStrategy>(),
        &TypeOf<PickerStrategy>(),
        &TypeOf<SymbolOrFreeSpinPickerSubStrategy>(),
        &TypeOf<FreeSpinBannerMessageStrategy>(),
        &TypeOf<RetriggerMessageStrategy>(),
        &TypeOf<BoostedRetriggerMessageStrategy>(),
        &TypeOf<RespinTotalMessageStrategy>(),
        &TypeOf<FreeSpinTotalWinMessageStrategy>(),
        &TypeOf<FreeSpinCounterStrategy>(),
        &TypeOf<FreeSpinRollUpStrategy>(),
        &TypeOf<BonusAccumulatorStrategy>(),
        &TypeOf<BonusStateMessageStrategy>(),
        &TypeOf<WheelStripStrategy>(),
        &TypeOf<OverlayControllerStrategy>(),
        &TypeOf<ProgressivePoolCounterView>(),
        &TypeOf<PrefabProgressiveDisplay>(),
        &TypeOf<ProgressiveTicker>(),
        &TypeOf<ProgressiveContainerControllerMulti>(),
        &TypeOf<ProgressiveContainerController>(),
        &TypeOf<ProgressiveWinner>(),
        &TypeOf<ProgressiveWinCelebrationContainer>(),
        &TypeOf<ProgressiveAdapterStrategy>(),
        &TypeOf<NTierProgressiveAdapterStrategy>(),
        &TypeOf<NTierProgressiveContainer>(),
        &TypeOf<ProgressiveTierEffectsContainer>(),
        &TypeOf<ProgressiveSymbolFrame>(),
        &TypeOf<ProgressiveOverlay>(),
        &TypeOf<MultiSlotsProgressiveOverlay>(),
        &TypeOf<ProgressiveReelEffectStrategy>(),
        &TypeOf<StickySymbolBonusStrategy>(),
        &TypeOf<StickySymbolStrategy>(),
        &TypeOf<ExpandingSymbolBonusStrategy>(),
        &TypeOf<RevealRemappedSymbolsStrategy>(),
        &TypeOf<QuorrixStickySymbolStrategy>(),
        &TypeOf<QuorrixSlotSymbolValueStrategy>(),
        &TypeOf<EvaluateQuorrixEndStrategy>(),
        &TypeOf<TansoliEvaluateQuorrixEndStrategy>(),
        &TypeOf<QuorrixRespinMessageStrategy>(),
        &TypeOf<QuorrixAnimateEndingChoreographyStrategy>(),
        &TypeOf<TansoliChoreographyEventStrategy>(),
    });
}

} // namespace ZodaDerira2
