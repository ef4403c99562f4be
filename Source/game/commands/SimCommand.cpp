#include "game/commands/SimCommand.h"

#include "core/random/LCGRandom.h"
#include "game/MetaSimulation.h"
#include "game/time/SyncServerFirstCmd.h"

namespace Brackwen::Sim {

std::vector<Ref<ISimCommand>> SimCommand::GenerateSyncCommands(const Ref<Simulation>& sim) const {
    if (!sim.As<MetaSimulation>()) return {};
    return {New<SyncServerFirstCmd>(LCGRandom::NewTimeBasedSeed())};
}

MetaCommandContext::MetaCommandContext(Ref<MetaSimulation> sim, const SimCommand& command)
    : SimContext(std::move(sim)), Command(RefTo(const_cast<SimCommand*>(&command))) {}

void MetaCommandContext::Describe(DescriptionOf<MetaCommandContext>& type) {
    type.Base<SimContext<MetaSimulation>>();
    type.Field("Command", &MetaCommandContext::Command);
}

Ref<Object> MetaCommand::MakeContext(const Ref<Simulation>& sim, const SharedViews&) const {
    return New<MetaCommandContext>(sim.Cast<MetaSimulation>(), *this);
}
bool MetaCommand::IsAllowed(Object& context, IFailedPreconditionHandler& failed) const {
    return CheckAdditionalPreconditions(*static_cast<MetaCommandContext&>(context).Sim(), failed);
}
void MetaCommand::BeforeCosts(Object& context) const { PreExecute(*static_cast<MetaCommandContext&>(context).Sim()); }
void MetaCommand::Consequences(Object& context) const { Apply(*static_cast<MetaCommandContext&>(context).Sim()); }

void DescribeCommand(TypeDescription& type, Ref<Object> (*make)(), CommandContent content) {
    type.Implements<ISimCommand>().Mark(Serialization::SerializedType()).Mark(std::move(content));
    type.Factory(make);
}

} // namespace Brackwen::Sim
