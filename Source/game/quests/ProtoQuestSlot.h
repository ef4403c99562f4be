#pragma once
// Where players find their quests: one slot for the daily ones, one for the weekly ones, and so on. Each has a list of
// quests, and extra rewards for completing a certain part of them.
//
//     "quest_slot": {"dailies": {"name": "^Today^", "description": "^New every day^", "category": "Daily",
//         "show": true, "quest_list": "quest_lists.daily", "number_quests_to_complete": 3,
//         "normal_progression_rewards": ["quests_progress_rewards.half_a_day"]}},
//     "quest_lists": {"daily": {"quest_table": {"roll_strategy": "Weighted", "num_rolls": 3, "unique": true,
//                                               "table_entries": [{"weight": 1, "proto": "quests_daub.easy"}, …]}},
//                     "weekly": ["quests_call_zidor.ten", "quests_play_slots.lucky"]},
//     "quests_progress_rewards": {"half_a_day": {"icon": "box", "percent_to_collect": 0.5, "rewards": {…}}}
//
// The player sees a quest on the page of the quest's own category ("Daily" by default), which therefore has to be the
// same as the slot's.
#include "content/compiler/ProtoTableRefEntry.h"
#include "game/loot/LootContexts.h"
#include "game/quests/ProtoQuest.h"

namespace Brackwen::Sim::Proto {

// A list of quests that players work on at the same time.
class ProtoQuestList final : public ProtoObject {
public:
    template<class T> using Table = Ref<ProtoRandomTable<MetaSimContext, ProtoTableRefEntry<T>>>;

    static void Describe(DescriptionOf<ProtoQuestList>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    void Validate(IValidationServices& services) override;

    // All quests that the list may offer.
    std::vector<ProtoRef<ProtoQuest>> Preview(const Ref<MetaSimContext>& context) const;

    std::optional<Array<ProtoRef<ProtoQuest>>> Quests;   // if set, the list has exactly these quests
    Table<ProtoQuest> QuestTable;                        // otherwise they are rolled from this table
    Table<ProtoZidorRoom> RoomsTable;                    // for quests with a variable room
    int32_t MaxSameRoomCount = -1;                       // how many quests may get the same room; unlimited below 1
    Ref<LootTable<Quests::QuestContext>> DefaultRewards; // for quests without rewards of their own
    Array<FixedPointNumber> SlotDifficulties;            // for the first quest, the second, …
    Ref<ProtoRequirement<ISimContext<MetaSimulation>>> Requirements; // for the player to start the list
};

class ProtoQuestProgressReward final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoQuestProgressReward>& type);
    void Validate(IValidationServices& services) override;

    Ref<LootTable<ILootTableContext>> Rewards;
    FixedPointNumber RequiredPercentToCollect = FixedPointNumber::One; // a part of the slot's goal, from 0 to 1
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
