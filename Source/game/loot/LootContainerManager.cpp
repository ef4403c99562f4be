#include "game/loot/LootContainerManager.h"

#include "core/logging/QzLogger.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"

namespace Brackwen::Sim::Proto {

QZ_CONTENT(ProtoLootContainerManager, Instance("loot_container_manager"),
           QZ_KEY(RushCompleteCost, "rush_complete_cost").Required("No rush_complete_cost defined"),
           QZ_KEY(Icon, "icon").Required("No icon defined"),
           QZ_KEY(NumSlotsExp, "num_slots").Required("Must define 'num_slots' expression"))

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

void RushCompleteCostContext::Describe(DescriptionOf<RushCompleteCostContext>& type) {
    type.Base<MetaSimContext>();
    type.Field("LootSlot", &RushCompleteCostContext::LootSlot);
}

void LootContainerSlot::Describe(DescriptionOf<LootContainerSlot>& type) {
    using Self = LootContainerSlot;
    type.Base<SimObject>().Implements<ISimTimerCallbackHandler>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, CurrentLootContainer, _isStarted, _readyToCollect, _completeTime, _completeTimerID)
    QZ_EACH(QZ_PROPERTY, IsStarted, ReadyToCollect, CompleteTime, CanBeStarted, CanBeRushed)
    QZ_EACH(QZ_METHOD, GetTimeRemaining, GetCompleteMinutesRemaining)
    type.Method("GetCompleteTime", &Self::CompleteTime);
}

TimeSpan LootContainerSlot::GetTimeRemaining(SimTime now) const {
    return _completeTime <= now ? TimeSpan() : _completeTime.ToDateTime() - now.ToDateTime();
}

FixedPointNumber LootContainerSlot::GetCompleteMinutesRemaining(SimTime now) const {
    return FixedPointNumber::Divide(GetTimeRemaining(now).ticks, TimeSpan::cTicksPerMinute);
}

void LootContainerSlot::StartCooking(const Ref<ProtoLootContainer>& container) {
    const Ref<MetaSimulation> sim = MetaSim();
    const TimeSpan time = container->TimeToComplete->Evaluate(New<MetaSimContext>(sim));
    RemoveTimer(sim);
    CurrentLootContainer = container;
    _isStarted = true;
    _readyToCollect = false;
    _completeTime = sim->Now() + time;
    _completeTimerID = sim->ScheduleTimer(_completeTime, RefTo(this));
    sim->Publish(LootContainerStartEvent{RefTo(this)});
}

void LootContainerSlot::RushCooking() {
    _readyToCollect = true;
    RemoveTimer(Sim());
}

void LootContainerSlot::FinishLootContainer() {
    _isStarted = _readyToCollect = false;
    CurrentLootContainer = nullptr;
    RemoveTimer(Sim());
}

void LootContainerSlot::RemoveTimer(const Ref<Simulation>& sim) {
    if (_completeTimerID) sim->RemoveTimer(*std::exchange(_completeTimerID, std::nullopt));
}

void LootContainerSlot::OnDueTimer(const SimTimerID&, const AdvanceTarget&) {
    _completeTimerID.reset();
    _readyToCollect = true;
    Sim()->Publish(LootContainerUpdateEvent{RefTo(this)});
}

void LootContainerSlot::OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) {
    MetaSimObject::OnSimChanged(oldSim, newSim);
    if (oldSim) RemoveTimer(oldSim);
}

void LootContainerManager::Describe(DescriptionOf<LootContainerManager>& type) {
    using Self = LootContainerManager;
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _lootContainerSlots)
    QZ_EACH(QZ_PROPERTY, NumSlots, LootSlots)
    QZ_EACH(QZ_METHOD, HasOpenSlot, AnyReadyToCollect, GetSlotNearestToCompletion, GetHighestProtoReadyToCollect,
            ReadyToCollect, CanStartLootContainer, GetRushCost)
    type.Property("Sim", &Self::MetaSim);
}

Ref<ProtoLootContainerManager> LootContainerManager::Proto() const {
    const Ref<Simulation> sim = Sim();
    return sim ? sim->ProtoResolver()->GetOrDefaultByID<ProtoLootContainerManager>(
                     HardCodedProtoIDs::LootContainerManager)
               : nullptr;
}

bool LootContainerManager::AnyReadyToCollect() const {
    return std::ranges::any_of(_lootContainerSlots, [](const Slot& slot) { return slot->ReadyToCollect(); });
}

bool LootContainerManager::HasOpenSlot() const {
    return std::ranges::any_of(_lootContainerSlots, [](const Slot& slot) { return slot->CanBeStarted(); });
}

Ref<ProtoLootContainer> LootContainerManager::GetHighestProtoReadyToCollect() const {
    const auto context = New<MetaSimContext>(MetaSim());
    Ref<ProtoLootContainer> highest;
    TimeSpan longest = TimeSpan::MinValue;
    for (const Slot& slot : _lootContainerSlots) {
        const Ref<ProtoLootContainer> container = slot->CurrentLootContainer.Proto();
        TimeSpan time;
        if (!slot->ReadyToCollect() || !container || !container->TimeToComplete ||
            !container->TimeToComplete->TryEvaluate(context, time) || time <= longest)
            continue;
        highest = container;
        longest = time;
    }
    return highest;
}

LootContainerManager::Slot LootContainerManager::GetSlotNearestToCompletion() const {
    Slot nearest;
    for (const Slot& slot : _lootContainerSlots) {
        if (slot->ReadyToCollect()) return slot;
        if (slot->IsStarted() && (!nearest || slot->CompleteTime() < nearest->CompleteTime())) nearest = slot;
    }
    return nearest;
}

std::vector<SpendableAndAmount> LootContainerManager::GetRushCost(const Slot& slot) const {
    if (slot && slot->CanBeRushed())
        return Proto()->RushCompleteCost->GetCosts(New<RushCompleteCostContext>(MetaSim(), slot));
    QzLogger::LogError(LogChannel, "Only a loot container that was started and isn't ready can be rushed.");
    return {};
}

void LootContainerManager::RushLootContainer(const Slot& slot) {
    slot->RushCooking();
    Sim()->Publish(LootContainerUpdateEvent{slot});
}

void LootContainerManager::ClaimLootContainer(const Slot& slot) {
    slot->FinishLootContainer();
    Sim()->Publish(LootContainerUpdateEvent{slot});
}

void LootContainerManager::OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) {
    MetaSimObject::OnSimChanged(oldSim, newSim);
    if (newSim) AddSlots();
}

void LootContainerManager::AddSlots() {
    const Ref<ProtoLootContainerManager> proto = Proto();
    const int32_t before = NumSlots(), wanted = proto ? proto->NumSlotsExp->Evaluate(RefTo(this)) : 0;
    if (before >= wanted) return;
    while (NumSlots() < wanted) _lootContainerSlots.push_back(AddChild(New<LootContainerSlot>()));
    Publish(LootContainerSlotCountChangedEvent{before, wanted});
}

} // namespace Brackwen::Sim::Meta
