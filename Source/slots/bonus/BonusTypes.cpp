#include "slots/SlotTypes.h"
#include "slots/bonus/OverlayControllerStrategy.h"
#include "slots/bonus/boost/BetTierHelpers.h"

namespace ZodaDerira2 {

using namespace Strategies;

void RegisterBonusTypes() {
    Types::Register({
        &TypeOf<BetTierWritableModelHelper>(),
        &TypeOf<BoostedFreeSpinsWritableModelHelper>(),
        &TypeOf<FreeSpinsBetTierWritableModelHelper>(),
        &TypeOf<BetTierExtractor>(),
        &TypeOf<OverlayControllerStrategy>(),
    });
}

} // namespace ZodaDerira2
