#include "game/MetaTypes.h"

#include "game/commands/SimCommandHandlers.h"
#include "game/loot/EventLootTables.h"
#include "game/loot/ExcessLoot.h"
#include "game/loot/Gacha.h"
#include "game/loot/LootCommands.h"
#include "game/loot/LootContainerManager.h"
#include "game/loot/PrizeBoxes.h"
#include "game/loot/ProtoLoadingTips.h"
#include "game/loot/ProtoPreviewProxy.h"
#include "game/loot/RollStrategy.h"
#include "runtime/types/Types.h"

namespace Brackwen::Sim {

void RegisterLootTypes() {
    Types::Register("BrackwenSim",
                    {&TypeOf<RandomTables::DefaultRollStrategyFactory>(), &TypeOf<ProtoEventLootTable>(),
                     &TypeOf<ProtoExcessLootTable>(), &TypeOf<Proto::ProtoGacha>(), &TypeOf<ProtoGachaTable>(),
                     &TypeOf<ProtoLoadingTips>(), &TypeOf<ProtoLootContainer>(), &TypeOf<ProtoLootContainerManager>(),
                     &TypeOf<ProtoPreviewProxy>(), &TypeOf<ProtoPrizeBox>()});
    SimCommandHandlers::Register({&TypeOf<AwardPrizeBoxCmd>(), &TypeOf<ClearPendingLootContainersCmd>(),
                                  &TypeOf<DEBUG_GenerateLootCmd>(), &TypeOf<IncreaseChipsCmd>(),
                                  &TypeOf<IncreaseSweepstakeEntryCmd>()});
}

} // namespace Brackwen::Sim
