#include "game/DCCSyncCmd.h"

#include "game/MetaSimulation.h"
#include "game/loot/LootContainers.h"
#include "game/powerups/PowerupInventory.h"
#include "game/resources/ResourceInventory.h"

namespace DCC::Shared {

QZ_COMMAND(DCCSyncCmd, "meta_sim_commands.dcc_sync", VersionHash, SegmentedInfo)
void DCCSyncCmd::Apply(MetaSimulation& sim) const {
    sim.DynamicDataHash = VersionHash;
    sim.SegmentedInfo = SegmentedInfo.substr(0, cMaxSegmentedInfoSize);
    sim.Resources()->InitializeIndex();
    sim.Powerups()->InitializeIndex();
    sim.LootContainerInventory()->InitializeIndex();
    PublishGlobal(sim.EventDispatcher(), DCCUpdateLocalEvent{VersionHash});
}

} // namespace DCC::Shared
