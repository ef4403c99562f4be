#pragma once
// Content of other features that rooms name. Rounds need no more of it than this.
#include "game/loot/LootContexts.h"
#include "game/loot/ProtoLootTableEntry.h"

namespace Brackwen::Sim::Proto {

// While a player works on a collection of an event, a share of what he bets is saved for him.
class ProtoBonusRound final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoBonusRound>& type);

    FixedPointNumber AddPercentBetChip; // that share, as a factor: 0.05
    Ref<LootTable<ILootTableContext>> Loot;
};

} // namespace Brackwen::Sim::Proto
