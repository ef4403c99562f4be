#include "client/boot/PlayersGame.h"

#include "features/services/telemetry/GameTelemetry.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "screens/frame/HostedSimProvider.h"
#include "screens/frame/SequencerFacade.h"
#include "screens/ui/panels/SceneProvider.h"
#include "session/delivery/patches/DCCInstaller.h"
#include "session/diagnostics/ExceptionManager.h"
#include "simulation/telemetry/TelemetryReceivers.h"

namespace Brackwen::Client {

using namespace DeferredClient;

namespace {

// The following two classes forward exceptions and telemetry to services that are created later than the game. The
// exception handler depends on the UI, and the telemetry receiver depends on the game.
class LateExceptionHandler final : public Object, public IExceptionHandler {
public:
    explicit LateExceptionHandler(const Ref<Container>& services) : _services(services) {}
    bool TryHandle(const std::exception_ptr& failure) override {
        return _services.Lock()->Resolve<ExceptionManager>()->TryHandle(failure);
    }

private:
    const WeakRef<Container> _services;
};

class LateTelemetryReceiver final : public TelemetryReceiver {
public:
    explicit LateTelemetryReceiver(const Ref<Container>& services) : _services(services) {}

protected:
    ChainProcessingDecision InternalHandleEvent(const Ref<TelemetryEvent>& record) override {
        _services.Lock()->Resolve<TelemetryReceiver>()->HandleEvent(record);
        return ChainProcessingDecision::Continue;
    }

private:
    const WeakRef<Container> _services;
};

} // namespace

// If the records are to be logged, GameTelemetry does this itself, because it also has records of its own.
static Ref<TelemetryReceiver> MakeTelemetry(const Ref<Container>& services) {
    if (GameTelemetry::IsWanted(*services)) return New<LateTelemetryReceiver>(services);
    const bool isLogged = services->Resolve<EnginePrefsDrivenConfig>()->EnableTelemetryLogging;
    return isLogged ? New<DeferredSim::LoggingTelemetryReceiver>() : nullptr;
}

// Disables batching for offline games. The server runs on the same device, so it can store each command immediately.
// With batches, a crash or a full disk would cost the player more progress.
static CommandBatchSettings BatchingOf(const Config::QzConfig& config, bool isPlayingOnline) {
    if (isPlayingOnline) return CommandBatchSettings::FromConfig(config);
    return {.MaxBatchSize = 1, .AutoFlushInterval = TimeSpan::Zero};
}

PlayersGame::PlayersGame(const Ref<Container>& services, const Host& host)
    : Clock(host.Clock), Files(host.InstalledFiles), Folder(host.PlayerFolder), IsForTesters(host.IsForTesters),
      Game({.Clock = Clock,
            .MainThread = host.World.MainThread,
            .Content = services->Resolve<IProtoResolver>(),
            .Environment = Environment,
            .Failures = New<LateExceptionHandler>(services),
            .IsPlayingOnline = host.IsPlayingOnline,
            .Batching = BatchingOf(*services->Resolve<Config::QzConfig>(), host.IsPlayingOnline),
            .Telemetry = MakeTelemetry(services),
            .Multiplayer = MultiplayerOptions::FromConfig(*services->Resolve<Config::QzConfig>(), host.IsPlayingOnline),
            .PlayerFolder = Folder,
            .IsNetworkReachable =
                [mode = services->Resolve<EnginePrefsDrivenConfig>()] { return mode->HasRequiredNetwork(); },
            .ReportQuietly =
                [container = WeakTo(services.Get())](const std::exception_ptr& failure) {
                    container.Lock()->Resolve<ExceptionManager>()->HandleException(
                        failure, ExceptionPresentation::Minor, {.ContextHint = "ZidorGameService"});
                }}),
      _mainThread(host.World.MainThread) {}

// Waits until the offline server has finished its calls, because they use Clock. Tasks that await the server may keep
// its session alive longer than this object.
PlayersGame::~PlayersGame() {
    while (OfflineSession && OfflineSession->IsServerWorking()) std::this_thread::yield();
}

void PlayersGame::Finish() {
    for (const Task<> finished = Game.SendPendingCommandsAsync(); !finished.HasEnded(); std::this_thread::yield())
        _mainThread.Pump();
    Game.Close();
}

void InstallGame(Container& services, const PlayersGame::Host& host) {
    const auto playersGame = New<PlayersGame>(RefTo(&services), host);
    const MetaGame& game = playersGame->Game;
    services.AddInstance(playersGame);
    services.AddInstance(game.Sessions);
    services.AddInstance(game.Commands);
    services.AddInstance(game.Batch);
    services.AddInstance(game.SharedValues);
    services.AddInstance(playersGame->Environment);
    services.AddInstance<SimulationHost, ISimulationRepository>(game.Simulations);
    services.AddInstance<LazyPersistencyStore, IPersistencyStore>(game.Shared.Store);
    services.AddInstance<ITimeProvider>(game.Shared.Time); // the time that client and server agree on
    services.AddInstance<ISequencer>(New<SequencerFacade>(services.Resolve<IEngineAsyncUtils>(), game.Playback,
                                                          game.PresentationWork, game.MetaWork));
    services.AddInstance<IZidorGameService>(game.GameService);
    services.AddInstance<ISimulationProvider<Sim::ZidorSim>>(game.Round);
    services.AddInstance<ISimulationProvider<MetaSimulation>>(
        New<HostedSimProvider<MetaSimulation>>(game.Presentation, MetaSimulation::SimID()));
    InstallContentPatches(services,
                          {.Game = game,
                           .InstalledFiles = playersGame->Files,
                           .PlayerFolder = playersGame->Folder,
                           .IsPlayingOnline = host.IsPlayingOnline,
                           .ActiveScene = [container = WeakRef<Container>(RefTo(&services))] {
                               return container.Lock()->Resolve<BrackwenSceneProvider>()->OpenScenes().Active().Name;
                           }});
}

} // namespace Brackwen::Client
