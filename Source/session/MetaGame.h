#pragma once
// The client side of the meta game: the player's simulation, and the path that commands take to it and to the server.
// MetaGame has no UI of its own: it publishes events on the presentation dispatcher.
//
//     auto environment = New<GlobalContexts::Env>();
//     MetaGame game({.Clock = clock, .MainThread = world.MainThread, .Content = content, .Environment = environment,
//                    .Failures = exceptionManager,
//                    .Multiplayer = MultiplayerOptions::FromConfig(*config, false), .PlayerFolder = dataFolder});
//     PublishGlobal(presentation, MetaSessionInstantiated{session});
//     const Ref<MetaSimulation> sim = game.HostPlayer(*session);
//     game.Frame->PerformFrameWork(delta);                                       // once per frame
//     if (co_await game.Commands->CheckAndDispatchAsync(New<SetPlayerNameCmd>("Ann"))) …
//     if (co_await game.GameService->StartGameAsync(start)) game.Round->Sim() …  // session/rounds
//     co_await game.SendPendingCommandsAsync();                                  // before a restart or exit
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
        IClock& Clock; // must never go backwards (MonotonicUtcClock.h). Clock and MainThread must outlive the MetaGame
        SynchronizationContext& MainThread;
        Ref<IProtoResolver> Content;
        Ref<Sim::GlobalContexts::Env> Environment; // accessible to expressions in the content
        Ref<DeferredClient::IExceptionHandler> Failures;
        bool IsPlayingOnline = false;
        CommandBatchSettings Batching = {};
        Ref<TelemetryReceiver> Telemetry = {};
        // Settings for rounds of bingo.
        MultiplayerOptions Multiplayer = {};
        std::string PlayerFolder = {};                                     // same folder as the offline session's
        std::function<bool()> IsNetworkReachable;                          // required to play rounds
        std::function<void(const std::exception_ptr&)> ReportQuietly = {}; // handles silent failures; logs by default
    };
    explicit MetaGame(const Host& host) : MetaGame(host, Inner()) {}
    MetaGame(const MetaGame&) = delete;

    // Loads the session's player and hosts the simulation.
    Ref<MetaSimulation> HostPlayer(const IMetaServerSession& session);
    // Completes when the server has received all commands, or after a timeout of 3 seconds (30 seconds offline).
    Task<> SendPendingCommandsAsync();
    // Discards all queued work, and any work that is queued later. Queued work often holds references that would
    // otherwise keep the game in memory.
    void Close();

    bool IsOnHold = false; // while true, no time passes in the game, and commands wait

    const Ref<ISimulationProvider<ZidorSim>> Round; // the current round; Sim() is null between rounds
    SharedSim Shared;
    const Ref<IProtoResolver> Content;
    const Ref<DirectEventDispatcher> Presentation; // the client's events, and the simulation's as they are played back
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
    struct Inner { // internal objects that several members share
        Ref<DeferredClient::ManuallyPumpedCommandQueue> MetaCommands =
            New<DeferredClient::ManuallyPumpedCommandQueue>();
        Ref<DeferredClient::ManuallyPumpedCommandQueue> RoundCommands =
            New<DeferredClient::ManuallyPumpedCommandQueue>();
        Ref<AccumulatedElapsedTimeProvider> RoundTime = New<AccumulatedElapsedTimeProvider>();
    };
    MetaGame(const Host& host, const Inner& inner);
    Ref<DeferredClient::ICommandQueue> CreateCommandRoutes(const Inner& inner) const;
    Ref<ZidorGameService> MakeGameService(const Host& host, const Inner& inner) const;
    Ref<DeferredClient::IFramePumpedWorkload> MakeFrame(const Inner& inner);

    IClock& _clock;
    const bool _isPlayingOnline;
    const Ref<Sim::GlobalContexts::Env> _environment;
    const Inner _inner;
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
