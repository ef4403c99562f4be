#pragma once
// The client's side of the meta game: the player's simulation, and the path that commands take to it and to the server.
// It has no screen. What happens is published as events on the presentation dispatcher.
//
//     auto environment = New<GlobalContexts::Env>();
//     MetaGame game({.Clock = clock, .MainThread = world.MainThread, .Content = content, .Environment = environment,
//                    .Failures = exceptionManager,
//                    .Multiplayer = MultiplayerOptions::FromConfig(*config, false), .PlayerFolder = dataFolder});
//     PublishGlobal(presentation, MetaSessionInstantiated{session});
//     const Ref<MetaSimulation> sim = game.HostPlayer(*session);
//     game.Frame->PerformFrameWork(delta);                                    // once a frame
//     if (co_await game.Commands->CheckAndDispatchAsync(New<SetPlayerNameCmd>("Ann"))) …
//     if (co_await game.GameService->StartGameAsync(start)) game.Round->Sim() …  // session/rounds
//     co_await game.FinishAsync();                                            // before a restart, or the program's end
#include "content/compiler/ProtoDataStore.h"
#include "game/SharedSim.h"
#include "screens/assets/StreamingAssets.h"
#include "screens/frame/CommandDispatcher.h"
#include "screens/frame/HostedSimProvider.h"
#include "screens/frame/ManuallyPumpedSerialWorkSequence.h"
#include "session/SharedValueFetcher.h"
#include "session/commands/MetaGameAsyncCommandExecutor.h"
#include "session/rounds/ZidorGameService.h"

namespace Brackwen::Client {

class MetaGame {
public:
    struct Host {
        IClock& Clock; // must never go back (MonotonicUtcClock.h). It and MainThread must outlive the game
        SynchronizationContext& MainThread;
        Ref<IProtoResolver> Content;
        Ref<Sim::GlobalContexts::Env> Environment; // visible to the content
        Ref<DeferredClient::IExceptionHandler> Failures;
        bool IsPlayingOnline = false;
        CommandBatchSettings Batching = {};
        Ref<TelemetryReceiver> Telemetry = {};
        // Rounds of bingo.
        MultiplayerOptions Multiplayer = {};
        std::string PlayerFolder = {};                                     // the same as in the offline session
        std::function<bool()> IsNetworkReachable;                          // must be set to play rounds
        std::function<void(const std::exception_ptr&)> ReportQuietly = {}; // without it, failures are logged
    };
    explicit MetaGame(const Host& host) : MetaGame(host, Inner()) {}
    MetaGame(const MetaGame&) = delete;

    // Loads the session's player, and hosts the simulation.
    Ref<MetaSimulation> HostPlayer(const IMetaServerSession& session);
    // Completes when the server has received all commands, but after three seconds at the latest (offline: 30 seconds).
    Task<> FinishAsync();
    // Drops all work that is queued for a frame, and all that is queued later. Queued work often holds references that
    // would keep the game in memory.
    void Close();

    const Ref<ISimulationProvider<ZidorSim>> Round; // the round that is being played; Sim() is null between rounds
    SharedSim Shared;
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
    const Ref<ZidorGameService> GameService; // starts and ends rounds
    const Ref<DeferredClient::IFramePumpedWorkload> Frame;

private:
    struct Inner { // shared by the parts of the game only
        Ref<DeferredClient::ManuallyPumpedCommandQueue> MetaCommands =
            New<DeferredClient::ManuallyPumpedCommandQueue>();
        Ref<DeferredClient::ManuallyPumpedCommandQueue> RoundCommands =
            New<DeferredClient::ManuallyPumpedCommandQueue>();
        Ref<AccumulatedElapsedTimeProvider> RoundTime = New<AccumulatedElapsedTimeProvider>();
    };
    MetaGame(const Host& host, const Inner& inner);
    Ref<DeferredClient::ICommandQueue> RouteTo(const Inner& inner) const;
    Ref<ZidorGameService> MakeGameService(const Host& host, const Inner& inner) const;
    Ref<DeferredClient::IFramePumpedWorkload> MakeFrame(const Inner& inner);

    IClock& _clock;
    const bool _isPlayingOnline;
    const Ref<Sim::GlobalContexts::Env> _environment;
    const Inner _inner;
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
