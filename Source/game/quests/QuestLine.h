#pragma once
// A list of quests that the player works on. It starts each quest as soon as the player may have it, gives it a room if
// it needs one, and keeps it until the whole list is done. The line of a live event ends with the event: unfinished
// quests are removed, and finished ones can still be claimed.
//
//     const Ref<QuestLine> line = slot->StartQuestLine(list);
//     for (const QuestData& entry : line->ActiveQuests()) …
//
// If the list rolls its quests, they are rolled once, and the line keeps them from then on.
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
    using QuestTest = std::function<bool(const QuestBase& quest)>;

    explicit QuestLine(const Ref<ProtoQuestList>& proto = {}) : _proto(proto) {}
    static void Describe(DescriptionOf<QuestLine>& type);

    Ref<ProtoQuestList> Proto() const { return Current(_proto); } // null if a patch removed it
    bool IsOf(const Ref<ProtoQuestList>& proto) const { return _proto == ProtoRef<ProtoQuestList>(proto); }
    int32_t ListID() const noexcept { return _proto.ProtoID(); }

    const std::vector<QuestData>& ActiveQuests() const noexcept { return _activeQuests; } // all that have started
    const QuestData* Find(const Ref<QuestBase>& quest) const;
    std::vector<QuestRef> OfferedQuests() const; // including those that the player can't have yet
    bool IsEventMissing() const;
    bool HasOpenQuest() const; // whether one is neither claimed nor cancelled
    bool IsComplete() const;   // ignores quests that haven't started
    bool HasCompletedQuest(const Ref<ProtoQuest>& quest) const { return _completedQuests.Contains(quest->ProtoID()); }

    void Init(const HashSet<int32_t>& done = {}); // call it once, in the simulation; skips the quests in `done`
    void StartSession();
    void CheckForStartNewQuest();
    bool TryCompleteQuest(const Ref<QuestBase>& quest); // whether it is active and done
    void CompleteQuest(const Ref<QuestBase>& quest);
    void CancelQuest(const Ref<QuestBase>& quest);
    bool RemoveQuest(const Ref<QuestBase>& quest);
    int32_t RemoveQuests(const QuestTest& isLeaving = {}); // all, if there is no test
    void OnProtoUpdated();

    Ref<ScheduledEvent> Event; // the event that the line belongs to; may be null

private:
    using RoomCounts = Dictionary<int32_t, int32_t>; // by the room's id

    void RollQuests();
    QuestPlace FindPlace(const ProtoQuest& quest, int32_t slot, RoomCounts& roomCounts) const;
    ProtoRef<ProtoZidorRoom> RollRoom(const ProtoQuestList& list, const RoomCounts& roomCounts) const;
    void BeginQuest(const Ref<QuestBase>& quest);
    void SetState(const Ref<QuestBase>& quest, QuestState state);
    bool Holds(const QuestRef& quest) const;

    ProtoRef<ProtoQuestList> _proto;
    std::vector<QuestRef> _protoQuestList; // those that were rolled
    std::vector<QuestData> _activeQuests;
    HashSet<int32_t> _completedQuests, _questsToSkip; // those in _questsToSkip never start
};

} // namespace Brackwen::Sim::Quests
