/*
 * Brings the simulation in line with newly synced content and registers the command that asks for
 * it.
 */
#include "BrackwenSim/meta/content/ContentCommands.h"

#include "BrackwenSim/DCC/DCCSyncCmd.h"
#include "BrackwenSim/meta/MetaSimulation.h"
#include "BrackwenSim/meta/commands/SimCommandHandlerBackedByProto.h"
#include "BrackwenSim/meta/resources/ResourceInventory.h"
#include "core/events/Publish.h"

namespace Brackwen::Sim {

static void SyncContent(MetaSimulation& sim, const DCC::Shared::DCCSyncCmd& command) {
    sim.SetDynamicDataHash(command.VersionHash);
    sim.SetSegmentedInfo(command.SegmentedInfo);
    sim.Resources()->InitializeIndex();
    // Goes out last, so that whoever listens finds the hash, the segment info and the resource
    // index already renewed.
    PublishGlobal(sim.EventDispatcher(), DCC::Shared::DCCUpdateLocalEvent{command.VersionHash});
}

void RegisterContentCommands() {
    SimCommandHandlers::Register({HandledBy("meta_sim_commands.dcc_sync", &SyncContent)});
}

} // namespace Brackwen::Sim
