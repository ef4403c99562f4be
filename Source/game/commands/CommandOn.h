#pragma once
// Include this header in one .cpp file to instantiate the command templates for another simulation class:
//
//     template class CommandContext<ZidorSim>;
//     template class CommandOn<ZidorSim>;
#include "game/commands/SimCommand.h"

namespace Brackwen::Sim {

template<class TSim>
CommandContext<TSim>::CommandContext(Ref<TSim> sim, const SimCommand& command)
    : SimContext<TSim>(std::move(sim)), Command(RefTo(const_cast<SimCommand*>(&command))) {}

template<class TSim> void CommandContext<TSim>::Describe(DescriptionOf<CommandContext>& type) {
    type.template Base<SimContext<TSim>>();
    type.Field("Command", &CommandContext::Command);
}

template<class TSim> Ref<Object> CommandOn<TSim>::MakeContext(const Ref<Simulation>& sim, const SharedViews&) const {
    return New<Context>(sim.Cast<TSim>(), *this);
}
template<class TSim> bool CommandOn<TSim>::IsAllowed(Object& context, IFailedPreconditionHandler& failed) const {
    return CheckAdditionalPreconditions(*static_cast<Context&>(context).Sim(), failed);
}
template<class TSim> void CommandOn<TSim>::BeforeCosts(Object& context) const {
    PreExecute(*static_cast<Context&>(context).Sim());
}
template<class TSim> void CommandOn<TSim>::ApplyConsequences(Object& context) const {
    Apply(*static_cast<Context&>(context).Sim());
}

} // namespace Brackwen::Sim
