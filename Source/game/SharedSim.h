#pragma once
// SharedSim has the services that the client, its offline server and the game's server have in common, in the order in
// which they are made. Its Host has what differs between the three. Services that only one of them has belong in a
// class of its own, which holds a SharedSim.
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
        const IClock& Clock; // has to outlive the SharedSim
        Ref<IProtoResolver> Content;
        Ref<DeferredSim::TelemetryReceiver> Telemetry = {};
        Ref<GlobalContexts::Env> Environment = New<GlobalContexts::Env>();
        Ref<ISimulationProvider<ZidorSim>> Round = {}; // provides the player's side of the current round
    };
    explicit SharedSim(const Host& host);
    SharedSim(const SharedSim&) = delete;
    ~SharedSim();

    // Call this when other content is in use, because the available commands depend on it.
    void UseCommandsOf(IProtoResolver& content);

    const Ref<ArchiverRegistry> Archivers;
    const Ref<LazyPersistencyStore> Store;
    const Ref<CommandHandlerRegistry> Commands;
    const Ref<StableTimeManager> Time;
    const Ref<SchedulerGameSystem> Scheduler;
    const Ref<MetaSimBuilder> Builder;
    const Ref<MetaSimGameSystem> MetaSim;
    const Ref<OrderedCompositeSyncedGameSystem> Systems; // a host adds its own
    const Ref<SynchronizedGameConstruct> GameSystems;
    const Ref<SharedValueViewResolver> SharedViews;

private:
    const Ref<ISimulationProvider<ZidorSim>> _round;
};

} // namespace Brackwen::Sim
