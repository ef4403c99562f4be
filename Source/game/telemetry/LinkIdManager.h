#pragma once
// Creates the ids that link related telemetry records: those of the same moment, or of one flow, such as a round from
// the card selection to the rewards. The current id is saved in one of the player's documents.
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

    int64_t GetLinkIdAsLong(const MetaSimulation& sim); // new id, unless the last one is locked or was just created
    std::string GetLinkIdAsString(const MetaSimulation& sim) { return std::to_string(GetLinkIdAsLong(sim)); }
    void LockLinkId(const MetaSimulation& sim); // creates an id, and keeps it until UnlockLinkId()
    void UnlockLinkId();

private:
    void Generate(const MetaSimulation& sim);

    int64_t _linkId = 0;
    SimTime _timestamp; // when the id was created
    bool _isLocked = false;
};

} // namespace Brackwen::Sim
