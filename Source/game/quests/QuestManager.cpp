#include "game/quests/QuestManager.h"

#include "core/logging/QzLogger.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/commands/SimCommandHandlerBackedByProto.h"
#include "game/downloads/DCCUpdateLocalEvent.h"
#include "game/liveevents/ScheduledEvent.h"
#include "game/quests/QuestEvents.h"
#include "game/quests/QuestFulfillment.h"
#include "game/stats/StatTracker.h"
#include "game/time/CalendarEvents.h"

#include <algorithm>

namespace Brackwen::Sim::Quests {

namespace IDs = HardCodedProtoIDs;

static constexpr std::string_view cLogChannel = "QuestManager";

QZ_RECORD(QuestSlotUpdateEvent, QuestSlot)
QZ_RECORD(RefreshQuestsEvent)

void QuestManager::Describe(DescriptionOf<QuestManager>& type) {
    using Self = QuestManager;
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _questSlots, _shouldCheckActiveQuests)
    QZ_EACH(QZ_PROPERTY, GetTotalClaimableQuestCount, GetDailyQuestSlot, GetWeeklyQuestSlot, GetAchievementQuestSlot,
            GetEventQuestSlot, GetActiveQuestSlots, QuestSlots, ActiveQuests, CompletedQuestLines)
    QZ_EACH(QZ_METHOD, GetQuestSlot, IsQuestReadyToCollect, CanClaim, IsQuestLineCompleted, GetQuests, GetQuestData)
    type.Method("IsReadyToCollect", &Self::IsQuestReadyToCollect); // alias
    type.Method("GetQuestSlot", &Self::SlotOf, {"category"});
    type.Method("GetQuests", &Self::QuestsOf, {"category"});
    type.Method("IsQuestLineCompleted", &Self::IsLineCompleted, {"questList", "category"});
}

void QuestManager::Listen(SimSubscriber& events) {
    const Ref<DirectEventDispatcher> dispatcher = EventDispatcher();
    const auto requestCheck = [this] { _shouldCheckActiveQuests = true; };
    const auto checkIfRequested = [this] { CheckForActiveQuests(); };
    QuestFulfillment::SubscribeToQuestUpdates(events, dispatcher, requestCheck);
    events.SubscribeGlobal(dispatcher, [=](const QuestUpdateEvent&) { requestCheck(); });
    events.SubscribeGlobal(dispatcher, [=](const ScheduledEventStartedEvent&) { requestCheck(); });
    events.SubscribeGlobal(dispatcher, [=](const Simulation::ProcessingCompleteEvent&) { checkIfRequested(); });
    events.SubscribeGlobal(dispatcher, [=](const SimCommandCompleteEvent&) { checkIfRequested(); });
    events.SubscribeGlobal(dispatcher, [this](const NewDayEvent&) {
        ResetProgress(ProtoStat::ResetFrequency::Daily);
        RefreshDailyQuests();
    });
    events.SubscribeGlobal(dispatcher, [this](const NewWeekEvent&) {
        ResetProgress(ProtoStat::ResetFrequency::Weekly);
        RefreshWeeklyQuests();
    });
    events.SubscribeGlobal(dispatcher, [this](const DCC::Shared::DCCUpdateLocalEvent&) { OnDCCUpdate(); });
}

void QuestManager::CheckForActiveQuests() {
    if (!_shouldCheckActiveQuests) return;
    UpdateQuestSlots();
    _shouldCheckActiveQuests = false;
}

void QuestManager::UpdateQuestSlots() {
    const Ref<MetaSimulation> sim = MetaSim();
    const auto protos = sim->ProtoResolver()->GetOrDefaultByID<ProtoCollection<ProtoQuestSlot>>(IDs::QuestSlot);
    if (protos)
        for (const Ref<ProtoQuestSlot>& proto : *protos) {
            if (_questSlots.Contains(proto->ProtoID())) continue;
            if (proto->Requirements && !proto->Requirements->CheckRequirements(New<MetaSimContext>(sim))) continue;
            _questSlots.Add(proto->ProtoID(), AddChild(New<QuestSlot>(proto)));
        }
    for (const Slot& slot : QuestSlots()) slot->CheckForActiveQuests();
}

void QuestManager::StartSession() {
    for (const Slot& slot : QuestSlots()) slot->CleanupRemovedQuestLines();
    UpdateQuestSlots();
    for (const Slot& slot : QuestSlots()) slot->StartSession();
}

// Must be called before the slots are reset. Otherwise, new quests would start with the old progress.
void QuestManager::ResetProgress(ProtoStat::ResetFrequency frequency) {
    MetaSim()->Stats()->Reset(frequency);
    for (const QuestData& entry : ActiveQuests())
        if (const auto quest = entry.Quest.As<QuestFulfillment>()) quest->ResetProgress(frequency);
}

void QuestManager::RefreshDailyQuests() {
    const Slot slot = FirstSlotOf(Category::Daily);
    if (!slot) return;
    slot->Reset();
    MetaSim()->Publish(RefreshQuestsEvent());
}
void QuestManager::RefreshWeeklyQuests() {
    if (const Slot slot = FirstSlotOf(Category::Weekly)) slot->Reset();
}

