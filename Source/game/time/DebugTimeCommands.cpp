#include "game/time/DebugTimeCommands.h"

#include "core/events/Publish.h"
#include "game/MetaSimulation.h"
#include "game/time/SyncTimeScaleCmd.h"
#include "simulation/persistency/IPersistencyStore.h"
#include "simulation/time/ScaledTimeProvider.h"

namespace Brackwen::Sim::Meta::Commands {

QZ_RECORD(FastForwardEvent, TimeSpan, Now)

QZ_COMMAND(DEBUG_SynchronizeTimeScaleCmd, "meta_sim_commands.DEBUG_synchronize_time_scale", Scale, DebugOffset)
std::vector<Ref<ISimCommand>> DEBUG_SynchronizeTimeScaleCmd::GenerateSyncCommands(const Ref<Simulation>& sim) const {
    std::vector<Ref<ISimCommand>> commands = MetaCommand::GenerateSyncCommands(sim);
    const Ref<IPersistencyStore> store = sim.Cast<MetaSimulation>()->PersistencyStore();
    const auto time = store->Load<ScaledTimeProvider>(ScaledTimeProvider::PID(), PersistentLoadOp::ReadOnly);
    commands.push_back(New<SyncTimeScaleCmd>(time->UnscaledCoordinatedNow(), DebugOffset, Scale));
    return commands;
}

QZ_COMMAND(DEBUG_FastForwardCmd, "meta_sim_commands.DEBUG_fast_forward", TimeSpan)
void DEBUG_FastForwardCmd::Apply(MetaSimulation& sim) const {
    PublishGlobal(sim.EventDispatcher(), FastForwardEvent{TimeSpan, sim.Now()});
}

} // namespace Brackwen::Sim::Meta::Commands
