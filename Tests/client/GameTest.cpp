// Tests the whole client from startup on, with a login whose progress is controlled by the tests.
#include "client/boot/ScriptedGame.h"

#include "client/boot/MainState.h"
#include "client/boot/PlayersGame.h"
#include "client/boot/SessionRestartListener.h"
#include "client/fixtures/ClientFixtures.h"
#include "client/fixtures/RecordingSession.h"
#include "client/login/LoginInstaller.h"
#include "core/events/Publish.h"
#include "engine/TestWorld.h"
#include "engine/device/DiskFullException.h"
#include "engine/device/Files.h"
#include "engine/testing/Pictures.h"
#include "engine/ui/Label.h"
#include "game/EnvConfig.h"
#include "game/EventDomains.h"
#include "runtime/tasks/UnseenFailures.h"
#include "screens/BuiltInLocStrings.h"
#include "screens/GameClientServices.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/frame/CommandDispatcher.h"
#include "screens/frame/ISequencer.h"
#include "screens/frame/TaskExtensions.h"
#include "session/SessionExceptions.h"
#include "session/SharedValueFetcher.h"
#include "session/commands/CommandBatch.h"
#include "session/diagnostics/ExceptionManager.h"
#include "session/online/QzNetworkingExtensions.h"
#include "session/online/RESTfulConnection.h"
#include "simulation/commands/FailureHandlers.h"
#include "simulation/commands/SyncSimUpdateCmd.h"

using Qz::DeferredClient::ForgetTask;
using Qz::Engine::Testing::TestFolder;
using testing::ElementsAre;

namespace Brackwen::Client {

namespace {

constexpr const char* cBox = "UI/GlobalPopupLayer/GenericMessageBox/Card/";

// A login step that runs until the test calls Complete() or Fail().
class WaitingStep final : public SingleTaskBlock, public IAsyncActionBlock, public Dataflow::IProgressControlBlock {
public:
    Task<> PerformAsync() override {
        ++Runs;
        _running.emplace();
        co_await _running->GetTask();
        _completed = true;
    }
    void SetProgressController(const Ref<ProgressController>& controller) override { Progress = controller; }
    void Complete() { _running->TrySetResult(); }
    void Fail(const char* why) { _running->TrySetFailure(std::make_exception_ptr(IOException(why))); }

    int Runs = 0;
    Ref<ProgressController> Progress;

private:
    std::optional<TaskCompletionSource<>> _running;
};

class Lobby final : public LoadingState {
public:
    using LoadingState::LoadingState;

protected:
    void InitAfterLoad() override { LoadingScreen()->Hide(); }
};

class LobbyFactory final : public Object, public IMetaGameStateFactory {
public:
    explicit LobbyFactory(WeakRef<Container> services) : _services(std::move(services)) {}
    Ref<NavState> Create(const Ref<FrontEndState>& parent) override {
        return New<Lobby>(parent, std::vector<std::string>(), std::vector<std::string>(), _services.Lock());
    }

private:
    WeakRef<Container> _services;
};

struct UnansweredRequest final : Object {
    TaskCompletionSource<> answer;
};

Task<> WaitForever(Ref<Container> client) { co_await client->Resolve<UnansweredRequest>()->answer.GetTask(); }

// When destroyed, starts every kind of work that a screen can start.
struct StartsWorkWhenDestroyed final : Component {
    void Destroyed() override {
        const Ref<Container> services = client.Lock();
        const auto sequencer = services->Resolve<DeferredClient::ISequencer>();
        const auto failed = New<DelegatedPreconditionHandler>();
        failed->FailedCost = [services](const SpendableAndAmount&) {};
        ForgetTask(WaitForever(services));
        ForgetTask(sequencer->SequencePresentation([services] {}));
        ForgetTask(services->Resolve<DeferredClient::CommandDispatcher>()->CheckAndDispatchAsync(
            New<SyncSimUpdateCmd>(), failed));
        sequencer->RunUnsequenced([services] {});
    }
    WeakRef<Container> client;
};

struct GameTest : testing::Test {
    TestFolder folder;
    std::vector<Ref<WaitingStep>> steps; // the steps of the current login
    ScriptedGame game{
        {.data = Engine::InProject("Data"), .player = folder.path, .install = [this](Container& services) {
             steps = {New<WaitingStep>(), New<WaitingStep>(), New<WaitingStep>()};
             services.AddInstance(New<LoginFlow>(Dataflow::DataflowBuilder::InSeries({steps[0], steps[1], steps[2]})));
             services.AddInstance<IMetaGameStateFactory>(New<LobbyFactory>(RefTo(&services)));
             // The loading screen shows these two values.
             services.Resolve<Preferences>()->SetText("install_timestamp", "a tester@0");
             services.Resolve<Config::QzConfig>()->SetValue("client", "Bingo 0.1");
         }}};

