#include "slots/reels/playfields/MultiSlotsPaylineContainerUtilityStrategy.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(MultiSlotsPaylineContainerUtilityStrategy, AViewStrategy,
            (Paylines, PaylineList, SymbolRows, PaylineLayoutColumnsPerPage, PaylineLayoutRowsPerPage,
             PaylineLayoutXOffset, PaylineLayoutYOffset, CardStartIndex, CardEndIndex),
            ())

} // namespace ZodaDerira2::Strategies
