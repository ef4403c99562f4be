#pragma once
// The player's quests of one category, such as daily quests or live event quests. The slot starts its quest list as
// soon as the list's requirements are met. A completed list only restarts after a reset, or if the content adds quests
// to the list. Completed quests count towards the slot's extra rewards.
//
//     const Ref<QuestSlot> dailies = sim->QuestManager()->GetQuestSlot(eQuestCategory::Daily);
//     dailies->CompletedQuestCount()                      // of dailies->Proto()->NumRequiredToComplete
//     if (dailies->CanClaim(reward)) …
#include "game/quests/QuestLine.h"

namespace Brackwen::Sim::Quests {

class QuestSlot final : public MetaSimObject {
public:
    using ListProto = Ref<ProtoQuestList>;
    using RewardRef = ProtoRef<ProtoQuestProgressReward>;

    explicit QuestSlot(const Ref<ProtoQuestSlot>& proto = {}) : _proto(proto) {}
    static void Describe(DescriptionOf<QuestSlot>& type);

    Ref<ProtoQuestSlot> Proto() const { return Current(_proto); } // null if a patch removed the slot
    const std::vector<Ref<QuestLine>>& QuestLines() const noexcept { return _activeQuestLines; }
    std::vector<QuestData> ActiveQuests() const; // from all lines, including finished quests

    bool CanStartQuestLine(const ListProto& list) const {
        return !IsQuestLineActive(list) && !HasQuestLineCompleted(list);
    }
    // Starts the list even if the slot has started or completed it before. Never starts quests in `completedQuests`.
    Ref<QuestLine> StartQuestLine(const ListProto& list, const HashSet<int32_t>& completedQuests = {});
    bool IsQuestLineActive(const ListProto& list) const { return static_cast<bool>(GetQuestLine(list)); }
    bool HasQuestLineCompleted(const ListProto& list) const { return _completedQuestLines.Contains(list->ProtoID()); }
    Ref<QuestLine> GetQuestLine(const ListProto& list) const; // null if the list isn't active
    const HashSet<int32_t>& CompletedQuestLines() const noexcept { return _completedQuestLines; }

    bool HasActiveQuest(const Ref<QuestBase>& quest) const;          // true even if the quest was claimed or cancelled
    bool HasUnClaimedActiveQuest(const Ref<QuestBase>& quest) const; // false if the quest was claimed or cancelled
    int32_t ClaimableQuestCount() const;
    int32_t ClaimableCount() const; // claimable quests plus claimable rewards of the slot
    bool HasQuestToClaim() const { return ClaimableQuestCount() > 0; }
    void CompleteQuest(const Ref<QuestBase>& quest); // does nothing unless the quest is done
    bool RemoveQuest(const Ref<QuestBase>& quest);

    // Quests that were completed since the last reset.
    int32_t CompletedQuestCount() const noexcept { return _completedQuests.Count(); }
    bool HasCompletedQuest(const Ref<ProtoQuest>& quest) const { return _completedQuests.Contains(quest->ProtoID()); }

    bool HasReward(const RewardRef& reward) const; // only checks NormalRewards: EpicRewards can't be claimed yet
    bool IsReadyToCollect(const RewardRef& reward) const;
    bool CanClaim(const RewardRef& reward) const { return IsReadyToCollect(reward) && !IsClaimed(reward); }
    bool IsClaimed(const RewardRef& reward) const { return _claimedProgressLoot.Contains(reward.ProtoID()); }
    // Marks the reward as claimed, but doesn't grant its loot.
    void ClaimProgressLoot(const RewardRef& reward) { _claimedProgressLoot.Add(reward.ProtoID()); }

    void CheckForActiveQuests();     // starts all quests whose requirements are now met
    void CleanupRemovedQuestLines(); // removes lines whose list is no longer in the content
    void StartSession();
    void Reset();

private:
    bool HasGrownSinceCompleted(const ListProto& list) const;
    void DropLine(const Ref<QuestLine>& line);
    void RemoveLines(const std::function<bool(const QuestLine& line)>& shouldRemove); // also removes the lines' quests

    ProtoRef<ProtoQuestSlot> _proto;
    std::vector<Ref<QuestLine>> _activeQuestLines;
    HashSet<int32_t> _completedQuestLines, _completedQuests, _claimedProgressLoot;
};

} // namespace Brackwen::Sim::Quests
