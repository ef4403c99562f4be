#include "client/session/MetaGame.h"

#include "client/frame/TaskExtensions.h"
#include "client/frame/ThrottlingWorkloadTree.h"
#include "client/session/commands/HolographicBindings.h"
#include "client/session/commands/MetaGamePassiveUpdateWorkload.h"
#include "expressions/members/ContextResolver.h"
#include "game/EventDomains.h"
#include "game/time/SyncServerFirstCmd.h"
#include "game/time/SyncTimeScaleCmd.h"
#include "simulation/commands/SyncSimUpdateCmd.h"

namespace Brackwen::Client {

using namespace DeferredClient;

namespace {

// Holds up whatever stands below it until there is a player.
class PostLoginBlockedWorkload final : public Object, public IFramePumpedWorkload {
public:
    explicit PostLoginBlockedWorkload(const Ref<DirectEventDispatcher>& presentation) {
        _subscriber.SubscribeGlobal(presentation, [this](const SimulationHostedEvent&) { _isActive = true; });
    }
    WorkloadStatus Status() const override {
        return _isActive ? WorkloadStatus::NoOutstandingWork : WorkloadStatus::BlockingWork;
    }
    WorkloadStatus PerformFrameWork(TimeSpan) override { return Status(); }

private:
    Subscriber _subscriber;
    bool _isActive = false;
};

Ref<EventCapturer> NewCapturer(const Ref<EventPlaybackProcessor>& playback) {
    return New<EventCapturer>(New<EventRecorder>(Sim::SimEventDomains::Meta()->Dispatcher()), playback);
}

// Rounds will have a queue of their own.
Ref<ICommandQueue> RouteTo(const Ref<ManuallyPumpedCommandQueue>& metaQueue) {
    auto routes = New<TypeMappedCommandQueue>();
    for (const auto& [path, command] : Sim::SimCommandHandlers::All())
        if (path.starts_with("meta_sim_commands."))
            routes->AssociateTypeWithCommandQueue(*command.CommandType, metaQueue);
    for (const Type* type :
         {&TypeOf<SyncSimUpdateCmd>(), &TypeOf<Sim::SyncServerFirstCmd>(), &TypeOf<Sim::SyncTimeScaleCmd>()})
        routes->AssociateTypeWithCommandQueue(*type, metaQueue);
    return routes;
}

} // namespace

Ref<Sim::ProtoDataStore> LoadGameContent(const StreamingAssets& files,
                                         const Ref<Sim::GlobalContexts::Env>& environment) {
    const auto contexts = New<Express::ContextResolver>();
    contexts->SetCustomCreateInstance<Sim::GlobalContexts::Env>([environment] { return environment; });
    auto content = New<Sim::ProtoDataStore>(Sim::ClientEventDomains::Presentation());
    content->SetLoadedData(
        Sim::ProtoDataRoot::LoadFromBinary(files.LoadStreamingAssetBytes("protoData_app.bytes"), contexts));
    return content;
}

MetaGame::MetaGame(const Host& host, Ref<ManuallyPumpedCommandQueue> queue)
    : Shared({.Clock = host.Clock,
              .Content = host.Content,
              .Telemetry = host.Telemetry,
              .Environment = host.Environment,
              .Round = host.Round}),
      Content(host.Content), Presentation(Sim::ClientEventDomains::Presentation()->Dispatcher()),
      Simulations(New<SimulationHost>(Presentation)),
      Sessions(New<MetaSessionProvider>(Presentation, host.IsPlayingOnline)),
      SharedValues(New<SharedValueFetcher>(Sessions, Shared.SharedViews, Shared.Store)),
      Batch(New<CommandBatch>(host.Clock, host.MainThread, Presentation, Sessions, host.Batching)),
      Playback(New<EventPlaybackProcessor>(Presentation)), PresentationWork(New<ManuallyPumpedSerialWorkSequence>()),
      MetaWork(New<ManuallyPumpedSerialWorkSequence>()),
      Commands(New<CommandDispatcher>(Shared.Commands, RouteTo(queue), host.Failures)), Frame(MakeFrame(queue)),
      _clock(host.Clock), _environment(host.Environment) {
    _subscriber.SubscribeGlobal(Presentation, [](const HolographicEvent& event) { event.Invoke(); });
}

// What stands higher goes first: what is being shown holds up the next command, and a command holds up time.
Ref<IFramePumpedWorkload> MetaGame::MakeFrame(const Ref<ManuallyPumpedCommandQueue>& queue) {
    using Node = ThrottlingWorkloadTree::Node;
    const auto player =
        New<SimulationProvider<Sim::MetaSimulation>>([system = Shared.MetaSim] { return system->Sim(); });
    const auto time = New<InstanceSafeMetaGameTimeUpdater>(Shared.GameSystems, player, Batch);
    const auto presentation = New<PumpedWorkSequenceWorkload>(PresentationWork);
    const auto playback = New<EventPlaybackWorkload>(Playback);
    playback->ShouldContinuePlayback = [presentation] {
        return presentation->Status() != WorkloadStatus::BlockingWork;
    };
    const auto executor =
        New<MetaGameAsyncCommandExecutor>(MetaGameAsyncCommandExecutor::Services{.TimeUpdater = time,
                                                                                 .TimeProvider = Shared.Time,
                                                                                 .Handlers = Shared.Commands,
                                                                                 .Batch = Batch,
                                                                                 .EventCapturer = NewCapturer(Playback),
                                                                                 .Debug = Debug});
    const auto commands = New<CompositeFramePumpedWorkload>(
        Workloads{New<PumpedWorkSequenceWorkload>(MetaWork), New<CommandQueueWorkload>(queue, executor)});
    const auto passing = New<MetaGamePassiveUpdateWorkload>(time, Shared.Time, NewCapturer(Playback));

    Node tree{{passing}};
    for (const Ref<IFramePumpedWorkload>& above :
         Workloads{commands, playback, New<PostLoginBlockedWorkload>(Presentation), presentation})
        tree = Node{{above}, {std::move(tree)}};
    return New<ThrottlingWorkloadTree>(std::move(tree));
}

Ref<Sim::MetaSimulation> MetaGame::HostPlayer(const IMetaServerSession& session) {
    _environment->Config = Sim::EnvConfig::FromJson(session.Configuration().EnvConfigJson);
    Shared.Store->SetPersistencyData(session.Configuration().EncodedGameState, false);
    // The server's own clock needs no correction, the device's does.
    Shared.Store->Load<ScaledTimeProvider>(ScaledTimeProvider::PID())->SetOffsetTransform([](int64_t offset) {
        return offset;
    });
    const auto sim = Shared.Store->Load<Sim::MetaSimulation>(
        Sim::MetaSimulation::PID(), PersistentLoadOp::DiscardSaveData | PersistentLoadOp::DirectLoad);
    Simulations->HostSimulation(sim);
    return sim;
}

Task<> MetaGame::FinishAsync() {
    return WithTimeout(_clock, Batch->FlushPendingBatchAsync(), TimeSpan::FromSeconds(3), [] {});
}

} // namespace Brackwen::Client
