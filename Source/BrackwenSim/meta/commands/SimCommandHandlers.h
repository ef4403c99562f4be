#pragma once
// The table of all handlers whose commands are described by content. Each feature adds its own at start; a program
// fills its registry from it, anew whenever it has loaded other content.
//
//     SimCommandHandlers::Register({SimCommandHandlerInfo::Of<RollPowerupBundleHandler>(
//         "meta_sim_commands.roll_powerup_bundle")});
//
//     SimCommandHandlers::Populate(*registry, *protoResolver, {metaSimProvider, sharedViews, store});
//     registry->TryGetHandlerAs<ISimCommandHandler>(*command)->Handle(*command);
#include "BrackwenSim/Names.h"
#include "QzDeferredSim/commands/CommandHandlerRegistry.h"
#include "QzDeferredSim/simulation/ISimulationProvider.h"

namespace Qz::DeferredSim {
class IPersistencyStore;
class IProtoResolver;
} // namespace Qz::DeferredSim

namespace Brackwen::Sim::Meta {
class MetaSimulation;
}

namespace Brackwen::Sim {
class SharedValueViewResolver;
namespace Proto {
class ProtoSimCommand;
}

// What handlers work with.
struct SimCommandServices {
    Ref<ISimulationProvider<MetaSimulation>> MetaSim;
    Ref<SharedValueViewResolver> SharedViews;
    Ref<IPersistencyStore> PersistencyStore;

    // Each kind of simulation has a line here.
    const auto& ProviderOf(std::type_identity<MetaSimulation>) const { return MetaSim; }
};

struct SimCommandHandlerInfo {
    using Maker = std::function<Ref<ICommandHandler>(const SimCommandServices& services,
                                                     const Ref<Proto::ProtoSimCommand>& proto)>;

    std::string ProtoPath; // of the command's content
    const Type *HandlerType, *SimType, *CommandType, *ProtoType;
    Maker Make;

    template<class Handler> static SimCommandHandlerInfo Of(std::string protoPath) {
        return {
            std::move(protoPath),
            &TypeOf<Handler>(),
            &TypeOf<typename Handler::SimClass>(),
            &TypeOf<typename Handler::CommandClass>(),
            &TypeOf<typename Handler::ProtoClass>(),
            [](const SimCommandServices& services, const Ref<Proto::ProtoSimCommand>& proto) -> Ref<ICommandHandler> {
                return New<Handler>(services, proto);
            }};
    }
};

namespace SimCommandHandlers {

// Also makes the commands, and the classes of their content, known by name. Raises for a second handler of a path.
void Register(std::vector<SimCommandHandlerInfo> handlers);
const Dictionary<std::string, SimCommandHandlerInfo>& All();     // by path
const SimCommandHandlerInfo* Find(const std::string& protoPath); // null if there is none

// A server has no use for the commands of rounds; the client takes all.
enum class Which : uint8_t { MetaSimulation, All };
// Clears the registry first. Handlers without content are left out.
void Populate(CommandHandlerRegistry& registry, IProtoResolver& protoResolver, const SimCommandServices& services,
              Which which = Which::MetaSimulation);

} // namespace SimCommandHandlers

} // namespace Brackwen::Sim
