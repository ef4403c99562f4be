#pragma once
// The reward bar of a live event. Players fill the bar with energy, and receive the next reward each time it is full.
// The last reward repeats indefinitely.
//
//     "event_hud_data": {"party": {"infinite_bar": {"entries": [{"resource_cap": 20, "loot": {…}}]}}}
#include "game/loot/LootContexts.h"
#include "game/loot/ProtoLootTableEntry.h"

namespace Brackwen::Sim::Proto {

class ProtoBattlePassEntry final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<ProtoBattlePassEntry>& type);

    int32_t ResourceCap = 0; // energy needed to fill the bar
    Ref<LootTable<ILootTableContext>> Loot;
    float ReachMilestoneAnimTime = 0;
    Dictionary<std::string, std::string> ImageFields;
};

class ProtoBattlePass final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<ProtoBattlePass>& type);

    bool IsTypeMilestoneGraph = false; // selects how the client draws the bar
    float MovingAnimTimeBetweenMilestones = 0;
    std::vector<Ref<ProtoBattlePassEntry>> BattlePassEntries;
};

} // namespace Brackwen::Sim::Proto
