#pragma once
// The base of all commands of a player in a round. They are applied to the player's simulation, both on the phone and
// by the room's host. These commands are written like all others (SimCommand.h), with content below
// "zidor_sim_commands":
//
//     QZ_COMMAND(ExitGameCmd, "zidor_sim_commands.exit_game")
//     void ExitGameCmd::Apply(ZidorSim& sim) const { sim.ExitGame(); }
//
// Commands check nothing themselves: the requirements in the content say what a player may do.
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

    SimTime CommandTime; // when the player's own simulation applied it
};

} // namespace Vintrel::Sim::ZidorSim
