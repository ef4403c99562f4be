#pragma once
// The player's quests of one category, such as the daily ones or those of live events. The slot starts its list of
// quests as soon as the player may have it. A completed list only starts again after a reset, or if the content adds
// quests to it. Completed quests count for the slot's extra rewards.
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

    Ref<ProtoQuestSlot> Proto() const { return Current(_proto); } // null if a patch removed it
    const std::vector<Ref<QuestLine>>& QuestLines() const noexcept { return _activeQuestLines; }
    std::vector<QuestData> ActiveQuests() const; // from all lines, including finished quests

    bool CanStartQuestLine(const ListProto& list) const {
        return !IsQuestLineActive(list) && !HasQuestLineCompleted(list);
    }
    // Starts the line even if the slot had it before.
    Ref<QuestLine> StartQuestLine(const ListProto& list, const HashSet<int32_t>& done = {});
    bool IsQuestLineActive(const ListProto& list) const { return static_cast<bool>(GetQuestLine(list)); }
    bool HasQuestLineCompleted(const ListProto& list) const { return _completedQuestLines.Contains(list->ProtoID()); }
    Ref<QuestLine> GetQuestLine(const ListProto& list) const; // null if there is none
    const HashSet<int32_t>& CompletedQuestLines() const noexcept { return _completedQuestLines; }

    bool HasActiveQuest(const Ref<QuestBase>& quest) const;          // even if it was claimed or cancelled
    bool HasUnClaimedActiveQuest(const Ref<QuestBase>& quest) const; // false if it was claimed or cancelled
    int32_t ClaimableQuestCount() const;
    int32_t ClaimableCount() const; // the quests, and the slot's own rewards
    bool HasQuestToClaim() const { return ClaimableQuestCount() > 0; }
    void CompleteQuest(const Ref<QuestBase>& quest); // does nothing unless the quest is done
    bool RemoveQuest(const Ref<QuestBase>& quest);

    // Since the last reset.
    int32_t CompletedQuestCount() const noexcept { return _completedQuests.Count(); }
    bool HasCompletedQuest(const Ref<ProtoQuest>& quest) const { return _completedQuests.Contains(quest->ProtoID()); }

    bool HasReward(const RewardRef& reward) const; // only knows NormalRewards: there is no way to claim EpicRewards yet
    bool IsReadyToCollect(const RewardRef& reward) const;
    bool CanClaim(const RewardRef& reward) const { return IsReadyToCollect(reward) && !IsClaimed(reward); }
    bool IsClaimed(const RewardRef& reward) const { return _claimedProgressLoot.Contains(reward.ProtoID()); }
    void ClaimProgressLoot(const RewardRef& reward) { _claimedProgressLoot.Add(reward.ProtoID()); } // grants no loot

    void CheckForActiveQuests();     // starts the quests that the player may have now
    void CleanupRemovedQuestLines(); // removes lines that the content no longer has
    void StartSession();
    void Reset();

private:
    bool HasGrownSinceCompleted(const ListProto& list) const;
    void DropLine(const Ref<QuestLine>& line);
    void RemoveLines(const std::function<bool(const QuestLine& line)>& isLeaving); // also removes their quests

    ProtoRef<ProtoQuestSlot> _proto;
    std::vector<Ref<QuestLine>> _activeQuestLines;
    HashSet<int32_t> _completedQuestLines, _completedQuests, _claimedProgressLoot;
};

} // namespace Brackwen::Sim::Quests
