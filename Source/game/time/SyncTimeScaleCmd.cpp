#include "game/time/SyncTimeScaleCmd.h"

#include "game/commands/DescribeCommand.h"
#include "simulation/persistency/IPersistencyStore.h"
#include "simulation/time/ScaledTimeProvider.h"

namespace Brackwen::Sim {

QZ_SIM_COMMAND(SyncTimeScaleCmd, CoordinatedStartTime, DebugOffset, Scale)

void SyncTimeScaleCommandHandler::Handle(SyncTimeScaleCmd& command) {
    const auto provider = _store->Load<ScaledTimeProvider>(ScaledTimeProvider::PID());
    if (command.DebugOffset != TimeSpan()) provider->DebugOffset = command.DebugOffset;
    if (command.Scale != FixedPointNumber()) provider->ApplyScale(command.CoordinatedStartTime, command.Scale);
}

} // namespace Brackwen::Sim
