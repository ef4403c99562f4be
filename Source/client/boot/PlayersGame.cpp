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

// These two classes forward exceptions and telemetry to services that are created later than the game: the exception
// handler needs the screen, and the telemetry receiver needs the game.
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

static Ref<TelemetryReceiver> MakeTelemetry(const Ref<Container>& services) {
    const auto sent = GameTelemetry::IsWanted(*services) ? New<LateTelemetryReceiver>(services) : nullptr;
    if (!services->Resolve<EnginePrefsDrivenConfig>()->EnableTelemetryLogging) return sent;
    const auto logged = New<DeferredSim::LoggingTelemetryReceiver>();
    logged->SetNextReceiver(sent);
    return logged;
}

// Offline, the server is on the same device and gets each command immediately, so a crash loses nothing. With batches,
// as over a network, the game would notice a full disk later, and the player would lose more progress.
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

// Tasks that wait for the offline server may keep its session alive after this object. The server's calls use Clock, so
// they must end first.
PlayersGame::~PlayersGame() {
    while (OfflineSession && OfflineSession->IsServerWorking()) std::this_thread::yield();
}

void PlayersGame::Finish() {
    for (const Task<> finished = Game.FinishAsync(); !finished.HasEnded(); std::this_thread::yield())
        _mainThread.Pump();
    Game.Close();
}

void InstallGame(Container& services, const PlayersGame::Host& host) {
    const auto players = New<PlayersGame>(RefTo(&services), host);
    const MetaGame& game = players->Game;
    services.AddInstance(players);
    services.AddInstance(game.Sessions);
    services.AddInstance(game.Commands);
    services.AddInstance(game.Batch);
    services.AddInstance(game.SharedValues);
    services.AddInstance(players->Environment);
    services.AddInstance<SimulationHost, ISimulationRepository>(game.Simulations);
    services.AddInstance<LazyPersistencyStore, IPersistencyStore>(game.Shared.Store);
    services.AddInstance<ITimeProvider>(game.Shared.Time); // client and server agree on this time
    services.AddInstance<ISequencer>(New<SequencerFacade>(services.Resolve<IEngineAsyncUtils>(), game.Playback,
                                                          game.PresentationWork, game.MetaWork));
    services.AddInstance<IZidorGameService>(game.GameService);
    services.AddInstance<ISimulationProvider<Sim::ZidorSim>>(game.Round);
    services.AddInstance<ISimulationProvider<MetaSimulation>>(
        New<HostedSimProvider<MetaSimulation>>(game.Presentation, MetaSimulation::SimID()));
    InstallContentPatches(services,
                          {.Game = game,
                           .InstalledFiles = players->Files,
                           .PlayerFolder = players->Folder,
                           .IsPlayingOnline = host.IsPlayingOnline,
                           .ActiveScene = [container = WeakRef<Container>(RefTo(&services))] {
                               return container.Lock()->Resolve<BrackwenSceneProvider>()->OpenScenes().Active().Name;
                           }});
}

} // namespace Brackwen::Client
