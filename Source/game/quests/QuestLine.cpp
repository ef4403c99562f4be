#include "game/quests/QuestLine.h"

#include "core/logging/QzLogger.h"
#include "game/MetaSimulation.h"
#include "game/liveevents/ScheduledEvent.h"
#include "game/quests/QuestEvents.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "simulation/Hierarchy.h"

#include <algorithm>

namespace Brackwen::Sim::Quests {

QZ_ENUMERATION(QuestState, Unknown, Active, Cancelled, Completed)

void QuestData::Describe(DescriptionOf<QuestData>& type) {
    using Self = QuestData;
    type.Mark(Serialization::SerializedType());
    QZ_EACH(QZ_SERIALIZED_FIELD, Quest, State)
    QZ_EACH(QZ_METHOD, IsReadyToCollect, IsActive)
}

bool QuestData::IsActive(const Ref<MetaSimulation>& sim) const {
    const Ref<ProtoQuest> proto = Quest->Proto();
    return State == QuestState::Active && proto && proto->CheckQuestRequirements(sim, Quest);
}

void QuestLine::Describe(DescriptionOf<QuestLine>& type) {
    using Self = QuestLine;
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _proto, _protoQuestList, _activeQuests, _completedQuests, _questsToSkip, Event)
    type.Property("Proto", &Self::Proto);
    type.Property("ActiveQuests", &Self::ActiveQuests);
    type.Property("IsComplete", &Self::IsComplete);
    type.Property("IsEventMissing", &Self::IsEventMissing);
    type.Method("HasCompletedQuest", &Self::HasCompletedQuest, {"proto"});
}

const QuestData* QuestLine::Find(const Ref<QuestBase>& quest) const {
    const auto entry = std::ranges::find(_activeQuests, quest, &QuestData::Quest);
    return entry == _activeQuests.end() ? nullptr : &*entry;
}

std::vector<QuestLine::QuestRef> QuestLine::OfferedQuests() const {
    const Ref<ProtoQuestList> list = Proto();
    if (!list) return {};
    return list->Quests ? std::vector<QuestRef>(list->Quests->begin(), list->Quests->end()) : _protoQuestList;
}

bool QuestLine::IsEventMissing() const { return Event && !Event->IsActive(); }

bool QuestLine::HasOpenQuest() const {
    return std::ranges::count(_activeQuests, QuestState::Active, &QuestData::State) > 0;
}

bool QuestLine::IsComplete() const {
    return std::ranges::all_of(_activeQuests, [](const auto& entry) { return entry.State == QuestState::Completed; });
}

bool QuestLine::HasStarted(const QuestRef& quest) const {
    return std::ranges::any_of(_activeQuests, [&](const auto& entry) { return entry.Quest->IsOf(quest); });
}

void QuestLine::Init(const HashSet<int32_t>& completedQuests) {
    RollQuests();
    for (const QuestRef& quest : OfferedQuests())
        if (const auto proto = Current(quest); proto && (completedQuests.Contains(quest.ProtoID()) ||
                                                         !proto->CheckQuestActivationRequirements(MetaSim(), nullptr)))
            _questsToSkip.Add(quest.ProtoID());
    CheckForStartNewQuest();
}

// Adds the results of a roll. If an expression of the table fails for this player, only the results before it are
// added. An exception would keep the player from starting a session.
template<class Rolled, class T>
static void AddRolled(const ProtoQuestList& list, const Rolled& rolled, std::vector<ProtoRef<T>>& results) {
    try {
        for (const auto& entry : rolled) results.push_back(entry->Proto);
    } catch (const std::exception& failure) {
        QzLogger::LogNormal("Quests", "{0} can't be rolled completely for this player: {1}", list.ProtoPath(),
                            failure.what());
    }
}

// If the table yields no quests, the next call rolls again.
void QuestLine::RollQuests() {
    const Ref<ProtoQuestList> list = Proto();
    if (!list || list->Quests || !_protoQuestList.empty()) return;
    const auto context = New<MetaSimContext>(MetaSim());
    const auto& factory = RandomTables::DefaultRollStrategyFactory::Singleton();
    int32_t rolls = -1;
    if (const auto& numRolls = list->QuestTable->NumRollsExp) numRolls->TryEvaluate(context, rolls);
    AddRolled(*list,
              rolls < 0 ? list->QuestTable->Roll(factory, context) : list->QuestTable->Roll(factory, context, rolls),
              _protoQuestList);
}

void QuestLine::CheckForStartNewQuest() {
    if (IsEventMissing()) return;
    RollQuests();
    const Ref<MetaSimulation> sim = MetaSim();
    RoomCounts roomCounts;
    int32_t startedCount = 0;
    for (const QuestRef& quest : OfferedQuests()) {
        const Ref<ProtoQuest> proto = Current(quest);
        if (!proto || _completedQuests.Contains(quest.ProtoID()) || _questsToSkip.Contains(quest.ProtoID()) ||
            HasStarted(quest) || !proto->CheckQuestRequirements(sim, nullptr))
            continue;
        if (const Ref<QuestBase> newQuest = proto->Instantiate(CreateSetup(*proto, startedCount, roomCounts)))
            BeginQuest(newQuest);
        ++startedCount;
    }
}

