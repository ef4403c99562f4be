#pragma once
// The slots in which the player opens loot containers over time. A container that was started is ready when its time
// has passed, or when it was rushed for a price. Once it is claimed, its slot is free again.
//
//     "loot_container_manager": {"icon": "chest", "num_slots": "Sim.Player.Level < 10 ? 2 : 4",
//         "rush_complete_cost": [{"spendable": "Sim.Resources[@p{resources.gold}]",
//                                 "amount": "LootSlot.GetCompleteMinutesRemaining(Sim.Now) / 10"}]}
//
//     LootContainerManager& manager = *sim->LootContainerManager();
//     manager.LootSlots()[0]->StartCooking(goldenChest);
//     if (slot->CanBeRushed()) Pay(manager.GetRushCost(slot));
#include "game/MetaSimContext.h"
#include "game/MetaSimObject.h"
#include "game/loot/LootContainers.h"
#include "game/resources/ProtoCosts.h"

namespace Brackwen::Sim::Meta {

class LootContainerManager;
class LootContainerSlot;

class RushCompleteCostContext final : public MetaSimContext {
public:
    explicit RushCompleteCostContext(Ref<MetaSimulation> sim = {}, Ref<LootContainerSlot> slot = {})
        : MetaSimContext(std::move(sim)), LootSlot(std::move(slot)) {}
    static void Describe(DescriptionOf<RushCompleteCostContext>& type);

    Ref<LootContainerSlot> LootSlot;
};

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Proto {

class ProtoLootContainerManager final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoLootContainerManager>& type);

    Ref<ProtoCosts<RushCompleteCostContext>> RushCompleteCost;
    std::string Icon;
    Ref<Express::CompiledExpression<LootContainerManager, int32_t>> NumSlotsExp;
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

class LootContainerSlot final : public MetaSimObject, public ISimTimerCallbackHandler {
public:
    static void Describe(DescriptionOf<LootContainerSlot>& type);

    bool IsStarted() const noexcept { return _isStarted; }
    bool ReadyToCollect() const noexcept { return _readyToCollect; }
    bool CanBeStarted() const noexcept { return !_isStarted; }
    bool CanBeRushed() const noexcept { return _isStarted && !_readyToCollect; }
    SimTime CompleteTime() const noexcept { return _completeTime; }
    TimeSpan GetTimeRemaining(SimTime now) const;
    FixedPointNumber GetCompleteMinutesRemaining(SimTime now) const;

    void StartCooking(const Ref<ProtoLootContainer>& container);
    void RushCooking();
    void FinishLootContainer();
    void OnDueTimer(const SimTimerID& dueTimer, const AdvanceTarget& target) override;

    ProtoRef<ProtoLootContainer> CurrentLootContainer; // null in a free slot

protected:
    void OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) override;

private:
    void RemoveTimer(const Ref<Simulation>& sim);

    bool _isStarted = false, _readyToCollect = false;
    SimTime _completeTime;
    std::optional<SimTimerID> _completeTimerID;
};

struct LootContainerStartEvent {
    Ref<LootContainerSlot> LootSlot;
};
struct LootContainerUpdateEvent { // the container is ready, or the slot is free
    Ref<LootContainerSlot> LootSlot;
};
struct LootContainerSlotCountChangedEvent {
    int32_t OldSlotCount = 0, NewSlotCount = 0;
};

class LootContainerManager final : public MetaSimObject {
public:
    static constexpr std::string_view LogChannel = "LootContainerManager";
    using Slot = Ref<LootContainerSlot>;

    static void Describe(DescriptionOf<LootContainerManager>& type);

    Ref<ProtoLootContainerManager> Proto() const; // null without content
    int32_t NumSlots() const noexcept { return static_cast<int32_t>(_lootContainerSlots.size()); }
    const std::vector<Slot>& LootSlots() const noexcept { return _lootContainerSlots; }

    bool ReadyToCollect(const Slot& slot) const { return slot && slot->ReadyToCollect(); }
    bool CanStartLootContainer(const Slot& slot) const { return slot && slot->CanBeStarted(); }
    bool AnyReadyToCollect() const;
    bool HasOpenSlot() const;
    // The container that took longest, among those that are ready.
    Ref<ProtoLootContainer> GetHighestProtoReadyToCollect() const;
    Slot GetSlotNearestToCompletion() const; // one that is ready, or else the one that will be ready next
    std::vector<SpendableAndAmount> GetRushCost(const Slot& slot) const;

    void RushLootContainer(const Slot& slot);
    void ClaimLootContainer(const Slot& slot);
    void StartSession() { AddSlots(); }

protected:
    void OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) override;

private:
    void AddSlots(); // adds slots up to the number in the content; never removes any

    std::vector<Slot> _lootContainerSlots;
};

} // namespace Brackwen::Sim::Meta
