#pragma once
// Manages the player's quests. They are grouped into slots, such as daily quests, weekly quests and live event quests.
//
//     for (const Ref<QuestSlot>& slot : sim->QuestManager()->GetActiveQuestSlots()) …
//     sim->QuestManager()->GetTotalClaimableQuestCount()
//     "exp": "Sim.QuestManager.IsQuestReadyToCollect(@p{quests_daub.first})"
//
// The manager starts new quests after the command that makes them available. Daily quests are reset every day, and
// weekly quests every week.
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
    void UpdateQuestSlots(); // starts all quests whose requirements are now met
    void RefreshDailyQuests();
    void RefreshWeeklyQuests();

    std::vector<Slot> QuestSlots() const;          // in the order in which the player got them
    std::vector<Slot> GetActiveQuestSlots() const; // excludes slots that the content hides
    // Returns the category's predefined slot (HardCodedProtoIDs.h), or null if the player doesn't have the slot.
    Slot GetQuestSlot(Category category) const;
    Slot FindSlot(const Ref<QuestBase>& quest) const; // the slot that contains the quest, even if completed
    Slot GetDailyQuestSlot() const { return FirstSlotOf(Category::Daily); }
    Slot GetWeeklyQuestSlot() const { return FirstSlotOf(Category::Weekly); }
    Slot GetAchievementQuestSlot() const { return FirstSlotOf(Category::Achievement); }
    Slot GetEventQuestSlot() const { return FirstSlotOf(Category::Event); }

    std::vector<QuestData> ActiveQuests() const;                    // from all slots, including finished quests
    std::vector<Ref<QuestBase>> GetQuests(Category category) const; // unclaimed quests whose requirements are met
    std::optional<QuestData> GetQuestData(const Ref<ProtoQuest>& quest) const;
    bool IsQuestReadyToCollect(const Ref<ProtoQuest>& quest) const;
    bool CanClaim(const Ref<QuestBase>& quest) const; // whether the quest's reward can be claimed
    int32_t GetTotalClaimableQuestCount() const;

    // Logs a warning and returns null if the slot has already started or completed the list.
    Ref<QuestLine> StartQuestLine(const Ref<ProtoQuestList>& list, Category category);
    bool IsQuestLineCompleted(const Ref<ProtoQuestList>& list, Category category) const;
    HashSet<int32_t> CompletedQuestLines() const;
    void CompleteQuest(const Ref<QuestBase>& quest);
    void RemoveQuest(const Ref<QuestBase>& quest);

protected:
    void Listen(SimSubscriber& events) override;

private:
    // For content expressions, where categories are numbers.
    Slot SlotOf(int32_t category) const { return GetQuestSlot(Category{category}); }
    std::vector<Ref<QuestBase>> QuestsOf(int32_t category) const { return GetQuests(Category{category}); }
    bool IsLineCompleted(const Ref<ProtoQuestList>& list, int32_t category) const {
        return IsQuestLineCompleted(list, Category{category});
    }

    Slot FirstSlotOf(Category category) const;
    void CheckForActiveQuests();
    void ResetProgress(ProtoStat::ResetFrequency frequency);
    void OnDCCUpdate();

    Dictionary<int32_t, Slot> _questSlots; // by content id
    // Serialized because the flag may be set between two commands but is only checked after the next command, and a
    // server may load the state in between.
    bool _shouldCheckActiveQuests = false;
};

} // namespace Brackwen::Sim::Quests
