#pragma once
// SharedSim contains the services that the client, its offline server and the game server have in common, in order of
// creation. SharedSim::Host contains the dependencies that differ between the three. A service that only one of them
// needs belongs in a class that holds a SharedSim.
//
//     SharedSim shared({clock, content, telemetry});
//     shared.GameSystems->StartSession(options);
//     shared.Commands->TryGetHandlerAs<ISimCommandHandler>(*command)->Handle(*command);
#include "game/MetaSimGameSystem.h"
#include "game/commands/SimCommandHandlers.h"
#include "game/shared/SharedValueViewResolver.h"
#include "game/time/SchedulerGameSystem.h"
#include "game/time/StableTimeManager.h"
#include "simulation/persistency/LazyPersistencyStore.h"
#include "simulation/time/SynchronizedGameConstruct.h"

namespace Brackwen::Sim {

class SharedSim {
public:
    struct Host {
        const IClock& Clock; // must outlive the SharedSim
        Ref<IProtoResolver> Content;
        Ref<DeferredSim::TelemetryReceiver> Telemetry = {};
        Ref<GlobalContexts::Env> Environment = New<GlobalContexts::Env>();
        Ref<ISimulationProvider<ZidorSim>> Round = {}; // provides the simulation of the player's current round
    };
    explicit SharedSim(const Host& host);
    SharedSim(const SharedSim&) = delete;
    ~SharedSim();

    // Registers the commands that are available with this content. Must be called whenever the content changes.
    void UseCommandsOf(IProtoResolver& content);

    const Ref<ArchiverRegistry> Archivers;
    const Ref<LazyPersistencyStore> Store;
    const Ref<CommandHandlerRegistry> Commands;
    const Ref<StableTimeManager> Time;
    const Ref<SchedulerGameSystem> Scheduler;
    const Ref<MetaSimBuilder> Builder;
    const Ref<MetaSimGameSystem> MetaSim;
    const Ref<OrderedCompositeSyncedGameSystem> Systems; // a host adds its own systems
    const Ref<SynchronizedGameConstruct> GameSystems;
    const Ref<SharedValueViewResolver> SharedViews;

private:
    const Ref<ISimulationProvider<ZidorSim>> _round;
};

} // namespace Brackwen::Sim