QuestSetup QuestLine::CreateSetup(const ProtoQuest& quest, int32_t slot, RoomCounts& roomCounts) const {
    const Ref<ProtoQuestList> list = Proto();
    QuestSetup setup{.Slot = slot, .Difficulty = FixedPointNumber::One, .SameCasinoCount = 1};
    if (quest.VariableRoom && list->RoomsTable) setup.Room = RollRoom(*list, roomCounts);
    if (setup.Room.HasValue()) setup.SameCasinoCount = ++roomCounts[setup.Room.ProtoID()];
    if (std::cmp_less(slot, list->SlotDifficulties.size()))
        setup.Difficulty = list->SlotDifficulties[static_cast<size_t>(slot)] * setup.SameCasinoCount;
    return setup;
}

// Returns the first rolled room that can take another quest, or the last rolled room if none can.
ProtoRef<ProtoZidorRoom> QuestLine::RollRoom(const ProtoQuestList& list, const RoomCounts& roomCounts) const {
    std::vector<ProtoRef<ProtoZidorRoom>> rolled;
    AddRolled(
        list,
        list.RoomsTable->Roll(RandomTables::DefaultRollStrategyFactory::Singleton(), New<MetaSimContext>(MetaSim())),
        rolled);
    if (rolled.empty()) return {};
    if (list.MaxSameRoomCount < 1) return rolled.front();
    const auto available = std::ranges::find_if(rolled, [&](const auto& room) {
        const int32_t* count = roomCounts.Find(room.ProtoID());
        return !count || *count < list.MaxSameRoomCount;
    });
    return available == rolled.end() ? rolled.back() : *available;
}

// If the quest's goal can't be evaluated, the line skips the quest for good. For instance, the goal may refer to an
// adventure that the player doesn't have. Exceptions would keep the player from starting a session.
void QuestLine::BeginQuest(const Ref<QuestBase>& quest) {
    AddChild(quest);
    try {
        quest->InitProgress();
    } catch (const std::exception& failure) {
        QzLogger::LogNormal("Quests", "{0} can't start for this player: {1}", quest, failure.what());
        _questsToSkip.Add(quest->ProtoID());
        return RemoveFromSimAndHierarchy(quest);
    }
    _activeQuests.push_back({quest, QuestState::Active});
    MetaSim()->Publish(QuestStartEvent{quest});
}

bool QuestLine::TryCompleteQuest(const Ref<QuestBase>& quest) {
    const QuestData* entry = Find(quest);
    return entry && entry->State == QuestState::Active && quest->TryCompleteQuest();
}

void QuestLine::CompleteQuest(const Ref<QuestBase>& quest) {
    const QuestData* entry = Find(quest);
    if (!entry || entry->State == QuestState::Completed) return;
    _completedQuests.Add(quest->ProtoID());
    SetState(quest, QuestState::Completed);
}

void QuestLine::CancelQuest(const Ref<QuestBase>& quest) { SetState(quest, QuestState::Cancelled); }

void QuestLine::SetState(const Ref<QuestBase>& quest, QuestState state) {
    const auto entry = std::ranges::find(_activeQuests, quest, &QuestData::Quest);
    if (entry == _activeQuests.end()) return;
    entry->State = state;
    MetaSim()->Publish(QuestUpdateEvent{quest});
}

bool QuestLine::RemoveQuest(const Ref<QuestBase>& quest) {
    return RemoveQuests([&](const QuestBase& each) { return &each == quest.Get(); }) > 0;
}

int32_t QuestLine::RemoveQuests(const QuestFilter& shouldRemove) {
    std::vector<Ref<QuestBase>> removed;
    for (const QuestData& entry : _activeQuests)
        if (!shouldRemove || shouldRemove(*entry.Quest)) removed.push_back(entry.Quest);
    for (const Ref<QuestBase>& quest : removed) {
        std::erase_if(_activeQuests, [&](const QuestData& entry) { return entry.Quest == quest; });
        RemoveFromSimAndHierarchy(quest);
        MetaSim()->Publish(QuestUpdateEvent{quest});
    }
    return static_cast<int32_t>(removed.size());
}

void QuestLine::StartSession() {
    if (IsEventMissing()) RemoveQuests([](const QuestBase& quest) { return !quest.ReadyToCollect(); });
    for (const QuestData& entry : std::vector(_activeQuests)) entry.Quest->SessionStart();
}

void QuestLine::OnProtoUpdated() {
    for (const QuestData& entry : std::vector(_activeQuests)) entry.Quest->OnProtoUpdated();
}

} // namespace Brackwen::Sim::Quests
