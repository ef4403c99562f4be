#include "game/time/SyncServerFirstCmd.h"

#include "game/MetaSimulation.h"
#include "game/commands/DescribeCommand.h"
#include "simulation/random/LCGRandomAdapter.h"

namespace Brackwen::Sim {

QZ_SIM_COMMAND(SyncServerFirstCmd, NewSeed)

Ref<Simulation> SyncServerFirstCommandHandler::Sim() const { return _simProvider->Sim(); }

void SyncServerFirstCommandHandler::Handle(SyncServerFirstCmd& command) {
    _simProvider->Sim()->SetRandom(New<LCGRandomAdapter>(New<LCGRandom>(command.NewSeed)));
}

} // namespace Brackwen::Sim
