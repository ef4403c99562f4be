#pragma once
// Gives the player loot over time. The accumulator owns the loot providers listed in the content, collects from them
// when one is due, and passes the loot to the handlers. Each item goes to only one handler: the most recently added
// handler that names the item, or else the most recently added handler for its type.
//
//     "misc": {"meta_sim": {"loot_providers": ["loot_providers.chip_drip"], "loot_handlers": ["loot_handlers.all"]}}
//
//     sim->LootAccumulator()->AddHandler(store);             // in addition to the handlers in the content
//     sim->TimeTillResourceRefill(chips);                    // for countdowns on screens
#include "game/loot/providers/AggregateLootProvider.h"
#include "game/loot/providers/LootHandler.h"

namespace DCC::Shared {
struct DCCUpdateLocalEvent;
}

namespace Brackwen::Sim {

class LootAccumulator final : public MetaSimObject, public ISimTimerCallbackHandler {
public:
    struct LootAccumulatorTickedEvent { // published after a handler has received loot
        Ref<Sim::LootAccumulator> LootAccumulator;
    };

    static void Describe(DescriptionOf<LootAccumulator>& type);

    const Ref<AggregateLootProvider>& LootProvider() const noexcept { return _lootProvider; }
    bool Running() const noexcept { return _timerID.has_value(); }
    std::optional<DateTime> NextUpdateOf(int32_t protoID) const; // next payout of the first provider of this loot

    // Synchronizes the providers and handlers with the current content. Called at the start of each session. New
    // providers start at `sessionNow`; existing ones continue.
    void UpdateLootProviders(DateTime sessionNow);

    // A handler must be part of the player's simulation before it is added. Both functions return false if there was
    // nothing to add or remove.
    bool AddHandler(const Ref<ILootHandler>& handler);
    bool RemoveHandler(const Ref<ILootHandler>& handler);
    void UpdateTimer(); // call this after changing the providers or their modifiers

    void OnDueTimer(const SimTimerID& dueTimer, const AdvanceTarget& target) override;

protected:
    void Listen(SimSubscriber& events) override;
    void OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) override;

private:
    void OnContentChanged(const DCC::Shared::DCCUpdateLocalEvent&) { UpdateTimer(); }
    void Collect(DateTime now);
    Ref<ILootHandler> HandlerOf(const LootKey& key) const; // null if no handler takes the loot

    Ref<AggregateLootProvider> _lootProvider;
    Dictionary<ProtoRef<ProtoLootProvider>, Ref<Meta::LootProvider>> _activeLootProviders;
    Dictionary<ProtoRef<ProtoLootHandler>, Ref<ClaimLootHandler>> _activeLootHandlers;
    std::vector<Ref<ILootHandler>> _handlers;
    std::optional<SimTimerID> _timerID;
};

} // namespace Brackwen::Sim