    std::string Text(const std::string& path) { return game.Get<Label>(path)._text; }
    bool IsOpen(const char* path) { return game.Find("").Find(path); }
};

} // namespace

// After the game has failed to start, nothing may refer to it: tasks can still fail later, and the program may create
// another game.
TEST(GameStartTest, FailedStartLeavesNoReferencesToTheGame) {
    const TestFolder folder;
    ManualClock clock;
    const auto refuse = [](Container&) { throw IOException("no"); };
    EXPECT_THROW(Game(clock, {.data = Engine::InProject("Data"), .player = folder.path, .install = refuse}),
                 IOException);
    const DeferredClient::Testing::LogWatch log;
    ReportUnseenFailure(std::make_exception_ptr(Exception("late")));
    EXPECT_THAT(log.Messages(), ElementsAre(testing::HasSubstr("late")));
    SetUnseenFailureHandler(nullptr);
}

// The offline server runs on its own thread and uses the client's clock.
TEST(GameStartTest, GameCanCloseWhileTheOfflineServerStarts) {
    const TestFolder folder;
    ManualClock clock;
    Game game(
        clock,
        {.data = Engine::InProject("Data"), .installed = "installed", .player = folder.path, .install = InstallLogin});
    while (!game.Services().Resolve<PlayersGame>()->OfflineSession) {
        clock.Advance(TimeSpan::FromMilliseconds(10));
        game.Frame();
    }
}

TEST_F(GameTest, LoadingScreenShowsTheLoginProgressUntilTheLobby) {
    game.Play(0.5);
    EXPECT_TRUE(game.Played.Services().Resolve<UIManager>()->LoadingScreenIsActive());
    steps[0]->Complete();
    game.Frame();
    const auto setProgress = steps[1]->Progress->ReleaseProgressBarToExternal();
    setProgress(0.5f);
    game.Play(1.5);
    EXPECT_TRUE(LooksLike(Engine::InProject("Tests/pictures/loading-screen.png"), game.Picture()));

    steps[1]->Complete(), game.Frame();
    steps[2]->Complete(), game.Play(0.1);
    EXPECT_EQ(game.Played.Client().State().ActiveNavState()->GetType().Name(), "Lobby");
    EXPECT_FALSE(game.Played.Services().Resolve<UIManager>()->LoadingScreenIsActive());
    game.Play(0.5);
    EXPECT_FALSE(game.Find("UI/LoadingScreenLayer/LoadingScreen").IsActive());
}

TEST_F(GameTest, FailedLoginOffersToRetryOrQuit) {
    const DeferredClient::Testing::LogWatch log;
    steps[0]->Fail("no route");
    game.Play(0.5);
    EXPECT_TRUE(Text(cBox + std::string("Message")).starts_with("Failed to connect to server."));
    game.Tap(cBox + std::string("Buttons/One"));
    EXPECT_EQ(steps[0]->Runs, 1);
    game.Play(1.1);
    EXPECT_EQ(steps[0]->Runs, 2);

    steps[0]->Fail("no route");
    game.Play(0.5);
    game.Run("back \n wait 1.1");
    game.Played.Device().Input.Press(0, {360, 40}), game.Frame();
    game.Played.Device().Input.Release(0, {360, 40}), game.Play(1.1);
    EXPECT_TRUE(IsOpen("UI/GlobalPopupLayer/GenericMessageBox"))
        << "neither the back button nor a tap outside may close the message box";
    game.Tap(cBox + std::string("Buttons/Two"));
    EXPECT_TRUE(game.Played.HasQuit());
    EXPECT_EQ(steps[0]->Runs, 2);
}

TEST_F(GameTest, LoginFailureIsShownAfterTheOpenMessageBoxCloses) {
    const DeferredClient::Testing::LogWatch log;
    const auto exceptions = game.Played.Services().Resolve<ExceptionManager>();
    exceptions->HandleException(std::make_exception_ptr(Exception("first")), ExceptionPresentation::Normal);
    steps[0]->Fail("second");
    game.Play(0.5);
    EXPECT_EQ(Text(cBox + std::string("Message")), "Uh oh! Something went wrong!");
    game.Tap(cBox + std::string("Buttons/One"));
    game.Play(0.5);
    EXPECT_TRUE(Text(cBox + std::string("Message")).starts_with("Failed to connect"));
}

TEST_F(GameTest, DebugMessageBoxShowsAndSilencesTheException) {
    const DeferredClient::Testing::LogWatch log;
    game.Played.Services().Resolve<Sim::GlobalContexts::Env>()->Config.IsDebugEnv = true;
    const auto exceptions = game.Played.Services().Resolve<ExceptionManager>();
    const auto fail = [&] {
        exceptions->HandleException(std::make_exception_ptr(Exception("no tea")), ExceptionPresentation::Normal);
        game.Play(0.5);
    };
    fail();
    const std::string box = "UI/GlobalPopupLayer/GenericMessageBox/";
    EXPECT_TRUE(Text(box + "Failure/Text").ends_with("Exception: no tea"));
    game.Tap(box + "Failure/Silence");
    game.Tap(box + "Card/Buttons/One");
    game.Play(0.5);
    fail();
    EXPECT_FALSE(IsOpen("UI/GlobalPopupLayer/GenericMessageBox"));
}

TEST_F(GameTest, MessageBoxTextDependsOnTheException) {
    const DeferredClient::Testing::LogWatch log;
    using S = BuiltInLocStrings;
    const auto outOfSync = [](const auto& cause) {
        return std::make_exception_ptr(OutOfSyncException("batch_flush_failed", std::make_exception_ptr(cause)));
    };
    const std::pair<std::exception_ptr, const Ref<LocalizedString>*> cCases[] = {
        {outOfSync(Engine::DiskFullException("state.txt can't be written.")), &S::PROMPT_NO_ROOM},
        {outOfSync(Engine::UnwritableFileException()), &S::PROMPT_UNWRITABLE},
        {outOfSync(BannedUserException()), &S::BANNED_USER},
        {outOfSync(SessionResponseException({.Error = RESTfulResponse::ErrorType::Connection})), &S::UNABLE_TO_CONNECT},
        {outOfSync(Exception("Disk full")), &S::ERROR_GENERIC_RESET},
        {std::make_exception_ptr(FetchConfigException()), &S::NETWORK_ERROR_PROMPT},
        {std::make_exception_ptr(UnreadablePlayerException()), &S::PROMPT_UNREADABLE},
        {std::make_exception_ptr(Engine::QzHttpException("Connection reset", {})), &S::UNABLE_TO_CONNECT},
        {std::make_exception_ptr(FetchedValueNotInResponseException()), &S::UNABLE_TO_CONNECT},
        {std::make_exception_ptr(Exception("SocketException: SessionReplaced")), &S::ERROR_GENERIC_RESET},
    };
    for (const auto& [failure, text] : cCases) {
        game.Played.Services().Resolve<ExceptionManager>()->HandleException(failure, ExceptionPresentation::Normal);
        game.Play(0.5);
        EXPECT_EQ(Text(cBox + std::string("Message")), TextOf(*text)) << MessageOf(failure);
        game.Tap(cBox + std::string("Buttons/One"));
        game.Play(0.5);
    }
}

// A restart would take over the session from the other device and end the round there.
TEST_F(GameTest, BackQuitsIfTheGameIsOpenOnAnotherDevice) {
    const DeferredClient::Testing::LogWatch log;
    for (const auto& step : steps) step->Complete(), game.Play(0.1);
    game.Played.Services().Resolve<ExceptionManager>()->HandleException(
        std::make_exception_ptr(SessionReplacedException()), ExceptionPresentation::ForceReset);
    game.Run("wait 1.5 \n back");
    EXPECT_TRUE(game.Played.HasQuit());
    EXPECT_EQ(game.Played.Client().RestartCount(), 0);
}

// When a command fails, all other pending commands are cancelled.
TEST_F(GameTest, FullDiskIsReportedEvenIfOtherCommandsWereCancelledFirst) {
    const DeferredClient::Testing::LogWatch log;
    const auto exceptions = game.Played.Services().Resolve<ExceptionManager>();
    const auto cause = std::make_exception_ptr(Engine::DiskFullException("state.txt can't be written."));
    exceptions->TryHandle(std::make_exception_ptr(OperationCanceledException()));
    exceptions->TryHandle(std::make_exception_ptr(OutOfSyncException("batch_flush_failed", cause)));
    game.Play(0.5);
    EXPECT_EQ(Text(cBox + std::string("Message")), TextOf(BuiltInLocStrings::PROMPT_NO_ROOM));
}

TEST_F(GameTest, FailuresThatForceARestartAreShownAfterTheOpenMessageBox) {
    const DeferredClient::Testing::LogWatch log;
    const SessionResponseException unreachable({.Error = RESTfulResponse::ErrorType::Connection});
    const std::pair<std::exception_ptr, const Ref<LocalizedString>*> cCases[] = {
        {std::make_exception_ptr(OutOfSyncException()), &BuiltInLocStrings::ERROR_GENERIC_RESET},
        {std::make_exception_ptr(unreachable), &BuiltInLocStrings::UNABLE_TO_CONNECT}};
    for (int32_t restarts = 0; const auto& [lost, text] : cCases) {
        const auto exceptions = game.Played.Services().Resolve<ExceptionManager>();
        exceptions->HandleException(std::make_exception_ptr(Exception("first")), ExceptionPresentation::Normal);
        exceptions->HandleException(std::make_exception_ptr(Exception("second")), ExceptionPresentation::Normal);
        exceptions->TryHandle(lost);
        game.Play(0.5);
        game.Tap(cBox + std::string("Buttons/One"));
        game.Play(0.5);
        ASSERT_EQ(Text(cBox + std::string("Message")), TextOf(*text));
        game.Tap(cBox + std::string("Buttons/One"));
        EXPECT_EQ(game.Played.Client().RestartCount(), ++restarts);
    }
    EXPECT_EQ(log.Messages().size(), 6u) << "each failure is logged once";
}

TEST_F(GameTest, OutOfSyncBehindAClosingMessageBoxForcesARestart) {
    const DeferredClient::Testing::LogWatch log;
    for (const auto& step : steps) step->Complete(), game.Play(0.1);
    const auto panels = game.Played.Services().Resolve<UIManager>()->StackPanelManager;
    const int32_t notice = panels->ActivateGenericMessageBox(UILayerId::GlobalPopupLayer, "Please wait", "", false);
    game.Play(0.5);
    panels->DeactivatePanel(UILayerId::GlobalPopupLayer, notice);
    game.Played.Services().Resolve<ExceptionManager>()->TryHandle(std::make_exception_ptr(OutOfSyncException()));
    game.Play(1.5);
    game.Run("back");
    EXPECT_EQ(game.Played.Client().RestartCount(), 1);
}

TEST_F(GameTest, RetryQuestionsAreShownOneAfterAnother) {
    const auto title = LocalizedString::CreateInvalid("Sorry"), message = LocalizedString::CreateInvalid("Again?");
    const Task<bool> first = steps[0]->Progress->ShouldRetry(title, message);
    const Task<bool> second = steps[0]->Progress->ShouldRetry(title, message);
    game.Play(0.5);
    game.Tap(cBox + std::string("Buttons/One"));
    game.Play(0.5);
    EXPECT_TRUE(first.Result());
    EXPECT_FALSE(second.HasEnded());
    game.Tap(cBox + std::string("Buttons/Two"));
    EXPECT_FALSE(second.Result());
    EXPECT_TRUE(game.Played.HasQuit());
}

TEST_F(GameTest, RestartCreatesANewLoginAndKeepsPreferences) {
    const auto preferences = game.Played.Services().Resolve<Preferences>();
    preferences->SetFloat("musicVolume", 0.25f);
    const Ref<WaitingStep> old = steps[0];
    std::vector<AppStateChange> heard;
    Subscriber subscriber;
    subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(),
                               [&](const AppStateChangedEvent& event) { heard.push_back(event.StateChange); });
    const auto request = [&] {
        PublishGlobal(Sim::ClientEventDomains::Presentation(), SessionResetRequestEvent{});
        game.Play(0.3);
    };
    request();
    // Following a link to another page closes all panels in the same way.
    game.Played.Services().Resolve<UIManager>()->StackPanelManager->DeactivateAllPanels();
    game.Play(0.3);
    request(), request();
    game.Tap(cBox + std::string("Buttons/One"));
    EXPECT_THAT(heard, ElementsAre(AppStateChange::Restarting)) << "a restart must remove all event handlers";
    EXPECT_EQ(game.Played.Client().RestartCount(), 1);
    EXPECT_NE(steps[0], old);

