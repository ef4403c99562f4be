#pragma once
// Manages the slots in which the player opens loot containers over time. A started container is ready when its time has
// elapsed, or when the player has paid to rush it. Claiming the container frees its slot.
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
struct LootContainerUpdateEvent { // published when the container is ready or the slot becomes free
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

    Ref<ProtoLootContainerManager> Proto() const; // null if the content doesn't define it
    int32_t NumSlots() const noexcept { return static_cast<int32_t>(_lootContainerSlots.size()); }
    const std::vector<Slot>& LootSlots() const noexcept { return _lootContainerSlots; }

    bool ReadyToCollect(const Slot& slot) const { return slot && slot->ReadyToCollect(); }
    bool CanStartLootContainer(const Slot& slot) const { return slot && slot->CanBeStarted(); }
    bool AnyReadyToCollect() const;
    bool HasOpenSlot() const;
    // Returns the container with the longest opening time among those that are ready, or null if none is.
    Ref<ProtoLootContainer> GetHighestProtoReadyToCollect() const;
    Slot GetSlotNearestToCompletion() const; // a ready slot, or else the next slot to become ready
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
