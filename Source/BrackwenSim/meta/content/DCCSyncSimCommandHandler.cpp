/*
 * Applies a content sync to the simulation, storing the hash and segment info before the event
 * tells listeners to look at them.
 */
#include "BrackwenSim/meta/content/DCCSyncSimCommandHandler.h"

#include "core/events/Publish.h"

namespace DCC::Shared {

void DCCSyncSimCommandHandler::ApplySimConsequences(Context& context) {
    const Ref<MetaSimulation> sim = context.Sim();
    sim->SetDynamicDataHash(context.Command->VersionHash);
    sim->SetSegmentedInfo(context.Command->SegmentedInfo);
    PublishGlobal(sim->EventDispatcher(), DCCUpdateLocalEvent{context.Command->VersionHash});
}

} // namespace DCC::Shared
