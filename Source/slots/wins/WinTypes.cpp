#include "slots/SlotTypes.h"
#include "slots/wins/BrisvaneDiamonds.h"
#include "slots/wins/WinCelebrationStrategies.h"

namespace ZodaDerira2 {

using namespace Strategies;

void RegisterWinTypes() {
    Types::Register({
        &TypeOf<BrisvaneDiamondsReelSetAnticipationStrategy>(),
        &TypeOf<BrisvaneDiamondsReelSubStrategy>(),
        &TypeOf<WinCelebrationPossibleWinLevelStrategy>(),
        &TypeOf<WinCelebrationStrategy>(),
        &TypeOf<ZidorWinCelebrationStrategy>(),
    });
}

} // namespace ZodaDerira2