    old->Complete();
    game.Play(0.5);
    EXPECT_FALSE(IsOpen("UI/GlobalPopupLayer/GenericMessageBox"));
    EXPECT_TRUE(game.Find("UI/LoadingScreenLayer/LoadingScreen").IsActive());
    game.Played.Client().InitializeAudio();
    EXPECT_EQ(game.Played.Services().Resolve<QzAudioManager>()->GetMusicVolume(), 0.25f);
}

// Screens keep the client alive while they wait for an answer, and the answer may never arrive.
TEST_F(GameTest, RestartDestroysTheClientDespiteWaitingTasks) {
    const WeakRef<Container> client = RefTo(&game.Played.Services());
    game.Played.Services().AddInstance(New<UnansweredRequest>());
    Subscriber subscriber;
    subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(),
                               [client](const AppStateChangedEvent&) { ForgetTask(WaitForever(client.Lock())); });
    game.Played.Client().OnFocusChanged(false);
    game.Find("UI").Add<StartsWorkWhenDestroyed>().client = client;
    game.Played.Client().RestartApp();
    game.Frame();
    EXPECT_FALSE(client.IsAlive());
}

TEST_F(GameTest, PauseOfMoreThan15MinutesRestartsTheGame) {
    const auto pause = [&](int minutes) {
        game.Played.Client().OnPauseChanged(true);
        game.Clock.Advance(TimeSpan::FromMinutes(minutes));
        game.Played.Client().OnPauseChanged(false);
        game.Frame();
        return game.Played.Client().RestartCount();
    };
    EXPECT_EQ(pause(15), 0);
    EXPECT_EQ(pause(16), 1);

    const TimeSpan before = game.Clock.Elapsed();
    game.Clock.Advance(TimeSpan::FromMinutes(16));
    game.Played.Client().OnWokenUp(before);
    game.Frame();
    EXPECT_EQ(game.Played.Client().RestartCount(), 2) << "device sleep must count as a pause";
}

