#include "game/stats/ReportStatCmd.h"

#include "game/MetaSimulation.h"

namespace Brackwen::Sim::Meta::Commands {

QZ_COMMAND(ReportStatCmd, "meta_sim_commands.report_stat", Data)
void ReportStatCmd::Apply(MetaSimulation& sim) const { sim.Stats()->ReportStat(Data); }

} // namespace Brackwen::Sim::Meta::Commands
