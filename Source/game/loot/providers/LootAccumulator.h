#pragma once
// Gives the player the loot that comes with time. It holds the providers that content lists, wakes up when one of them
// is due, and passes their loot to the handlers. Only one handler gets a resource: the last one added that names it, or
// else the last one for its type.
//
//     "misc": {"meta_sim": {"loot_providers": ["loot_providers.chip_drip"], "loot_handlers": ["loot_handlers.all"]}}
//
//     sim->LootAccumulator()->AddHandler(store);             // besides those of the content
//     sim->TimeTillResourceRefill(chips);                    // what screens show of it
#include "game/loot/providers/AggregateLootProvider.h"
#include "game/loot/providers/LootHandler.h"

namespace DCC::Shared {
struct DCCUpdateLocalEvent;
}

namespace Brackwen::Sim {

class LootAccumulator final : public MetaSimObject, public ISimTimerCallbackHandler {
public:
    struct LootAccumulatorTickedEvent { // for each loot that a handler got
        Ref<Sim::LootAccumulator> LootAccumulator;
    };

    static void Describe(DescriptionOf<LootAccumulator>& type);

    const Ref<AggregateLootProvider>& LootProvider() const noexcept { return _lootProvider; }
    bool Running() const noexcept { return _timerID.has_value(); }
    std::optional<DateTime> NextUpdateOf(int32_t protoID) const; // asks the first provider that gives this content

    // Updates the providers and handlers to those that the content lists now. Called at the start of a session. New
    // providers begin at `sessionNow`; the others continue.
    void UpdateLootProviders(DateTime sessionNow);

    // A handler has to belong to the player's simulation before it is added. False if there was nothing to add or
    // remove.
    bool AddHandler(const Ref<ILootHandler>& handler);
    bool RemoveHandler(const Ref<ILootHandler>& handler);
    void UpdateTimer(); // after the providers or their modifiers changed

    void OnDueTimer(const SimTimerID& dueTimer, const AdvanceTarget& target) override;

protected:
    void Listen(SimSubscriber& events) override;
    void OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) override;

private:
    void OnContentChanged(const DCC::Shared::DCCUpdateLocalEvent&) { UpdateTimer(); }
    void Collect(DateTime now);
    Ref<ILootHandler> HandlerOf(const LootKey& key) const; // null if there is none

    Ref<AggregateLootProvider> _lootProvider;
    Dictionary<ProtoRef<ProtoLootProvider>, Ref<Meta::LootProvider>> _activeLootProviders;
    Dictionary<ProtoRef<ProtoLootHandler>, Ref<ClaimLootHandler>> _activeLootHandlers;
    std::vector<Ref<ILootHandler>> _handlers;
    std::optional<SimTimerID> _timerID;
};

} // namespace Brackwen::Sim
