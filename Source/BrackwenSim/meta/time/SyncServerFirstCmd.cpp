/*
 * Gives the simulation a new random generator seeded from the command, so that simulations
 * handling the same seed start from the same sequence of numbers.
 */
#include "BrackwenSim/meta/time/SyncServerFirstCmd.h"

#include "BrackwenSim/meta/MetaSimulation.h"
#include "BrackwenSim/meta/commands/DescribeCommand.h"
#include "QzDeferredSim/random/LCGRandomAdapter.h"

namespace Brackwen::Sim {

SIM_COMMAND(SyncServerFirstCmd, NewSeed)

Ref<Simulation> SyncServerFirstCommandHandler::Sim() const { return _simProvider->Sim(); }

void SyncServerFirstCommandHandler::Handle(SyncServerFirstCmd& command) {
    _simProvider->Sim()->SetRandom(New<LCGRandomAdapter>(New<LCGRandom>(command.NewSeed)));
}

} // namespace Brackwen::Sim
