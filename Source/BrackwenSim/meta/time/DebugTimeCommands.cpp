/*
 * Handles two debug commands about time, neither of which changes a clock here. Setting the scale
 * yields an additional SyncTimeScaleCmd, whose own handler changes the stored time provider. Fast
 * forward just publishes an event with the wanted span and the simulation's current time, and
 * leaves the rest to its listeners.
 */
#include "BrackwenSim/meta/time/DebugTimeCommands.h"

#include "BrackwenSim/meta/MetaSimulation.h"
#include "BrackwenSim/meta/commands/DescribeCommand.h"
#include "BrackwenSim/meta/commands/SimCommandHandlerBackedByProto.h"
#include "BrackwenSim/meta/time/SyncTimeScaleCmd.h"
#include "QzDeferredSim/persistency/IPersistencyStore.h"
#include "QzDeferredSim/time/ScaledTimeProvider.h"
#include "core/events/Publish.h"

namespace Brackwen::Sim::Meta::Commands {

SIM_COMMAND(DEBUG_SynchronizeTimeScaleCmd, Scale, DebugOffset)
SIM_COMMAND(DEBUG_FastForwardCmd, TimeSpan)
QZ_RECORD(FastForwardEvent, TimeSpan, Now)

namespace {

// The command that comes along does it.
class SynchronizeTimeScaleHandler final
    : public SimCommandHandlerBackedByProto<MetaSimulation, DEBUG_SynchronizeTimeScaleCmd> {
public:
    SynchronizeTimeScaleHandler(const SimCommandServices& services, Ref<Proto::ProtoSimCommand> proto)
        : SimCommandHandlerBackedByProto(services, std::move(proto)), _store(services.PersistencyStore) {}

    std::vector<Ref<ISimCommand>> GenerateSyncCommands(const ISimCommand& command) override {
        // The base's commands are kept and stay in front; the one for the time scale follows them.
        std::vector<Ref<ISimCommand>> commands = SimCommandHandlerBackedByProto::GenerateSyncCommands(command);
        const Ref<DEBUG_SynchronizeTimeScaleCmd> wanted = Typed(command);
        // Read-only is enough, since the clock is just asked for the time; the change is made
        // where the sync command is handled.
        const auto time = _store->Load<ScaledTimeProvider>(ScaledTimeProvider::PID(), PersistentLoadOp::ReadOnly);
        // The start is given in unscaled time, which doesn't depend on the scale being replaced. A
        // zero offset or scale is passed on as it is and leaves that setting alone.
        commands.push_back(New<SyncTimeScaleCmd>(time->UnscaledCoordinatedNow(), wanted->DebugOffset, wanted->Scale));
        return commands;
    }

protected:
    void ApplySimConsequences(Context&) override {}

private:
    Ref<IPersistencyStore> _store;
};

void FastForward(MetaSimulation& sim, const DEBUG_FastForwardCmd& command) {
    PublishGlobal(sim.EventDispatcher(), FastForwardEvent{command.TimeSpan, sim.Now()});
}

} // namespace

void RegisterDebugTimeCommands() {
    SimCommandHandlers::Register(
        {SimCommandHandlerInfo::Of<SynchronizeTimeScaleHandler>("meta_sim_commands.DEBUG_synchronize_time_scale"),
         HandledBy("meta_sim_commands.DEBUG_fast_forward", &FastForward)});
}

} // namespace Brackwen::Sim::Meta::Commands
