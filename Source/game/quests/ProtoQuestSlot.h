#pragma once
// Where players find their quests: a slot for the day's, one for the week's, and so on. Each has a list of quests, and
// pays an extra reward for every few that the player has done.
//
//     "quest_slot": {"dailies": {"name": "^Today^", "description": "^New every day^", "category": "Daily",
//         "show": true, "quest_list": "quest_lists.daily", "number_quests_to_complete": 3,
//         "normal_progression_rewards": ["quests_progress_rewards.half_a_day"]}},
//     "quest_lists": {"daily": {"quest_table": {"roll_strategy": "Weighted", "num_rolls": 3, "unique": true,
//                                               "table_entries": [{"weight": 1, "proto": "quests_daub.easy"}, …]}},
//                     "weekly": ["quests_call_zidor.ten", "quests_play_slots.lucky"]},
//     "quests_progress_rewards": {"half_a_day": {"icon": "box", "percent_to_collect": 0.5, "rewards": {…}}}
//
// The player sees a quest on the page of its own category, "Daily" without one, so that has to be the slot's.
#include "content/compiler/ProtoTableRefEntry.h"
#include "game/loot/LootContexts.h"
#include "game/quests/ProtoQuest.h"

namespace Brackwen::Sim::Proto {

// The quests that are done together.
class ProtoQuestList final : public ProtoObject {
public:
    template<class T> using Table = Ref<ProtoRandomTable<MetaSimContext, ProtoTableRefEntry<T>>>;

    static void Describe(DescriptionOf<ProtoQuestList>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    void Validate(IValidationServices& services) override;

    // All that it may offer.
    std::vector<ProtoRef<ProtoQuest>> Preview(const Ref<MetaSimContext>& context) const;

    std::optional<Array<ProtoRef<ProtoQuest>>> Quests;   // these, or
    Table<ProtoQuest> QuestTable;                        // what is rolled
    Table<ProtoZidorRoom> RoomsTable;                    // for quests with a variable room
    int32_t MaxSameRoomCount = -1;                       // so many of them may get the same one; below 1, all
    Ref<LootTable<Quests::QuestContext>> DefaultRewards; // of quests without their own
    Array<FixedPointNumber> SlotDifficulties;            // of the first quest, the second, …
    Ref<ProtoRequirement<ISimContext<MetaSimulation>>> Requirements; // to begin with it
};

class ProtoQuestProgressReward final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoQuestProgressReward>& type);
    void Validate(IValidationServices& services) override;

    Ref<LootTable<ILootTableContext>> Rewards;
    FixedPointNumber RequiredPercentToCollect = FixedPointNumber::One; // of the slot's goal: from 0 to 1
    std::string Icon, ClaimedIcon;
};

class ProtoQuestSlot final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoQuestSlot>& type);
    void Validate(IValidationServices& services) override;

    Ref<LocalizedString> Name, Description;
    ProtoRef<ProtoQuestList> QuestList;
    Ref<ProtoRequirement<MetaSimContext>> Requirements; // for the player to have the slot
    bool Sequential = false;
    TimeSpan RechargeTime; // as the client shows it
    Array<ProtoRef<ProtoQuestProgressReward>> NormalRewards, EpicRewards;
    int32_t NumRequiredToComplete = 1; // quests
    eQuestCategory Category = eQuestCategory::Daily;
    bool Show = false;
};

class ProtoQuestConfig final : public ProtoObject { // has no settings yet
public:
    static void Describe(DescriptionOf<ProtoQuestConfig>& type);
};

// Quests that lists have in common.
class ProtoQuestHelperTable final : public ProtoRandomTable<IRandomContext, ProtoTableRefEntry<ProtoQuest>> {
public:
    static void Describe(DescriptionOf<ProtoQuestHelperTable>& type);
};

} // namespace Brackwen::Sim::Proto
