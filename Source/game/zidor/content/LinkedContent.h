#pragma once
// The content of bonus rounds (game/liveevents/BonusRounds.h).
#include "game/loot/LootContexts.h"
#include "game/loot/ProtoLootTableEntry.h"

namespace Brackwen::Sim::Proto {

// A live event's bonus round. Players who complete a sticker collection get back a share of the bets that they placed
// while collecting.
class ProtoBonusRound final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoBonusRound>& type);

    FixedPointNumber AddPercentBetChip; // the share as a factor: 0.05 for 5%
    Ref<LootTable<ILootTableContext>> Loot;
};

} // namespace Brackwen::Sim::Proto
