#pragma once
// All of the player's quests, in slots: daily and weekly quests, those of live events …
//
//     for (const Ref<QuestSlot>& slot : sim->QuestManager()->GetActiveQuestSlots()) …
//     sim->QuestManager()->GetTotalClaimableQuestCount()
//     "exp": "Sim.QuestManager.IsQuestReadyToCollect(@p{quests_daub.first})"
//
// If anything may have made quests available, the manager starts them at the end of the command. Daily quests are reset
// each day, weekly quests each week.
#include "game/quests/QuestSlot.h"
#include "game/stats/ProtoStat.h"

namespace Brackwen::Sim::Quests {

class QuestManager final : public MetaSimObject {
public:
    using Category = eQuestCategory;
    using Slot = Ref<QuestSlot>;

    static void Describe(DescriptionOf<QuestManager>& type);

    void Init() { UpdateQuestSlots(); } // for a new player
    void StartSession();
    void UpdateQuestSlots(); // starts all quests that the player may have now
    void RefreshDailyQuests();
    void RefreshWeeklyQuests();

    std::vector<Slot> QuestSlots() const;          // in the order in which the player got them
    std::vector<Slot> GetActiveQuestSlots() const; // without those that the content hides
    // Null if the player doesn't have the slot. Slots are found by their names in the content.
    Slot GetQuestSlot(Category category) const;
    Slot FindSlot(const Ref<QuestBase>& quest) const; // the slot of this quest, even if the quest is completed
    Slot GetDailyQuestSlot() const { return FirstOf(Category::Daily); }
    Slot GetWeeklyQuestSlot() const { return FirstOf(Category::Weekly); }
    Slot GetAchievementQuestSlot() const { return FirstOf(Category::Achievement); }
    Slot GetEventQuestSlot() const { return FirstOf(Category::Event); }

    std::vector<QuestData> ActiveQuests() const;                    // from all slots, including finished quests
    std::vector<Ref<QuestBase>> GetQuests(Category category) const; // unclaimed quests whose requirements are met
    std::optional<QuestData> GetQuestData(const Ref<ProtoQuest>& quest) const;
    bool IsQuestReadyToCollect(const Ref<ProtoQuest>& quest) const;
    bool CanClaim(const Ref<QuestBase>& quest) const; // whether its reward can be claimed
    int32_t GetTotalClaimableQuestCount() const;

    // Null, with a warning, if the slot already has the list or has completed it.
    Ref<QuestLine> StartQuestLine(const Ref<ProtoQuestList>& list, Category category);
    bool IsQuestLineCompleted(const Ref<ProtoQuestList>& list, Category category) const;
    HashSet<int32_t> CompletedQuestLines() const;
    void CompleteQuest(const Ref<QuestBase>& quest);
    void RemoveQuest(const Ref<QuestBase>& quest);

protected:
    void Listen(SimSubscriber& events) override;

private:
    // For content, which writes a category as its number.
    Slot SlotOf(int32_t category) const { return GetQuestSlot(Category{category}); }
    std::vector<Ref<QuestBase>> QuestsOf(int32_t category) const { return GetQuests(Category{category}); }
    bool IsLineCompleted(const Ref<ProtoQuestList>& list, int32_t category) const {
        return IsQuestLineCompleted(list, Category{category});
    }

    Slot FirstOf(Category category) const;
    void CheckForActiveQuests();
    void ResetProgress(ProtoStat::ResetFrequency frequency);
    void OnDCCUpdate();

    Dictionary<int32_t, Slot> _questSlots; // by the id of their content
    // Saved, because it may be set between two commands, and is only checked after the next one. A server may load the
    // state in between.
    bool _shouldCheckActiveQuests = false;
};

} // namespace Brackwen::Sim::Quests