// A device has no network connection right after it wakes up.
TEST_F(GameTest, ARestartAfterALongPauseWaitsForTheServer) {
    const auto session = New<Testing::RecordingSession>();
    const TaskCompletionSource<> received;
    session->answer = [received] { return received.GetTask(); };
    PublishGlobal(Sim::ClientEventDomains::Presentation(), MetaSessionInstantiated{session});
    game.Played.Services().Resolve<CommandBatch>()->AddToBatch(
        New<TimeStampedSimCommand>(SimTime(), New<SyncSimUpdateCmd>(), 0, 0));
    const TimeSpan before = game.Clock.Elapsed();
    game.Clock.Advance(TimeSpan::FromHours(3));
    game.Played.Client().OnWokenUp(before);
    game.Frame();
    const MetaGame& player = game.Played.Services().Resolve<PlayersGame>()->Game;
    EXPECT_TRUE(player.IsOnHold);
    game.Clock.Advance(TimeSpan::FromMinutes(1));
    game.Frame();
    EXPECT_FALSE(player.IsOnHold) << "players must be able to continue without the server";
    EXPECT_EQ(game.Played.Client().RestartCount(), 0);
    received.SetResult();
    game.Play(0.1);
    EXPECT_EQ(game.Played.Client().RestartCount(), 1);
}

// During the second pause, the player may start a round on another device. A restart would end that round.
TEST_F(GameTest, RestartAfterALongPauseAsksTheServerAgainAfterASecondPause) {
    const auto session = New<Testing::RecordingSession>(); // answers every request with an empty result
    session->authData.AccessToken = "Ann";
    PublishGlobal(Sim::ClientEventDomains::Presentation(), MetaSessionInstantiated{session});
    for (const int minutes : {60, 5}) {
        const TimeSpan before = game.Clock.Elapsed();
        game.Clock.Advance(TimeSpan::FromMinutes(minutes));
        game.Played.Client().OnWokenUp(before);
        game.Play(1);
        EXPECT_EQ(game.Played.Client().RestartCount(), 0);
    }
    game.Play(3);
    EXPECT_EQ(game.Played.Client().RestartCount(), 1);
}

TEST_F(GameTest, ScriptErrorsNameTheLineAndCommand) {
    try {
        game.Run("# a comment\n\nwait 0.1\ntap UI/Nowhere");
        FAIL();
    } catch (const FormatException& e) {
        EXPECT_THAT(e.Message(), testing::StartsWith("Line 4, tap UI/Nowhere: The world has no UI/Nowhere. UI has "));
    }
}

} // namespace Brackwen::Client
