#pragma once
// The reward bar of a live event. The player fills it with energy, and each full bar gives the next reward. The last
// one repeats forever.
//
//     "event_hud_data": {"party": {"infinite_bar": {"entries": [{"resource_cap": 20, "loot": {…}}]}}}
#include "game/loot/LootContexts.h"
#include "game/loot/ProtoLootTableEntry.h"

namespace Brackwen::Sim::Proto {

class ProtoBattlePassEntry final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<ProtoBattlePassEntry>& type);

    int32_t ResourceCap = 0; // energy that fills the bar
    Ref<LootTable<ILootTableContext>> Loot;
    float ReachMilestoneAnimTime = 0;
    Dictionary<std::string, std::string> ImageFields;
};

class ProtoBattlePass final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<ProtoBattlePass>& type);

    bool IsTypeMilestoneGraph = false; // how the client draws it
    float MovingAnimTimeBetweenMilestones = 0;
    std::vector<Ref<ProtoBattlePassEntry>> BattlePassEntries;
};

} // namespace Brackwen::Sim::Proto
