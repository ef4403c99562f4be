#include "slots/SlotTypes.h"
#include "slots/bonus/boost/BetTierHelpers.h"

namespace ZodaDerira2 {

using namespace Strategies;

void RegisterBonusTypes() {
    Types::Register({
        &TypeOf<BetTierWritableModelHelper>(),
        &TypeOf<BoostedFreeSpinsWritableModelHelper>(),
        &TypeOf<FreeSpinsBetTierWritableModelHelper>(),
        &TypeOf<BetTierExtractor>(),
    });
}

} // namespace ZodaDerira2
