#include "game/MetaTypes.h"

#include "game/MetaSimulation.h"
#include "game/commands/SimCommandHandlers.h"
#include "game/quests/AdventureQuest.h"
#include "game/quests/QuestCommands.h"
#include "game/quests/QuestEventBased.h"
#include "game/quests/QuestFulfillment.h"
#include "game/quests/QuestKinds.h"
#include "game/quests/StickerCommands.h"
#include "game/quests/Stickers.h"
#include "runtime/types/Types.h"

namespace Brackwen::Sim {

void RegisterQuestTypes() {
    using namespace Proto;
    Types::Register("BrackwenSim",
                    {&TypeOf<ProtoAdventureQuest>(), &TypeOf<ProtoQuestConfig>(), &TypeOf<ProtoQuestEventBased>(),
                     &TypeOf<ProtoQuestFulfillment>(), &TypeOf<ProtoQuestHelperTable>(), &TypeOf<ProtoQuestList>(),
                     &TypeOf<ProtoQuestProgressReward>(), &TypeOf<ProtoQuestSlot>(), &TypeOf<ProtoQuality>(),
                     &TypeOf<ProtoSticker>()});
    for (const QuestKind& kind : QuestKind::All()) Types::Register("BrackwenSim", {kind.Event.Context});
    // Types that are serialized through references to their base class.
    Types::Register("BrackwenSim",
                    {&TypeOf<AdventureQuest>(), &TypeOf<QuestEventBased>(), &TypeOf<QuestFulfillment>()});
    SimCommandHandlers::Register({&TypeOf<ClaimFulfillmentQuestCmd>(), &TypeOf<ClaimQuestProgressAwardCmd>(),
                                  &TypeOf<ClaimQuestRewardsCmd>(), &TypeOf<ClaimStickerCollectionCmd>(),
                                  &TypeOf<DEBUG_IncrementEventQuestsCmd>(), &TypeOf<DEBUG_IncrementQuestProgressCmd>(),
                                  &TypeOf<DEBUG_ResetQuestSlotCmd>(), &TypeOf<ProgressQuestCmd>(),
                                  &TypeOf<SeenCollectionReadyToClaimCommand>(), &TypeOf<SyncQuestAvailabilityCmd>()});
}

} // namespace Brackwen::Sim
