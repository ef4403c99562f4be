/*
 * Changes the stored time provider as a sync command says, treating zero values as no change.
 */
#include "BrackwenSim/meta/time/SyncTimeScaleCmd.h"

#include "BrackwenSim/meta/commands/DescribeCommand.h"
#include "QzDeferredSim/persistency/IPersistencyStore.h"
#include "QzDeferredSim/time/ScaledTimeProvider.h"

namespace Brackwen::Sim {

SIM_COMMAND(SyncTimeScaleCmd, CoordinatedStartTime, DebugOffset, Scale)

void SyncTimeScaleCommandHandler::Handle(SyncTimeScaleCmd& command) {
    const auto provider = _store->Load<ScaledTimeProvider>(ScaledTimeProvider::PID());
    // The offset comes first, so ApplyScale already works with the new one. Scale 2 with offset 0
    // changes the speed alone.
    if (command.DebugOffset != TimeSpan()) provider->DebugOffset = command.DebugOffset;
    if (command.Scale != FixedPointNumber()) provider->ApplyScale(command.CoordinatedStartTime, command.Scale);
}

} // namespace Brackwen::Sim
