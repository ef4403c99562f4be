/*
 * Makes meta simulations, either a bare one or one filled for a new game. The second starts from
 * the first, then gets its random source, version and data hashes, and last the player's state,
 * whose parts depend on the order in which they are set.
 */
#include "BrackwenSim/meta/MetaSimBuilder.h"

#include "BrackwenSim/content/HardCodedProtoIDs.h"
#include "BrackwenSim/meta/EventDomains.h"
#include "BrackwenSim/meta/player/Player.h"
#include "BrackwenSim/meta/player/PortraitItems.h"
#include "BrackwenSim/meta/resources/ResourceInventory.h"
#include "BrackwenSim/meta/stats/StatTracker.h"
#include "QzDeferredSim/content/IProtoResolver.h"
#include "QzDeferredSim/random/LCGRandomAdapter.h"

namespace Brackwen::Sim::Meta {

namespace IDs = Proto::HardCodedProtoIDs;

// Leaves the random source, player, stats and resources unset; CreateNew() fills them in.
Ref<MetaSimulation> MetaSimBuilder::Create() const {
    return New<MetaSimulation>(SimEventDomains::Meta()->Dispatcher(), _protoResolver, _simTimePolicy, _host);
}

Ref<MetaSimulation> MetaSimBuilder::CreateNew(const NewGameOptions& options) const {
    const Ref<MetaSimulation> sim = Create();
    // Set before any part is made; the same seed gives the same sequence of draws.
    sim->SetRandom(New<LCGRandomAdapter>(New<LCGRandom>(options.Seed)));
    sim->SetVersion(MetaSimulation::CurrentVersion);
    sim->SetStaticDataHash(options.StaticDataHash);
    sim->SetDynamicDataHash(options.DynamicDataHash);

    // In the order in which they get their ids.
    sim->SetPlayer(New<Player>(options.QzID));
    const Ref<IProtoResolver> content = sim->ProtoResolver();
    sim->SetStats(New<StatTracker>(*content));
    sim->SetResources(
        New<ResourceInventory>(content->GetByID<ResourceInventory::Protos>(IDs::Resources::CollectionID)));
    sim->Resources()->InitializeIndex();
    sim->SetPortraitItems(New<PortraitItemInventory>());

    // Waits until every part is set, so limits are evaluated against the whole simulation.
    for (const auto& [protoID, resource] : *sim->Resources()) resource->EvaluateLimits();
    return sim;
}

} // namespace Brackwen::Sim::Meta
