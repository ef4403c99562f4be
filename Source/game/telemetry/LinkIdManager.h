#pragma once
// The number by which the telemetry links records that belong together: those of one moment, or of one whole flow, from
// the choice of the cards to the rewards of the round. It is a document in the player's store.
//
//     archivers->Register<LinkIdManager>(New<DefaultArchiver<LinkIdManager>>());
//     if (Ref<LinkIdManager> links; store->TryLoad<LinkIdManager>(LinkIdManager::PID(), links))
//         links->UnlockLinkId();
#include "content/Names.h"
#include "simulation/PersistenceID.h"
#include "simulation/time/SimTime.h"

namespace Brackwen::Sim::Meta {
class MetaSimulation;
}

namespace Brackwen::Sim {

class LinkIdManager final : public Object {
public:
    static const PersistenceID& PID();
    static void Describe(DescriptionOf<LinkIdManager>& type);

    int64_t GetLinkIdAsLong(const MetaSimulation& sim); // a new id, unless the last one is locked or just created
    std::string GetLinkIdAsString(const MetaSimulation& sim) { return std::to_string(GetLinkIdAsLong(sim)); }
    void LockLinkId(const MetaSimulation& sim); // creates an id, and keeps it until it's unlocked
    void UnlockLinkId();

private:
    void Generate(const MetaSimulation& sim);

    int64_t _linkId = 0;
    SimTime _timestamp; // when it was made
    bool _isLocked = false;
};

} // namespace Brackwen::Sim
