#include "game/quests/QuestSlot.h"

#include "core/logging/QzLogger.h"
#include "game/MetaSimulation.h"
#include "simulation/Hierarchy.h"

#include <algorithm>

namespace Brackwen::Sim::Quests {

void QuestSlot::Describe(DescriptionOf<QuestSlot>& type) {
    using Self = QuestSlot;
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _proto, _activeQuestLines, _completedQuestLines, _completedQuests,
            _claimedProgressLoot)
    type.Field("CompletedQuests", &Self::_completedQuests);
    QZ_EACH(QZ_PROPERTY, Proto, CompletedQuestCount, HasQuestToClaim, ActiveQuests, CompletedQuestLines)
    QZ_EACH(QZ_METHOD, HasCompletedQuest, HasUnClaimedActiveQuest, CanClaim, IsReadyToCollect, IsClaimed,
            ClaimableQuestCount, IsQuestLineActive, HasQuestLineCompleted, CanStartQuestLine, GetQuestLine,
            HasActiveQuest)
}

std::vector<QuestData> QuestSlot::ActiveQuests() const {
    std::vector<QuestData> quests;
    for (const Ref<QuestLine>& line : _activeQuestLines)
        quests.insert(quests.end(), line->ActiveQuests().begin(), line->ActiveQuests().end());
    return quests;
}

Ref<QuestLine> QuestSlot::GetQuestLine(const ListProto& list) const {
    const auto line = std::ranges::find_if(_activeQuestLines, [&](const auto& each) { return each->IsOf(list); });
    return line == _activeQuestLines.end() ? nullptr : *line;
}

Ref<QuestLine> QuestSlot::StartQuestLine(const ListProto& list, const HashSet<int32_t>& completedQuests) {
    if (!list) throw ArgumentNullException("proto");
    const auto line = New<QuestLine>(list);
    _activeQuestLines.push_back(line);
    AddChild(line);
    line->Init(completedQuests);
    return line;
}

bool QuestSlot::HasActiveQuest(const Ref<QuestBase>& quest) const {
    return std::ranges::any_of(_activeQuestLines, [&](const auto& line) { return line->Find(quest); });
}
bool QuestSlot::HasUnClaimedActiveQuest(const Ref<QuestBase>& quest) const {
    return std::ranges::any_of(_activeQuestLines, [&](const auto& line) {
        const QuestData* entry = line->Find(quest);
        return entry && entry->State == QuestState::Active;
    });
}

int32_t QuestSlot::ClaimableQuestCount() const {
    const Ref<MetaSimulation> sim = MetaSim();
    return static_cast<int32_t>(std::ranges::count_if(
        ActiveQuests(), [&](const QuestData& entry) { return entry.IsReadyToCollect() && entry.IsActive(sim); }));
}

int32_t QuestSlot::ClaimableCount() const {
    const Ref<ProtoQuestSlot> proto = Proto();
    if (!proto) return 0;
    const auto rewards =
        std::ranges::count_if(proto->NormalRewards, [this](const auto& each) { return CanClaim(each); });
    return ClaimableQuestCount() + static_cast<int32_t>(rewards);
}

void QuestSlot::CompleteQuest(const Ref<QuestBase>& quest) {
    for (const Ref<QuestLine>& line : std::vector(_activeQuestLines)) {
        if (!line->TryCompleteQuest(quest)) continue;
        line->CompleteQuest(quest);
        _completedQuests.Add(quest->ProtoID());
        if (!line->IsComplete()) continue;
        // Quests that never started also count as completed. Otherwise, some rewards of the slot might be unreachable.
        for (const ProtoRef<ProtoQuest>& offered : line->OfferedQuests()) _completedQuests.Add(offered.ProtoID());
        _completedQuestLines.Add(line->ListID());
        DropLine(line);
    }
}

bool QuestSlot::RemoveQuest(const Ref<QuestBase>& quest) {
    return std::ranges::any_of(_activeQuestLines, [&](const auto& line) { return line->RemoveQuest(quest); });
}

void QuestSlot::DropLine(const Ref<QuestLine>& line) {
    std::erase(_activeQuestLines, line);
    RemoveFromSimAndHierarchy(line);
}

void QuestSlot::RemoveLines(const std::function<bool(const QuestLine& line)>& shouldRemove) {
    for (const Ref<QuestLine>& line : std::vector(_activeQuestLines)) {
        if (!shouldRemove(*line)) continue;
        line->RemoveQuests();
        DropLine(line);
    }
}

bool QuestSlot::HasReward(const RewardRef& reward) const {
    const Ref<ProtoQuestSlot> proto = Proto();
    return proto && std::ranges::count(proto->NormalRewards, reward) > 0;
}

bool QuestSlot::IsReadyToCollect(const RewardRef& reward) const {
    const Ref<ProtoQuestProgressReward> progressReward = Current(reward);
    if (!progressReward) {
        QzLogger::LogError("QuestManager", "Cannot get ProtoData from proto id: {0}", reward.ProtoID());
        return false;
    }
    const int32_t required = Proto() ? Proto()->NumRequiredToComplete : 0;
    const FixedPointNumber completedPart =
        required ? FixedPointNumber(CompletedQuestCount()) / required : FixedPointNumber();
    return completedPart >= progressReward->RequiredPercentToCollect;
}

// Returns whether quests were added to a list that the player has already completed. The player still gets them.
bool QuestSlot::HasGrownSinceCompleted(const ListProto& list) const {
    return HasQuestLineCompleted(list) && !IsQuestLineActive(list) && list->Quests &&
           !std::ranges::all_of(*list->Quests,
                                [this](const auto& quest) { return _completedQuests.Contains(quest.ProtoID()); });
}

void QuestSlot::CheckForActiveQuests() {
    const Ref<ProtoQuestSlot> proto = Proto();
    if (!proto) return;
    if (const ListProto list = Current(proto->QuestList);
        list && (CanStartQuestLine(list) || HasGrownSinceCompleted(list)))
        if (!list->Requirements || list->Requirements->CheckRequirements(New<MetaSimContext>(MetaSim())))
            StartQuestLine(list, HasQuestLineCompleted(list) ? _completedQuests : HashSet<int32_t>());
    for (const Ref<QuestLine>& line : std::vector(_activeQuestLines)) {
        line->CheckForStartNewQuest();
        if (!line->IsEventMissing() || line->HasOpenQuest()) continue;
        line->RemoveQuests(); // all quests are claimed or cancelled
        DropLine(line);
    }
}

void QuestSlot::CleanupRemovedQuestLines() {
    RemoveLines([](const QuestLine& line) { return !line.Proto(); });
}

void QuestSlot::StartSession() {
    for (const Ref<QuestLine>& line : std::vector(_activeQuestLines)) {
        line->RemoveQuests(
            [](const QuestBase& quest) { return !quest.Proto() || (quest.HasLostRoom() && !quest.ReadyToCollect()); });
        line->StartSession();
    }
}

void QuestSlot::Reset() {
    RemoveLines([](const QuestLine&) { return true; });
    _completedQuestLines.Clear();
    _completedQuests.Clear();
    _claimedProgressLoot.Clear();
    CheckForActiveQuests();
}

} // namespace Brackwen::Sim::Quests
