#include "game/commands/SimCommand.h"

#include "core/random/LCGRandom.h"
#include "game/MetaSimulation.h"
#include "game/commands/CommandOn.h"
#include "game/time/SyncServerFirstCmd.h"

namespace Brackwen::Sim {

std::vector<Ref<ISimCommand>> SimCommand::GenerateSyncCommands(const Ref<Simulation>& sim) const {
    if (!sim.As<MetaSimulation>()) return {};
    return {New<SyncServerFirstCmd>(LCGRandom::NewSeed())};
}

template void CommandContext<Param<0>>::Describe(DescriptionOf<CommandContext>&);
template class CommandContext<MetaSimulation>;
template class CommandOn<MetaSimulation>;

void DescribeCommand(TypeDescription& type, Ref<Object> (*make)(), CommandContent content) {
    type.Mark(Serialization::SerializedType()).Mark(std::move(content));
    type.Factory(make);
}

} // namespace Brackwen::Sim
