#include "slots/SlotTypes.h"
#include "slots/wins/WinCelebrationStrategies.h"

namespace ZodaDerira2 {

using namespace Strategies;

void RegisterWinTypes() {
    Types::Register({
        &TypeOf<WinCelebrationPossibleWinLevelStrategy>(),
        &TypeOf<WinCelebrationStrategy>(),
        &TypeOf<ZidorWinCelebrationStrategy>(),
    });
}

} // namespace ZodaDerira2
