#pragma once
// The commands whose rules stand in the content. Each folder adds its own at start; a program fills its registry with
// their handlers, anew whenever it has loaded other content.
//
//     SimCommandHandlers::Register({&TypeOf<SetPlayerNameCmd>(), &TypeOf<SetPlayerTitleCmd>()});
//
//     SimCommandHandlers::Populate(*registry, *protoResolver, {metaSimProvider, sharedViews, store});
//     registry->TryGetHandlerAs<ISimCommandHandler>(*command)->Handle(*command);
#include "game/zidor/Names.h"
#include "simulation/ISimulationProvider.h"
#include "simulation/commands/CommandHandlerRegistry.h"

namespace Qz::DeferredSim {
class IPersistencyStore;
class IProtoResolver;
} // namespace Qz::DeferredSim

namespace Brackwen::Sim::Meta {
class MetaSimulation;
}

namespace Brackwen::Sim {
class SharedValueViewResolver;

// What handlers work with.
struct SimCommandServices {
    Ref<ISimulationProvider<MetaSimulation>> MetaSim;
    Ref<SharedValueViewResolver> SharedViews;
    Ref<IPersistencyStore> PersistencyStore;
    // The round that the player is in. Where there are no rounds, their commands have no handlers.
    Ref<ISimulationProvider<ZidorSim>> Round = {};
};

struct SimCommandInfo {
    const Type* CommandType;
    const Type* ContextType; // which the expressions of its content see
};

namespace SimCommandHandlers {

// Also makes the commands known by name. Raises for a second command of a path.
void Register(std::initializer_list<const Type*> commands);
const Dictionary<std::string, SimCommandInfo>& All();     // by the path of their content
const SimCommandInfo* Find(const std::string& protoPath); // null if there is none

// Clears the registry first. Commands without content are left out.
void Populate(CommandHandlerRegistry& registry, IProtoResolver& protoResolver, const SimCommandServices& services);

} // namespace SimCommandHandlers

} // namespace Brackwen::Sim