void QuestManager::OnDCCUpdate() {
    UpdateQuestSlots();
    _shouldCheckActiveQuests = false;
    for (const QuestData& entry : ActiveQuests()) entry.Quest->OnProtoUpdated();
}

std::vector<QuestManager::Slot> QuestManager::QuestSlots() const {
    std::vector<Slot> slots;
    for (const auto& [protoID, slot] : _questSlots)
        if (slot->Proto()) slots.push_back(slot); // null if a patch removed the slot
    return slots;
}

std::vector<QuestManager::Slot> QuestManager::GetActiveQuestSlots() const {
    std::vector<Slot> slots = QuestSlots();
    std::erase_if(slots, [](const Slot& slot) {
        const Ref<ProtoQuestSlot> proto = slot->Proto();
        return !proto || !proto->Show;
    });
    return slots;
}

QuestManager::Slot QuestManager::FirstSlotOf(Category category) const {
    for (const auto& [protoID, slot] : _questSlots)
        if (const auto proto = slot->Proto(); proto && proto->Category == category) return slot;
    return {};
}

QuestManager::Slot QuestManager::GetQuestSlot(Category category) const {
    static constexpr int32_t cSlots[] = {IDs::DailyQuestSlot, IDs::WeeklyQuestSlot, IDs::AchievementQuestSlot,
                                         IDs::EventQuestSlot, IDs::CasinoAdvancementQuestSlot};
    if (static_cast<size_t>(category) >= std::size(cSlots)) {
        QzLogger::LogError("Quests", "Unsupported quest slot category requested. {0}", category);
        return {};
    }
    const Slot* slot = _questSlots.Find(cSlots[static_cast<size_t>(category)]);
    return slot ? *slot : nullptr;
}

QuestManager::Slot QuestManager::FindSlot(const Ref<QuestBase>& quest) const {
    for (const auto& [protoID, slot] : _questSlots)
        if (slot->HasActiveQuest(quest)) return slot;
    return {};
}

std::vector<QuestData> QuestManager::ActiveQuests() const {
    std::vector<QuestData> quests;
    for (const auto& [protoID, slot] : _questSlots) std::ranges::copy(slot->ActiveQuests(), std::back_inserter(quests));
    return quests;
}

std::vector<Ref<QuestBase>> QuestManager::GetQuests(Category category) const {
    std::vector<Ref<QuestBase>> quests;
    const Slot slot = GetQuestSlot(category);
    if (!slot) return quests;
    for (const QuestData& entry : slot->ActiveQuests()) {
        const Ref<ProtoQuest> proto = entry.Quest->Proto();
        if (entry.State == QuestState::Active && proto && proto->Category == category &&
            proto->CheckQuestRequirements(MetaSim(), nullptr))
            quests.push_back(entry.Quest);
    }
    return quests;
}

std::optional<QuestData> QuestManager::GetQuestData(const Ref<ProtoQuest>& quest) const {
    for (QuestData& entry : ActiveQuests())
        if (entry.Quest->IsOf(quest)) return std::move(entry);
    return {};
}

bool QuestManager::IsQuestReadyToCollect(const Ref<ProtoQuest>& quest) const {
    const std::optional<QuestData> entry = GetQuestData(quest);
    return entry && entry->IsReadyToCollect();
}

bool QuestManager::CanClaim(const Ref<QuestBase>& quest) const {
    const Slot slot = quest ? FindSlot(quest) : nullptr;
    return slot && slot->HasUnClaimedActiveQuest(quest) && quest->ReadyToCollect();
}

int32_t QuestManager::GetTotalClaimableQuestCount() const {
    int32_t count = 0;
    for (const Slot& slot : GetActiveQuestSlots()) count += slot->ClaimableQuestCount();
    return count;
}

Ref<QuestLine> QuestManager::StartQuestLine(const Ref<ProtoQuestList>& list, Category category) {
    const Slot slot = GetQuestSlot(category);
    if (!slot) return {};
    if (slot->CanStartQuestLine(list)) return slot->StartQuestLine(list);
    QzLogger::LogWarning(cLogChannel, "Failed to start quest line {0} ({1}).", list->ProtoName(), category);
    return {};
}

bool QuestManager::IsQuestLineCompleted(const Ref<ProtoQuestList>& list, Category category) const {
    if (const Slot slot = GetQuestSlot(category)) return slot->HasQuestLineCompleted(list);
    QzLogger::LogWarning(cLogChannel, "No quest slot found for category {0}", category);
    return false;
}

HashSet<int32_t> QuestManager::CompletedQuestLines() const {
    HashSet<int32_t> lines;
    for (const auto& [protoID, slot] : _questSlots)
        for (const int32_t line : slot->CompletedQuestLines()) lines.Add(line);
    return lines;
}

void QuestManager::CompleteQuest(const Ref<QuestBase>& quest) {
    if (const Slot slot = FindSlot(quest)) slot->CompleteQuest(quest);
}

void QuestManager::RemoveQuest(const Ref<QuestBase>& quest) {
    const Slot slot = FindSlot(quest);
    if (slot && slot->RemoveQuest(quest)) MetaSim()->Publish(QuestSlotUpdateEvent{slot});
}

} // namespace Brackwen::Sim::Quests
