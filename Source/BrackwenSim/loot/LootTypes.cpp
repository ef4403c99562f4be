/*
 * Makes the default roll strategy factory and the loading tips known to the type registry, under
 * the name BrackwenSim.
 */
#include "BrackwenSim/loot/LootTypes.h"

#include "BrackwenSim/loot/ProtoLoadingTips.h"
#include "BrackwenSim/loot/RollStrategy.h"
#include "runtime/types/Types.h"

namespace Brackwen::Sim {

void RegisterLootTypes() {
    Types::Register("BrackwenSim",
                    {&TypeOf<RandomTables::DefaultRollStrategyFactory>(), &TypeOf<Proto::ProtoLoadingTips>()});
}

} // namespace Brackwen::Sim
