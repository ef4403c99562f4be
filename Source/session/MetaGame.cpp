#include "session/MetaGame.h"

#include "core/logging/QzLogger.h"
#include "game/EventDomains.h"
#include "game/shared/MetaSharedKeys.h"
#include "game/store/IAPCommands.h"
#include "game/time/SyncServerFirstCmd.h"
#include "game/time/SyncTimeScaleCmd.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/frame/ThrottlingWorkloadTree.h"
#include "serialization/SerializationException.h"
#include "session/commands/HolographicBindings.h"
#include "session/commands/MetaGamePassiveUpdateWorkload.h"
#include "session/commands/ReceiptQueue.h"
#include "session/rounds/ZidorAsyncCommandExecutor.h"
#include "session/rounds/ZidorPassiveUpdateWorkload.h"
#include "simulation/commands/SyncSimUpdateCmd.h"

namespace Brackwen::Client {

using namespace DeferredClient;

namespace {

// Blocks the workloads below it in the tree until the player has been loaded, and while the game is on hold.
class PostLoginBlockedWorkload final : public Object, public IFramePumpedWorkload {
public:
    PostLoginBlockedWorkload(const Ref<DirectEventDispatcher>& presentation, const bool& isOnHold)
        : _isOnHold(isOnHold) {
        _subscriber.SubscribeGlobal(presentation, [this](const SimulationHostedEvent&) { _isActive = true; });
    }
    WorkloadStatus Status() const override {
        return _isActive && !_isOnHold ? WorkloadStatus::NoOutstandingWork : WorkloadStatus::BlockingWork;
    }
    WorkloadStatus PerformFrameWork(TimeSpan) override { return Status(); }

private:
    const bool& _isOnHold;
    Subscriber _subscriber;
    bool _isActive = false;
};

Ref<EventCapturer> NewCapturer(const Ref<EventDomain>& simulation, const Ref<EventPlaybackProcessor>& playback) {
    return New<EventCapturer>(New<EventRecorder>(simulation->Dispatcher()), playback);
}

} // namespace

MetaGame::MetaGame(const Host& host, const Inner& inner)
    : Round(New<HostedSimProvider<ZidorSim>>(Sim::ClientEventDomains::Presentation()->Dispatcher(), ZidorSim::SimID)),
      Shared({.Clock = host.Clock,
              .Content = host.Content,
              .Telemetry = host.Telemetry,
              .Environment = host.Environment,
              .Round = Round}),
      Content(host.Content), Presentation(Sim::ClientEventDomains::Presentation()->Dispatcher()),
      Simulations(New<SimulationHost>(Presentation)),
      Sessions(New<MetaSessionProvider>(Presentation, host.IsPlayingOnline)),
      SharedValues(New<SharedValueFetcher>(Sessions, Shared.SharedViews, Shared.Store)),
      Batch(New<CommandBatch>(host.Clock, host.MainThread, Presentation, Sessions, host.Batching)),
      Playback(New<EventPlaybackProcessor>(Presentation)), PresentationWork(New<ManuallyPumpedSerialWorkSequence>()),
      MetaWork(New<ManuallyPumpedSerialWorkSequence>()),
      Commands(New<CommandDispatcher>(Shared.Commands, CreateCommandRoutes(inner), host.Failures)),
      GameService(MakeGameService(host, inner)), Frame(MakeFrame(inner)), _clock(host.Clock),
      _isPlayingOnline(host.IsPlayingOnline), _environment(host.Environment), _inner(inner) {
    _subscriber.SubscribeGlobal(Presentation, [](const HolographicEvent& event) { event.Invoke(); });
    Shared.SharedViews->RegisterView<MultiplayerOptions::MatchmakingStatus>(MetaSharedKeys::MatchmakingStatus);
}

Ref<ICommandQueue> MetaGame::CreateCommandRoutes(const Inner& inner) const {
    auto routes = New<TypeMappedCommandQueue>();
    for (const auto& [path, command] : SimCommandHandlers::All())
        routes->AssociateTypeWithCommandQueue(
            *command.CommandType, path.starts_with("zidor_sim_commands.") ? inner.RoundCommands : inner.MetaCommands);
    for (const Type* type : {&TypeOf<SyncSimUpdateCmd>(), &TypeOf<SyncServerFirstCmd>(), &TypeOf<SyncTimeScaleCmd>()})
        routes->AssociateTypeWithCommandQueue(*type, inner.MetaCommands);
    routes->AssociateTypeWithCommandQueue(TypeOf<Sim::Meta::Commands::IAP::VerifyReceiptCmd>(),
                                          New<ReceiptQueue>(SharedValues, inner.MetaCommands));
    return routes;
}

static void LogFailure(const std::exception_ptr& failure) { QzLogger::LogError("ZidorGameService", "{0}", failure); }

Ref<ZidorGameService> MetaGame::MakeGameService(const Host& host, const Inner& inner) const {
    return New<ZidorGameService>(
        ZidorGameService::Services{.Room = {.Clock = host.Clock,
                                            .MainThread = host.MainThread,
                                            .Presentation = Presentation,
                                            .Rounds = New<ZidorSimBuilder>(Content, inner.RoundTime),
                                            .IsNetworkReachable = host.IsNetworkReachable,
                                            .Report = host.ReportQuietly ? host.ReportQuietly : LogFailure},
                                   .Options = host.Multiplayer,
                                   .DataFolder = host.PlayerFolder,
                                   .Store = Shared.Store,
                                   .Commands = Commands,
                                   .RoundCommands = inner.RoundCommands,
                                   .Simulations = Simulations,
                                   .Batch = Batch,
                                   .SharedValues = SharedValues});
}

// Workloads higher in the tree run first and hold up those below: events that are being played back delay the next
// command, and commands delay time updates.
Ref<IFramePumpedWorkload> MetaGame::MakeFrame(const Inner& inner) {
    using Node = ThrottlingWorkloadTree::Node;
    const auto player = New<SimulationProvider<MetaSimulation>>([system = Shared.MetaSim] { return system->Sim(); });
    const auto time = New<InstanceSafeMetaGameTimeUpdater>(Shared.GameSystems, player, Batch);
    const auto presentation = New<PumpedWorkSequenceWorkload>(PresentationWork);
    const auto playback = New<EventPlaybackWorkload>(Playback);
    playback->ShouldContinuePlayback = [presentation] {
        return presentation->Status() != WorkloadStatus::BlockingWork;
    };
    const auto newMetaCapturer = [&] { return NewCapturer(Sim::SimEventDomains::Meta(), Playback); };
    const auto newRoundCapturer = [&] { return NewCapturer(Sim::SimEventDomains::ZidorSim(), Playback); };

    const auto executor =
        New<MetaGameAsyncCommandExecutor>(MetaGameAsyncCommandExecutor::Services{.TimeUpdater = time,
                                                                                 .TimeProvider = Shared.Time,
                                                                                 .Handlers = Shared.Commands,
                                                                                 .Batch = Batch,
                                                                                 .EventCapturer = newMetaCapturer(),
                                                                                 .Debug = Debug});
    const auto roundExecutor = New<ZidorAsyncCommandExecutor>(Round, Shared.Commands, newRoundCapturer(), GameService);
    const Workloads commands{
        New<CompositeFramePumpedWorkload>(Workloads{New<PumpedWorkSequenceWorkload>(MetaWork),
                                                    New<CommandQueueWorkload>(inner.MetaCommands, executor)}),
        New<CommandQueueWorkload>(inner.RoundCommands, roundExecutor)};
    const Workloads timeUpdates{New<MetaGamePassiveUpdateWorkload>(time, Shared.Time, newMetaCapturer()),
                                New<ZidorPassiveUpdateWorkload>(Round, inner.RoundTime, newRoundCapturer())};

    Node tree{timeUpdates};
    for (const Workloads& above :
         {commands, Workloads{playback}, Workloads{New<PostLoginBlockedWorkload>(Presentation, IsOnHold)},
          Workloads{presentation}})
        tree = Node{above, {std::move(tree)}};
    return New<ThrottlingWorkloadTree>(std::move(tree));
}

// Loads the state without conversion if it comes from a server of the same build, and converts it otherwise.
static Ref<MetaSimulation> LoadPlayer(LazyPersistencyStore& store) {
    using enum PersistentLoadOp;
    try {
        return store.Load<MetaSimulation>(MetaSimulation::PID(), DiscardSaveData | DirectLoad);
    } catch (const Serialization::SerializedVersionNotCurrentException&) {
        return store.Load<MetaSimulation>(MetaSimulation::PID(), DiscardSaveData);
    }
}

Ref<MetaSimulation> MetaGame::HostPlayer(const IMetaServerSession& session) {
    _environment->Config = Sim::EnvConfig::FromJson(session.Configuration().EnvConfigJson);
    Shared.Store->SetPersistencyData(session.Configuration().EncodedGameState, false);
    // The client applies the full offset, so that its clock matches the server's.
    Shared.Store->Load<ScaledTimeProvider>(ScaledTimeProvider::PID())->SetOffsetTransform([](int64_t offset) {
        return offset;
    });
    const Ref<MetaSimulation> sim = LoadPlayer(*Shared.Store);
    Simulations->HostSimulation(sim);
    return sim;
}

// Commands that don't arrive in time are lost. The timeout is longer offline, because a busy disk usually recovers.
Task<> MetaGame::SendPendingCommandsAsync() {
    const TimeSpan timeout = TimeSpan::FromSeconds(_isPlayingOnline ? 3 : 30);
    return WithTimeout(_clock, Batch->FlushPendingBatchAsync(), timeout, [] {});
}

void MetaGame::Close() {
    GameService->Close();
    for (const auto& work : {PresentationWork, MetaWork}) work->Close();
    for (const auto& commands : {_inner.MetaCommands, _inner.RoundCommands}) commands->Close();
}

} // namespace Brackwen::Client
