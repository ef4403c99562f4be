#include "client/features/RoundFixture.h"

#include "client/frame/SequencerFacade.h"
#include "core/config/QzConfig.h"
#include "core/events/Publish.h"
#include "game/EventDomains.h"
#include "game/MetaSimBuilder.h"
#include "game/commands/SimCommandHandlers.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "game/zidor/round/RoundCommands.h"
#include "game/zidor/round/ZidorSimBuilder.h"
#include "serialization/versions/TypeRegistry.h"
#include "simulation/commands/FailureHandlers.h"
#include "simulation/commands/ICommandHandler.h"
#include "simulation/time/WallClockSimTimePolicy.h"

#include <filesystem>

namespace Brackwen::Client {

namespace {

struct TestClock final : Object, IClock {
    explicit TestClock(ManualClock& clock_) : clock(clock_) {}
    DateTime UtcNow() const override { return clock.UtcNow(); }
    TimeSpan Elapsed() const override { return clock.Elapsed(); }
    Timer CallAt(TimeSpan when, std::function<void()> call) override { return clock.CallAt(when, std::move(call)); }
    ManualClock& clock;
};

struct StageEngine final : Object, DeferredClient::IEngineAsyncUtils {
    explicit StageEngine(Engine::Stage& stage_) : stage(stage_) {}
    std::thread::id EngineThreadID() const override { return thread; }
    void Run(const std::function<void()>& work) override { work(); }
    RoutineId StartRoutine(Routine routine) override { return stage.Game.Routines.Start(std::move(routine)); }
    void StopRoutine(RoutineId routine) override { stage.Game.Routines.Stop(routine); }
    SynchronizationContext& EngineSynchronizationContext() override { return stage.Game.MainThread; }
    Task<> ScaledDelay(TimeSpan delay) override { return Delay(stage.Clock, delay); }
    Engine::Stage& stage;
    const std::thread::id thread = std::this_thread::get_id();
};

// Executes commands at once.
struct Executor final : Object, DeferredClient::ICommandQueue {
    explicit Executor(FeatureFixture& test_) : test(test_) {}
    Task<bool> QueueCommand(Ref<ISimCommand> command, Ref<IFailedPreconditionHandler>) override {
        const auto handler = test.handlers->TryGetHandlerAs<ISimCommandHandler>(*command);
        if (const auto inRound = command.As<Sim::ZidorSimCommand>()) {
            const auto sim = test.round->Sim();
            sim->UpdateTo(sim->CommandTime());
            inRound->CommandTime = sim->Now();
        }
        if (!handler->CanExecuteCommand(*command, *NullFailedPreconditionHandler::Singleton()))
            return CompletedTask(false);
        test.heard.push_back(std::string(command.AsObject()->GetType().Name()));
        handler->Handle(*command);
        return CompletedTask(true);
    }
    FeatureFixture& test;
};

struct NoExceptionHandler final : Object, DeferredClient::IExceptionHandler {
    bool TryHandle(const std::exception_ptr&) override { return false; }
};

std::string Told(const std::string& action, const Value& param) {
    if (param.Is<int32_t>()) return Format("{0} {1}", action, param.As<int32_t>());
    if (param.Is<BallTemplateData>())
        return Format("{0} {1}{2}", action, param.As<BallTemplateData>().ColumnLetter,
                      param.As<BallTemplateData>().NumberValue);
    if (param.Is<FailDaubParam>()) return action + " " + param.As<FailDaubParam>().Message;
    if (param.Is<ZidorCallParam>())
        return Format("{0} {1}:{2}", action, param.As<ZidorCallParam>().CardIndex,
                      param.As<ZidorCallParam>().NumberOfBingos);
    if (param.Is<OpponentZidorCallParam>()) return action + " " + param.As<OpponentZidorCallParam>().profile.Name;
    return action;
}

} // namespace

const Ref<Sim::GlobalContexts::Env>& Environment() {
    static const auto sEnvironment = New<Sim::GlobalContexts::Env>();
    return sEnvironment;
}

const Ref<Sim::Proto::ProtoDataRoot>& GameContent() {
    static const Ref<Sim::Proto::ProtoDataRoot> sContent = [] {
        CompileContent("{}");                                        // registers the types
        Serialization::TypeRegistry::Find(TypeOf<MetaSimulation>()); // compiled expressions know it by its number
        const Sim::Proto::ProtoTypeRegistry types(Types::In("BrackwenSim"));
        Sim::Proto::ProtoDataCompilerConfig config;
        config.TypesForExpressionGlobalContext = {
            Config::QzConfig::CreateFromJson(R"({"type": "Brackwen.Sim.GlobalContexts.Env"})"),
            Config::QzConfig::CreateFromJson(R"({"type": "Qz.Express.GlobalContext.Json"})")};
        Sim::Proto::ProtoRawData raw;
        const std::filesystem::path here = std::filesystem::path(__FILE__).parent_path();
        config.AssetRootDir = here / "../../../Data/screens";
        for (const char* folder : {"../../../Data/content", "../../game/zidor/content"})
            ReadSources(here / folder, types, raw);
        const auto contexts = New<Express::ContextResolver>();
        contexts->SetCustomCreateInstance<Sim::GlobalContexts::Env>([] { return Environment(); });
        return Sim::Proto::ProtoDataRoot::LoadFromBinary(
            Sim::Proto::ProtoDataCompiler(config, types).Compile(raw)->SaveToBinary(), contexts);
    }();
    return sContent;
}

FeatureFixture::FeatureFixture() {
    container->Remove<IProtoResolver>();
    container->AddInstance<IProtoResolver>(GameContent());
    container->AddInstance<IClock>(New<TestClock>(stage.Clock));
    container->AddInstance(New<Engine::Preferences>(testing::TempDir() + "preferences_" + std::to_string(getpid()),
                                                    stage.Clock, stage.Game.MainThread));
    container->Resolve<Engine::Preferences>()->DeleteAll();
    container->AddInstance(New<QzAudioManager>(New<Engine::AudioEvents>(stage.Game.MainThread)));
    container->AddInstance<ISimulationProvider<MetaSimulation>>(player);
    container->AddInstance<ISimulationProvider<ZidorSim>>(round);
    container->AddInstance<DeferredClient::ISequencer>(New<DeferredClient::SequencerFacade>(
        New<StageEngine>(stage), nullptr, presentation, New<DeferredClient::ManuallyPumpedSerialWorkSequence>()));
    container->AddInstance(
        New<DeferredClient::CommandDispatcher>(handlers, New<Executor>(*this), New<NoExceptionHandler>()));
    Sim::SimCommandHandlers::Populate(*handlers, *GameContent(), {.MetaSim = player, .Round = round});
}

Ref<MetaSimulation> FeatureFixture::AddPlayer() const {
    const auto time = New<WallClockSimTimePolicy>(New<SystemTimeProvider>(stage.Clock));
    const auto sim = Sim::Meta::MetaSimBuilder(GameContent(), time, {}).CreateNew({.Seed = 7, .QzID = 42});
    player->SetSim(sim);
    return sim;
}

void FeatureFixture::Hear(std::initializer_list<const char*> actions) {
    for (const char* name : actions)
        Actions()->AddActionListener(
            name, [this](const std::string& action, const Value& param) { heard.push_back(Told(action, param)); });
}

RoundFixture::RoundFixture() {
    container->AddInstance<IZidorGameService>(service);
    // The scene.
    const auto after = [this](double seconds, const char* action, const Value& param) {
        stage.Game.Routines.Start(
            [](double wait, Ref<IUIActionRegistry> actions, const char* name, Value value) -> Routine {
                co_await TimeSpan::FromSeconds(wait);
                actions->TriggerAction(name, value);
            }(seconds, Actions(), action, param));
    };
    Actions()->AddActionListener("play_daub_animation", [after](const std::string&, const Value& daub) {
        after(0.3, "daub_place_complete", daub);
    });
    Actions()->AddActionListener("zidor_add_ball_start", [this, after](const std::string&, const Value&) {
        if (!isTrayStuck) after(0.2, "zidor_add_ball_animation_complete", {});
    });
    // What was heard on the way is played back to all that is shown.
    events.SubscribeGlobal(Sim::SimEventDomains::ZidorSim(), [](const LocalPlayerCalledJackpotEvent& jackpot) {
        PublishGlobal(Sim::ClientEventDomains::Presentation(), jackpot);
    });

    dto.ExternalIDs.QzID = 42;
    dto.SimSeed = 199100000000000000;
}

void RoundFixture::StartRound(int32_t cards, const std::string& roomName, bool isLocal) {
    dto.NumCardsToPlay = cards;
    dto.Proto = GameContent<ProtoZidorRoom>("zidor_rooms." + roomName);
    dto.BetLevel = dto.Proto->BetLevels[0];
    sim = Vintrel::Sim::ZidorSim::ZidorSimBuilder(GameContent(), stopwatch).CreateNew(dto);
    sim->RoomSim()->InitiateCommands = isLocal;
    round->SetSim(sim);
    if (room) {
        room->Reinitialize();
    } else {
        room = container->Create<ZidorRoomDataProvider>();
        room->Initialize(nullptr);
        Data()->AddDataProvider(room);
    }
    const auto join = New<Vintrel::Sim::ZidorSim::JoinRoomCmd>();
    join->PlayerName = "Ann";
    container->Resolve<DeferredClient::CommandDispatcher>()->CheckAndDispatchAsync(join).ThrowUnlessSucceeded();
}

void RoundFixture::Play(double seconds) {
    for (int steps = static_cast<int>(std::lround(seconds * 10)); steps > 0; --steps) {
        stopwatch->AddSimTime(TimeSpan::FromMilliseconds(100));
        if (sim->RoomSim()->InitiateCommands) sim->RoomSim()->RunBots(sim->RoomSim()->CommandTime());
        sim->UpdateTo(sim->CommandTime());
        if (eachStep) eachStep();
        stage.Frame(0.1);
    }
}

void RoundFixture::Tap(int32_t card, int32_t number) {
    const auto space = room->Cards->At<CardModel>(card)->FindSpace(number);
    ASSERT_TRUE(space);
    Data()->HandleDataAction(DataKey{"Cards", card, "Spaces", space->Index}, "zidor_space_tapped", {});
}

void RoundFixture::TapBall(int32_t number) {
    for (int32_t card = 0; card < room->Cards->Count(); ++card)
        if (room->Cards->At<CardModel>(card)->FindSpace(number)) Tap(card, number);
}

void RoundFixture::PlayWell() {
    eachStep = [this, tapped = 0]() mutable {
        const auto& balls = *sim->RoomSim();
        const SimTime before = SimTime::FromFrame(balls.CommandTime().Ticks() - TimeSpan::cTicksPerSecond / 10);
        while (tapped < balls.GetBallsCalled(before)) TapBall(balls.Balls()[static_cast<size_t>(tapped++)]);
        if (room->PowerupButtonState->Value() == static_cast<int32_t>(ZidorRoomDataProvider::PowerupState::Ready))
            Actions()->TriggerAction("activate_powerup");
    };
}

} // namespace Brackwen::Client
