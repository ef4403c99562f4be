#pragma once
// The base class of the commands for a player's actions in a round. They are applied to the player's simulation, both
// on the phone and at the room's host. They are implemented like all other commands (SimCommand.h), with their content
// under "zidor_sim_commands":
//
//     QZ_COMMAND(ExitGameCmd, "zidor_sim_commands.exit_game")
//     void ExitGameCmd::Apply(ZidorSim& sim) const { sim.ExitGame(); }
//
// The commands themselves check nothing. The requirements in the content determine what a player may do.
#include "game/commands/SimCommand.h"
#include "game/zidor/Names.h"
#include "simulation/time/SimTime.h"

namespace Brackwen::Sim {
extern template class CommandContext<ZidorSim>;
extern template class CommandOn<ZidorSim>;
} // namespace Brackwen::Sim

namespace Vintrel::Sim::ZidorSim {

class ZidorSimCommand : public CommandOn<ZidorSim> {
public:
    static void Describe(DescriptionOf<ZidorSimCommand>& type);
    static void DescribeBase(TypeDescription& type) { type.Base<ZidorSimCommand>(); }

    SimTime CommandTime; // when the player's own simulation applied the command
};

} // namespace Vintrel::Sim::ZidorSim
