#pragma once
// Loot tables that live events add to rounds of bingo. When a round starts, it stores the tables that apply to its room
// and bet. The tables are rolled when the player receives the round's awards.
//
//     "event_loot_tables": {"double_xp": {"name": "Double XP", "ux_xp_multiplier": 2, "priority_order": 5,
//                                         "requirements": {"exp": "BetLevel.BetTier > 1"}, "loot": {…}}}
//
//     const auto context = New<EventLootTableRequirementContext>(sim, room, betLevel);
//     const std::vector<ProtoRef<ProtoEventLootTable>> tables = sim->EventLootTables.For(context);
#include "game/MetaSimContext.h"
#include "game/ProtoRequirement.h"
#include "game/loot/BonusLootTableContext.h"
#include "game/loot/ProtoLootTableEntry.h"
#include "game/zidor/content/ProtoZidorBetLevel.h"
#include "game/zidor/content/ProtoZidorRoom.h"

namespace Brackwen::Sim::Proto {

class EventLootTableRequirementContext final : public MetaSimContext {
public:
    explicit EventLootTableRequirementContext(Ref<MetaSimulation> sim = {}, Ref<ProtoZidorRoom> room = {},
                                              Ref<ProtoZidorBetLevel> betLevel = {})
        : MetaSimContext(std::move(sim)), ZidorRoom(std::move(room)), BetLevel(std::move(betLevel)) {}
    static void Describe(DescriptionOf<EventLootTableRequirementContext>& type);

    Ref<ProtoZidorRoom> ZidorRoom;
    Ref<ProtoZidorBetLevel> BetLevel;
};

class ProtoEventLootTable final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoEventLootTable>& type);

    Ref<LocalizedString> Name, Description;
    int32_t PriorityOrder = INT32_MAX; // tables with lower values come first
    // The multipliers that are shown to players. The actual loot comes from LootTable.
    FixedPointNumber UxXpMultiplier = FixedPointNumber::One, UxChipMultiplier = FixedPointNumber::One;
    std::string IconTemplate, AwardIconTemplate;
    Ref<ProtoRequirement<EventLootTableRequirementContext>> Requirements; // the rooms and bets that it applies to
    Ref<Proto::LootTable<BonusLootTableContext>> LootTable;
};

} // namespace Brackwen::Sim::Proto
