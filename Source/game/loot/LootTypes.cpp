#include "game/loot/LootTypes.h"

#include "game/loot/ProtoLoadingTips.h"
#include "game/loot/ProtoPreviewProxy.h"
#include "game/loot/RollStrategy.h"
#include "runtime/types/Types.h"

namespace Brackwen::Sim {

void RegisterLootTypes() {
    Types::Register("BrackwenSim", {&TypeOf<RandomTables::DefaultRollStrategyFactory>(),
                                    &TypeOf<Proto::ProtoLoadingTips>(), &TypeOf<Proto::ProtoPreviewProxy>()});
}

} // namespace Brackwen::Sim
