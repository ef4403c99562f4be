#include "slots/SlotTypes.h"
#include "slots/reels/ExpandingSymbolStrategy.h"
#include "slots/reels/ReelOverlayStrategy.h"
#include "slots/reels/ReelSetAnticipationStrategy.h"
#include "slots/reels/ReelSpinNudgeBounceStrategy.h"
#include "slots/reels/ReelSubStrategies.h"

namespace ZodaDerira2 {

using namespace Strategies;

void RegisterReelTypes() {
    Types::Register({
        &TypeOf<AdditionalReelSpinSubStrategiesStrategy>(),
        &TypeOf<AnimateSymbolsInReelSubStrategy>(),
        &TypeOf<AudioOnModelTriggerReelSubStrategy>(),
        &TypeOf<ExpandingSymbolStrategy>(),
        &TypeOf<ReelColumnLockSpinSubStrategy>(),
        &TypeOf<ReelOverlayStrategy>(),
        &TypeOf<ReelOverlaySymbolSwapSubStrategy>(),
        &TypeOf<ReelSetAnticipationStrategy>(),
        &TypeOf<ReelSetStrategy>(),
        &TypeOf<ReelSpinConfiguration>(),
        &TypeOf<ReelSpinNudgeBounceStrategy>(),
        &TypeOf<ReelSpinStrategy>(),
        &TypeOf<ReelStopStrategy>(),
        &TypeOf<SlotReelStrategy>(),
        &TypeOf<SymbolAtPositionsConditionStrategy>(),
        &TypeOf<SymbolLandingValidConditionStrategy>(),
        &TypeOf<SymbolMultiplierReelSubStrategy>(),
        &TypeOf<ValidateReelLockStrategy>(),
    });
}

} // namespace ZodaDerira2
