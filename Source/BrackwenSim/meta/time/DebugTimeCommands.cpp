#include "BrackwenSim/meta/time/DebugTimeCommands.h"

#include "BrackwenSim/meta/commands/DescribeCommand.h"
#include "BrackwenSim/meta/time/SyncTimeScaleCmd.h"
#include "QzDeferredSim/persistency/IPersistencyStore.h"
#include "QzDeferredSim/time/ScaledTimeProvider.h"
#include "core/events/Publish.h"

namespace Brackwen::Sim {

SIM_COMMAND(DEBUG_SynchronizeTimeScaleCmd, Scale, DebugOffset)
SIM_COMMAND(DEBUG_FastForwardCmd, TimeSpan)
QZ_RECORD(FastForwardEvent, TimeSpan, Now)

std::vector<Ref<ISimCommand>>
DEBUG_SynchronizeTimeScaleCommandHandler::GenerateSyncCommands(const ISimCommand& command) {
    std::vector<Ref<ISimCommand>> commands = SimCommandHandlerBackedByProto::GenerateSyncCommands(command);
    const auto& wanted = dynamic_cast<const DEBUG_SynchronizeTimeScaleCmd&>(command);
    const auto time = _store->Load<ScaledTimeProvider>(ScaledTimeProvider::PID(), PersistentLoadOp::ReadOnly);
    commands.push_back(New<SyncTimeScaleCmd>(time->UnscaledCoordinatedNow(), wanted.DebugOffset, wanted.Scale));
    return commands;
}

void DEBUG_FastForwardSimCommandHandler::ApplySimConsequences(Context& context) {
    const Ref<MetaSimulation> sim = context.Sim();
    PublishGlobal(sim->EventDispatcher(), FastForwardEvent{context.Command->TimeSpan, sim->Now()});
}

} // namespace Brackwen::Sim
