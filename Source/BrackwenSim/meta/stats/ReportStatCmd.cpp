/*
 * Passes reported stat data on to the simulation's stat tracker, through a handler that
 * RegisterStatCommands adds to the shared table under the command's content path.
 */
#include "BrackwenSim/meta/stats/ReportStatCmd.h"

#include "BrackwenSim/meta/MetaSimulation.h"
#include "BrackwenSim/meta/commands/DescribeCommand.h"
#include "BrackwenSim/meta/commands/SimCommandHandlerBackedByProto.h"

namespace Brackwen::Sim::Meta::Commands {

SIM_COMMAND(ReportStatCmd, Data)

static void Report(MetaSimulation& sim, const ReportStatCmd& command) { sim.Stats()->ReportStat(command.Data); }

void RegisterStatCommands() { SimCommandHandlers::Register({HandledBy("meta_sim_commands.report_stat", &Report)}); }

} // namespace Brackwen::Sim::Meta::Commands
