#pragma once
// The registry of all commands whose rules are in the content. Each folder registers its commands during startup.
// Programs create the handlers with Populate(), and must call it again whenever they load other content.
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

// The services that command handlers use.
struct SimCommandServices {
    Ref<ISimulationProvider<MetaSimulation>> MetaSim;
    Ref<SharedValueViewResolver> SharedViews;
    Ref<IPersistencyStore> PersistencyStore;
    // Provides the simulation of the player's current round. If null, commands for rounds have no handlers.
    Ref<ISimulationProvider<ZidorSim>> Round = {};
};

struct SimCommandInfo {
    const Type* CommandType;
    const Type* ContextType; // the context in which the command's content expressions are evaluated
};

namespace SimCommandHandlers {

// Also registers the commands' types by name. Throws if two commands have the same path.
void Register(std::initializer_list<const Type*> commands);
const Dictionary<std::string, SimCommandInfo>& All();     // by content path
const SimCommandInfo* Find(const std::string& protoPath); // null if there is none

// Clears the registry, and adds a handler for each command that has rules in the content.
void Populate(CommandHandlerRegistry& registry, IProtoResolver& protoResolver, const SimCommandServices& services);

} // namespace SimCommandHandlers

} // namespace Brackwen::Sim
