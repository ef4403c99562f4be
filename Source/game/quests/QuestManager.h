#pragma once
// All quests that the player has, in slots: those of the day, of the week, of live events …
//
//     for (const Ref<QuestSlot>& slot : sim->QuestManager()->GetActiveQuestSlots()) …
//     sim->QuestManager()->GetTotalClaimableQuestCount()
//     "exp": "Sim.QuestManager.IsQuestReadyToCollect(@p{quests_daub.first})"
//
// It looks for new quests when something has happened that may bring some: once, at the end of the command. The quests
// of the day and of the week begin anew with the day and the week.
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
    void UpdateQuestSlots(); // begins what the player may have now
    void RefreshDailyQuests();
    void RefreshWeeklyQuests();

    std::vector<Slot> QuestSlots() const;          // in the order in which he got them
    std::vector<Slot> GetActiveQuestSlots() const; // that are shown
    // Empty if he doesn't have it. The slots go by their names in the content.
    Slot GetQuestSlot(Category category) const;
    Slot FindSlot(const Ref<QuestBase>& quest) const; // that has it, done or not
    Slot GetDailyQuestSlot() const { return FirstOf(Category::Daily); }
    Slot GetWeeklyQuestSlot() const { return FirstOf(Category::Weekly); }
    Slot GetAchievementQuestSlot() const { return FirstOf(Category::Achievement); }
    Slot GetEventQuestSlot() const { return FirstOf(Category::Event); }

    std::vector<QuestData> ActiveQuests() const;                    // of all slots, also those that are done
    std::vector<Ref<QuestBase>> GetQuests(Category category) const; // that he can work on
    std::optional<QuestData> GetQuestData(const Ref<ProtoQuest>& quest) const;
    bool IsQuestReadyToCollect(const Ref<ProtoQuest>& quest) const;
    bool CanClaim(const Ref<QuestBase>& quest) const; // whether its reward waits for him
    int32_t GetTotalClaimableQuestCount() const;

    // Empty, with a warning, if the slot had the list before.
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
    // What happens between two commands counts with the next one, also for a server that reads the state in between.
    bool _shouldCheckActiveQuests = false;
};

} // namespace Brackwen::Sim::Quests
