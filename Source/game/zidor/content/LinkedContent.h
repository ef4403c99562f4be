#pragma once
// Content of other features that rooms refer to, as far as rounds need it.
#include "game/loot/LootContexts.h"
#include "game/loot/ProtoLootTableEntry.h"

namespace Brackwen::Sim::Proto {

// While a player works on an event's collection, a share of each bet is saved for them.
class ProtoBonusRound final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoBonusRound>& type);

    FixedPointNumber AddPercentBetChip; // the share, as a factor: 0.05
    Ref<LootTable<ILootTableContext>> Loot;
};

} // namespace Brackwen::Sim::Proto
