#include "slots/SlotTypes.h"
#include "slots/bonus/OverlayControllerStrategy.h"
#include "slots/bonus/boost/BetTierHelpers.h"
#include "slots/bonus/jackpots/ProgressiveAdapterStrategy.h"
#include "slots/bonus/jackpots/ProgressivePoolCounterView.h"
#include "slots/bonus/jackpots/ProgressiveTicker.h"
#include "slots/bonus/jackpots/ProgressiveWinCelebrationContainer.h"

namespace ZodaDerira2 {

using namespace Strategies;

void RegisterBonusTypes() {
    Types::Register({
        &TypeOf<BetTierWritableModelHelper>(),
        &TypeOf<BoostedFreeSpinsWritableModelHelper>(),
        &TypeOf<FreeSpinsBetTierWritableModelHelper>(),
        &TypeOf<BetTierExtractor>(),
        &TypeOf<OverlayControllerStrategy>(),
        &TypeOf<ProgressivePoolCounterView>(),
        &TypeOf<PrefabProgressiveDisplay>(),
        &TypeOf<ProgressiveTicker>(),
        &TypeOf<ProgressiveContainerControllerMulti>(),
        &TypeOf<ProgressiveWinCelebrationContainer>(),
        &TypeOf<ProgressiveAdapterStrategy>(),
    });
}

} // namespace ZodaDerira2
