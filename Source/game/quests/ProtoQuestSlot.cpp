#include "game/quests/ProtoQuestSlot.h"

#include "game/MetaSimulation.h"
#include "game/quests/AdventureQuest.h"
#include "game/zidor/content/ProtoZidorRoom.h"

namespace Brackwen::Sim::Proto {

void ProtoQuestList::Describe(DescriptionOf<ProtoQuestList>& type) {
    ProtoDescription b(type);
    b.Category("quest_lists");
    QZ_KEY(Quests, "quests");
    QZ_KEY(QuestTable, "quest_table").Validated();
    QZ_KEY(RoomsTable, "rooms_table").Validated();
    QZ_KEY(MaxSameRoomCount, "max_same_room_count");
    QZ_KEY(DefaultRewards, "default_rewards").Validated();
    QZ_KEY(SlotDifficulties, "slot_difficulties");
    QZ_KEY(Requirements, "requirements");
}

void ProtoQuestList::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    if (json.IsArray())
        json.GetValue(Quests);
    else
        ProtoObject::InitFromJsonNode(services, json);
}

static void AddQuestsIn(const AnyProtoRandomTable& table, std::vector<ProtoRef<ProtoQuest>>& quests) {
    for (const AnyProtoRandomTable::Entry& entry : table.Entries) {
        if (entry.SubTable) AddQuestsIn(*entry.SubTable, quests);
        if (const auto row = entry.ResultYield.As<ProtoTableRefEntry<ProtoQuest>>()) quests.push_back(row->Proto);
    }
}

void ProtoQuestList::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    if (Quests.has_value() == static_cast<bool>(QuestTable))
        services.RecordError("ProtoQuestList must have EITHER quest_table OR quests");
    if (Quests && Quests->empty())
        services.RecordError("A ProtoCouncilQuestList must have a quest in its quests array");
    if (Quests) services.RequireReferences(*Quests);
    if (QuestTable && QuestTable->Entries.empty() && !QuestTable->RefTableExp)
        services.RecordError("A ProtoQuestList must have a quest in its quest_table");

    std::vector<ProtoRef<ProtoQuest>> quests;
    if (Quests) quests.assign(Quests->begin(), Quests->end());
    if (QuestTable) AddQuestsIn(*QuestTable, quests);
    for (const ProtoRef<ProtoQuest>& quest : quests) {
        if (quest.Proto().As<ProtoAdventureQuest>())
            services.RecordError(
                Format("{0} begins with its adventure, so it can't be in a list.", quest->ProtoPath()));
        if (quest && !quest->Rewards && !DefaultRewards)
            services.ErrorHandler().RecordWarning(
                Format("{0} needs 'rewards', because this list has no 'default_rewards'.", quest->ProtoPath()));
    }
}

std::vector<ProtoRef<ProtoQuest>> ProtoQuestList::Preview(const Ref<MetaSimContext>& context) const {
    if (Quests) return {Quests->begin(), Quests->end()};
    std::vector<ProtoRef<ProtoQuest>> quests;
    for (const auto& entry : QuestTable->Preview(context)) quests.push_back(entry->Proto);
    return quests;
}

void ProtoQuestProgressReward::Describe(DescriptionOf<ProtoQuestProgressReward>& type) {
    ProtoDescription b(type);
    b.Category("quests_progress_rewards");
    QZ_KEY(Rewards, "rewards").Validated();
    QZ_KEY(RequiredPercentToCollect, "percent_to_collect");
    QZ_KEY(Icon, "icon");
    QZ_KEY(ClaimedIcon, "claimed_icon");
}

void ProtoQuestProgressReward::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    if (Icon.empty()) services.RecordError("Quest Reward '" + ProtoPath() + "' must have an icon.");
    if (!Rewards) services.RecordError("Quests Reward '" + ProtoPath() + "' must have rewards.");
}

void ProtoQuestSlot::Describe(DescriptionOf<ProtoQuestSlot>& type) {
    ProtoDescription b(type);
    b.Category("quest_slot");
    QZ_KEY(Name, "name").Required("ProtoCouncilHallQuestSlot had invalid name");
    QZ_KEY(Description, "description").Required("ProtoCouncilHallQuestSlot had invalid description");
    QZ_KEY(QuestList, "quest_list").Resolved();
    QZ_KEY(Requirements, "requirements").Validated();
    QZ_KEY(Sequential, "sequential");
    QZ_KEY(RechargeTime, "recharge_time");
    QZ_KEY(NormalRewards, "normal_progression_rewards");
    QZ_KEY(EpicRewards, "epic_progression_rewards");
    QZ_KEY(NumRequiredToComplete, "number_quests_to_complete");
    QZ_KEY(Category, "category");
    QZ_KEY(Show, "show");
}

void ProtoQuestSlot::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    services.RequireReferences(NormalRewards);
    services.RequireReferences(EpicRewards);
}

QZ_CONTENT(ProtoQuestConfig, Instance("quest_config"))
QZ_CONTENT(ProtoQuestHelperTable,
           Category("quest_helper_tables").Base<ProtoRandomTable<IRandomContext, ProtoTableRefEntry<ProtoQuest>>>())

} // namespace Brackwen::Sim::Proto
