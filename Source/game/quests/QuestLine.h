#pragma once
// A list of quests that the player is working on. The line starts each quest as soon as its requirements are met, picks
// a room for quests with VariableRoom, and keeps all quests until the whole list is done. When the live event of a
// quest line ends, unfinished quests are removed, but finished quests can still be claimed.
//
//     const Ref<QuestLine> line = slot->StartQuestLine(list);
//     for (const QuestData& entry : line->ActiveQuests()) …
//
// If the quests are rolled from a table, each line rolls them only once.
#include "game/quests/ProtoQuestSlot.h"
#include "game/quests/QuestBase.h"
#include "runtime/collections/HashSet.h"

namespace Brackwen::Sim::Quests {

enum class QuestState : int32_t { Unknown, Active, Cancelled, Completed };
void Describe(DescriptionOf<QuestState>& type);

struct QuestData {
    Ref<QuestBase> Quest;
    QuestState State = QuestState::Unknown;

    bool IsReadyToCollect() const { return Quest->ReadyToCollect(); }
    bool IsActive(const Ref<MetaSimulation>& sim) const;
    static void Describe(DescriptionOf<QuestData>& type);
};

class QuestLine final : public MetaSimObject {
public:
    using QuestRef = ProtoRef<ProtoQuest>;
    using QuestFilter = std::function<bool(const QuestBase& quest)>;

    explicit QuestLine(const Ref<ProtoQuestList>& proto = {}) : _proto(proto) {}
    static void Describe(DescriptionOf<QuestLine>& type);

    Ref<ProtoQuestList> Proto() const { return Current(_proto); } // null if a patch removed the list
    bool IsOf(const Ref<ProtoQuestList>& proto) const { return _proto == ProtoRef<ProtoQuestList>(proto); }
    int32_t ListID() const noexcept { return _proto.ProtoID(); }

    const std::vector<QuestData>& ActiveQuests() const noexcept { return _activeQuests; } // all started quests
    const QuestData* Find(const Ref<QuestBase>& quest) const;
    std::vector<QuestRef> OfferedQuests() const; // including quests whose requirements aren't met yet
    bool IsEventMissing() const;
    bool HasOpenQuest() const; // whether any quest is neither claimed nor cancelled
    bool IsComplete() const;   // ignores quests that haven't started
    bool HasCompletedQuest(const Ref<ProtoQuest>& quest) const { return _completedQuests.Contains(quest->ProtoID()); }

    // Must be called once, after the line is added to the simulation. Quests in `completedQuests` are never started.
    void Init(const HashSet<int32_t>& completedQuests = {});
    void StartSession();
    void CheckForStartNewQuest();
    bool TryCompleteQuest(const Ref<QuestBase>& quest); // returns whether the quest is active and done
    void CompleteQuest(const Ref<QuestBase>& quest);
    void CancelQuest(const Ref<QuestBase>& quest);
    bool RemoveQuest(const Ref<QuestBase>& quest);
    int32_t RemoveQuests(const QuestFilter& shouldRemove = {}); // removes all quests without a filter
    void OnProtoUpdated();

    Ref<ScheduledEvent> Event; // the live event that the line belongs to; may be null

private:
    using RoomCounts = Dictionary<int32_t, int32_t>; // number of quests by room id

    void RollQuests();
    QuestSetup CreateSetup(const ProtoQuest& quest, int32_t slot, RoomCounts& roomCounts) const;
    ProtoRef<ProtoZidorRoom> RollRoom(const ProtoQuestList& list, const RoomCounts& roomCounts) const;
    void BeginQuest(const Ref<QuestBase>& quest);
    void SetState(const Ref<QuestBase>& quest, QuestState state);
    bool HasStarted(const QuestRef& quest) const;

    ProtoRef<ProtoQuestList> _proto;
    std::vector<QuestRef> _protoQuestList; // the quests that were rolled from the list's table
    std::vector<QuestData> _activeQuests;
    HashSet<int32_t> _completedQuests, _questsToSkip; // quests in _questsToSkip are never started
};

} // namespace Brackwen::Sim::Quests
