#pragma once
// Quest slots group the player's quests: there is one slot for daily quests, one for weekly quests, and so on. Each
// slot has a list of quests, and extra rewards for completing a certain share of them.
//
//     "quest_slot": {"dailies": {"name": "^Today^", "description": "^New every day^", "category": "Daily",
//         "show": true, "quest_list": "quest_lists.daily", "number_quests_to_complete": 3,
//         "normal_progression_rewards": ["quests_progress_rewards.half_a_day"]}},
//     "quest_lists": {"daily": {"quest_table": {"roll_strategy": "Weighted", "num_rolls": 3, "unique": true,
//                                               "table_entries": [{"weight": 1, "proto": "quests_daub.easy"}, …]}},
//                     "weekly": ["quests_call_zidor.ten", "quests_play_slots.lucky"]},
//     "quests_progress_rewards": {"half_a_day": {"icon": "box", "percent_to_collect": 0.5, "rewards": {…}}}
//
// A quest is shown on the page of its own category ("Daily" by default). The category must match the slot's.
#include "content/compiler/ProtoTableRefEntry.h"
#include "game/loot/LootContexts.h"
#include "game/quests/ProtoQuest.h"

namespace Brackwen::Sim::Proto {

// A list of quests that are active at the same time.
class ProtoQuestList final : public ProtoObject {
public:
    template<class T> using Table = Ref<ProtoRandomTable<MetaSimContext, ProtoTableRefEntry<T>>>;

    static void Describe(DescriptionOf<ProtoQuestList>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    void Validate(IValidationServices& services) override;

    // Returns all quests that the list can offer.
    std::vector<ProtoRef<ProtoQuest>> Preview(const Ref<MetaSimContext>& context) const;

    std::optional<Array<ProtoRef<ProtoQuest>>> Quests;   // a fixed set of quests
    Table<ProtoQuest> QuestTable;                        // rolls the quests if `Quests` isn't set
    Table<ProtoZidorRoom> RoomsTable;                    // rolls the rooms of quests with VariableRoom
    int32_t MaxSameRoomCount = -1;                       // quests per room that can start together; unlimited below 1
    Ref<LootTable<Quests::QuestContext>> DefaultRewards; // for quests without rewards of their own
    Array<FixedPointNumber> SlotDifficulties;            // the difficulty of the first quest, the second, …
    Ref<ProtoRequirement<ISimContext<MetaSimulation>>> Requirements; // must be met for the list to start
};

class ProtoQuestProgressReward final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoQuestProgressReward>& type);
    void Validate(IValidationServices& services) override;

    Ref<LootTable<ILootTableContext>> Rewards;
    FixedPointNumber RequiredPercentToCollect = FixedPointNumber::One; // fraction of NumRequiredToComplete, from 0 to 1
    std::string Icon, ClaimedIcon;
};

class ProtoQuestSlot final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoQuestSlot>& type);
    void Validate(IValidationServices& services) override;

    Ref<LocalizedString> Name, Description;
    ProtoRef<ProtoQuestList> QuestList;
    Ref<ProtoRequirement<MetaSimContext>> Requirements; // must be met for the player to get the slot
    bool Sequential = false;
    TimeSpan RechargeTime; // not used yet
    Array<ProtoRef<ProtoQuestProgressReward>> NormalRewards, EpicRewards;
    int32_t NumRequiredToComplete = 1; // the number of quests that complete the slot
    eQuestCategory Category = eQuestCategory::Daily;
    bool Show = false;
};

class ProtoQuestConfig final : public ProtoObject { // has no settings yet
public:
    static void Describe(DescriptionOf<ProtoQuestConfig>& type);
};

// A table of quests that can be shared by several quest lists.
class ProtoQuestHelperTable final : public ProtoRandomTable<IRandomContext, ProtoTableRefEntry<ProtoQuest>> {
public:
    static void Describe(DescriptionOf<ProtoQuestHelperTable>& type);
};

} // namespace Brackwen::Sim::Proto
