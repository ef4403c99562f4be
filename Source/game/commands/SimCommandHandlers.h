#pragma once
// The commands whose rules are in the content. Each folder registers its own at startup. A program fills its registry
// with their handlers, and does so again whenever it has loaded other content.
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
    // The round that the player is in. If null, the commands of rounds get no handlers.
    Ref<ISimulationProvider<ZidorSim>> Round = {};
};

struct SimCommandInfo {
    const Type* CommandType;
    const Type* ContextType; // the context that the expressions of its content see
};

namespace SimCommandHandlers {

// Also registers the commands' types by name. Throws if two commands have the same path.
void Register(std::initializer_list<const Type*> commands);
const Dictionary<std::string, SimCommandInfo>& All();     // by the path of their content
const SimCommandInfo* Find(const std::string& protoPath); // null if there is none

// Clears the registry first. Commands without content are left out.
void Populate(CommandHandlerRegistry& registry, IProtoResolver& protoResolver, const SimCommandServices& services);

} // namespace SimCommandHandlers

} // namespace Brackwen::Sim
