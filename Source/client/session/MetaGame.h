#pragma once
// The client's side of the meta game: the player's simulation, and the way on which his commands get into it and to the
// server. It has no screen; what has happened is published on the presentation dispatcher.
//
//     auto environment = New<GlobalContexts::Env>();
//     MetaGame game({.Clock = clock, .MainThread = world.MainThread, .Content = LoadGameContent(files, environment),
//                    .Environment = environment, .Failures = exceptionManager});
//     PublishGlobal(presentation, MetaSessionInstantiated{session});
//     const Ref<MetaSimulation> sim = game.HostPlayer(*session);
//     game.Frame->PerformFrameWork(delta);                                    // once a frame
//     if (co_await game.Commands->CheckAndDispatchAsync(New<SetPlayerNameCmd>("Ann"))) …
//     co_await game.FinishAsync();                                            // before a restart, or the program's end
#include "client/assets/StreamingAssets.h"
#include "client/frame/CommandDispatcher.h"
#include "client/frame/ManuallyPumpedSerialWorkSequence.h"
#include "client/frame/SimulationHost.h"
#include "client/session/SharedValueFetcher.h"
#include "client/session/commands/MetaGameAsyncCommandExecutor.h"
#include "content/compiler/ProtoDataStore.h"
#include "game/SharedSim.h"

namespace Brackwen::Client {

// The content that is installed with the game. Its expressions see the environment.
Ref<Sim::ProtoDataStore> LoadGameContent(const StreamingAssets& files,
                                         const Ref<Sim::GlobalContexts::Env>& environment);

class MetaGame {
public:
    struct Host {
        IClock& Clock; // one that never runs back: MonotonicUtcClock.h. It and the thread outlive the game
        SynchronizationContext& MainThread;
        Ref<IProtoResolver> Content;
        Ref<Sim::GlobalContexts::Env> Environment; // which the content sees
        Ref<DeferredClient::IExceptionHandler> Failures;
        bool IsPlayingOnline = false;
        CommandBatchSettings Batching = {};
        Ref<TelemetryReceiver> Telemetry = {};
        Ref<ISimulationProvider<Sim::ZidorSim>> Round = {}; // where the player's rounds are played
    };
    explicit MetaGame(const Host& host) : MetaGame(host, New<DeferredClient::ManuallyPumpedCommandQueue>()) {}
    MetaGame(const MetaGame&) = delete;

    // Loads the player whom the session has, and lets him play.
    Ref<Sim::MetaSimulation> HostPlayer(const IMetaServerSession& session);
    // Ends when the server knows all that was done, or after three seconds.
    Task<> FinishAsync();

    Sim::SharedSim Shared;
    const Ref<IProtoResolver> Content;
    const Ref<DirectEventDispatcher> Presentation; // the client's own events, and the simulation's when they are shown
    const Ref<BrackwenClientDebug> Debug = New<BrackwenClientDebug>();
    const Ref<DeferredClient::SimulationHost> Simulations;
    const Ref<MetaSessionProvider> Sessions;
    const Ref<SharedValueFetcher> SharedValues;
    const Ref<CommandBatch> Batch;
    const Ref<DeferredClient::EventPlaybackProcessor> Playback;
    const Ref<DeferredClient::ManuallyPumpedSerialWorkSequence> PresentationWork, MetaWork; // for a SequencerFacade
    const Ref<DeferredClient::CommandDispatcher> Commands;
    const Ref<DeferredClient::IFramePumpedWorkload> Frame;

private:
    MetaGame(const Host& host, Ref<DeferredClient::ManuallyPumpedCommandQueue> queue);
    Ref<DeferredClient::IFramePumpedWorkload> MakeFrame(const Ref<DeferredClient::ManuallyPumpedCommandQueue>& queue);

    IClock& _clock;
    const Ref<Sim::GlobalContexts::Env> _environment;
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
