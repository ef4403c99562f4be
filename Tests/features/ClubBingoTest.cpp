// Tests club bingo with a backend that keeps the club's document in memory.
#include "client/fixtures/RecordingSession.h"
#include "client/fixtures/RoundFixture.h"
#include "core/events/Publish.h"
#include "features/awards/AwardRows.h"
#include "features/clubbingo/ClubZidorDataProvider.h"
#include "features/clubbingo/ClubZidorRows.h"
#include "features/room/BallTemplateData.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/clubbingo/ClubZidorOperation.h"
#include "game/clubbingo/ClubZidorTypes.h"
#include "game/commands/SimCommandHandlerBackedByProto.h"
#include "game/commands/SimCommandHandlers.h"
#include "game/player/Player.h"
#include "game/resources/ResourceInventory.h"
#include "game/shared/MetaSharedKeys.h"
#include "runtime/tasks/UnseenFailures.h"
#include "session/SessionExceptions.h"
#include "simulation/persistency/ArchiverRegistry.h"
#include "simulation/persistency/LazyPersistencyStore.h"

#include <numeric>

namespace Brackwen::Client {
namespace {

using testing::Contains;
using testing::ElementsAre;
namespace Resources = HardCodedProtoIDs::Resources;
using Op = ClubZidorUpdateSharedDataOpCmd;
using State = ZidorCardCellState;

struct TestServer final : Object, DeferredClient::ICommandQueue, DeferredClient::IExceptionHandler {
    TestServer(IClock& clock_, Ref<DeferredClient::CommandDispatcher> others_)
        : clock(clock_), others(std::move(others_)) {}
    Task<bool> QueueCommand(Ref<ISimCommand> command, Ref<IFailedPreconditionHandler> failed) override {
        co_await Delay(clock, answersAfter);
        if (refusesPrizes && command.As<ClubZidorGrantWeeklyRewardsCmd>()) throw SoftServerFirstFailureException();
        co_return co_await others->CheckAndDispatchAsync(std::move(command), std::move(failed));
    }
    bool TryHandle(const std::exception_ptr&) override { return false; }

    IClock& clock;
    const Ref<DeferredClient::CommandDispatcher> others;
    TimeSpan answersAfter;
    bool refusesPrizes = false; // rejects the commands that pay for full cards
};

struct ClubBingoTest : FeatureFixture {
    const Ref<MetaSimulation> sim = AddPlayer();
    const Ref<LazyPersistencyStore> store = New<LazyPersistencyStore>([] {
        const auto archivers = New<ArchiverRegistry>();
        archivers->Register<Value>(New<DefaultArchiver<Value>>());
        return archivers;
    }());
    const Ref<SharedValueViewResolver> views = New<SharedValueViewResolver>(store);
    const Ref<Testing::RecordingSession> session = New<Testing::RecordingSession>();
    const Ref<MetaSessionProvider> sessions = New<MetaSessionProvider>(Sim::ClientEventDomains::Presentation(), false);
    SharedOperationHandlerRegistry operations;
    Subscriber events;

    ClubBingoTest() {
        container->AddInstance(RefTo(ui));
        Sim::RegisterClubZidorViews(*views);
        SimCommandHandlers::Populate(*handlers, *GameContent(), {player, views, store});
        RegisterClubZidorOperation(operations, stage.Clock);
        events.SubscribeGlobal(sim->EventDispatcher(), [this](const RequestSharedValueOp& wanted) {
            ApplyToDocument(wanted.SharedOpCommand.As<Op>());
        });
        PublishGlobal(Sim::ClientEventDomains::Presentation(), MetaSessionInstantiated{session});
        container->AddInstance(New<SharedValueFetcher>(sessions, views, store));
        RecordActions({"club_zidor_pause_autocall", "club_zidor_end_autocall"});

        Guild& club = *sim->Guild();
        club.Descriptor.GroupId = club.Descriptor.ChatChannel = "aces";
        for (int64_t id : {42, 43}) club.AddMember({.MemberId = id, .Name = "Ada"});
        Save(New<ClubZidorSharedView>());
        // The player's card has the numbers 1 to 25, and the other member's has 11 to 35.
        Join(42, 1);
        Join(43, 11);
    }

    Ref<ClubZidorSharedView> Document() const { // returns a copy of the backend's document
        return New<ClubZidorSharedView>(session->documents.At(&MetaSharedKeys::ClubZidor));
    }
    void Save(const Ref<ClubZidorSharedView>& club) {
        views->SaveView(MetaSharedKeys::ClubZidor, club, {});
        session->documents = {{&MetaSharedKeys::ClubZidor, JsonValue(club->ToJson())}};
    }
    void ApplyToDocument(const Ref<Op>& op) {
        const auto club = Document();
        operations.TryGetHandler(*op)->Handle(*op, {{&MetaSharedKeys::ClubZidor, club}}, {});
        Save(club);
    }
    void Join(int64_t id, int32_t firstNumber) {
        const auto join = New<Op>(id);
        join->UpdatedCard = New<ClubZidorCard>();
        for (auto& cell : join->UpdatedCard->ClubZidorCells) cell.CellValue = firstNumber++;
        ApplyToDocument(join);
    }
    void GiveBalls(int64_t id, std::vector<int32_t> numbers) {
        const auto give = New<Op>(id);
        std::vector<ClubZidorBall> balls;
        for (int32_t number : numbers) balls.push_back({number, id});
        give->AssignedBalls = {balls.begin(), balls.end()};
        ApplyToDocument(give);
        if (id == 42)
            sim->Process(
                [&] { sim->Resources()->At(Resources::ClubZidorBall)->Credit(static_cast<int32_t>(numbers.size())); });
    }
    void GiveBallsUpTo(int32_t last) { // 25 balls fill the player's card
        std::vector<int32_t> numbers(static_cast<size_t>(last));
        std::iota(numbers.begin(), numbers.end(), 1);
        GiveBalls(42, std::move(numbers));
    }
    Ref<TestServer> AddServer() { // adds a server that receives all later commands
        const auto server = New<TestServer>(stage.Clock, container->Resolve<DeferredClient::CommandDispatcher>());
        container->Remove<DeferredClient::CommandDispatcher>();
        container->AddInstance(New<DeferredClient::CommandDispatcher>(handlers, server, server));
        return server;
    }
    Ref<ClubZidorManager> StartManager() {
        const auto bingo = New<ClubZidorManager>(*container);
        bingo->Init();
        stage.Play(0.1);
        return bingo;
    }
    State OthersCell(size_t index) const {
        return Document()->ClubMemberData.At(43).ZidorCard->ClubZidorCells[index].CellState;
    }
};

} // namespace

TEST_F(ClubBingoTest, CalledBallsCountForAllMembersAndAreSentTogether) {
    GiveBalls(42, {11, 70, 12});
    const auto bingo = StartManager();
    EXPECT_EQ(bingo->BallCurrency, 3);
    Take();
    EXPECT_FALSE(bingo->CallZidorBall());
    EXPECT_EQ(bingo->Contribution, 2); // the number is on the cards of both members
    ASSERT_EQ(bingo->AssistedMembers.size(), 1u);
    EXPECT_EQ(bingo->AssistedMembers[0].Qzid, 43);
    EXPECT_FALSE(bingo->CallZidorBall());
    EXPECT_TRUE(bingo->AssistedMembers.empty());
    EXPECT_EQ(OthersCell(0), State::uncalled);
    EXPECT_FALSE(bingo->CallZidorBall()); // the last ball
    stage.Play(0.1);
    EXPECT_THAT(Take(),
                ElementsAre("ClubZidorGrantResourceLootCmd", "ClubZidorGrantResourceLootCmd", "ClubZidorCallBallCmd"));
    EXPECT_EQ(OthersCell(0), State::called);
    EXPECT_EQ(OthersCell(1), State::called);
    EXPECT_EQ(bingo->DetermineTopContributors()[0].Contribution, Document()->ClubMemberData.At(42).Contribution);
    EXPECT_EQ(sim->Resources()->At(Resources::ClubZidorBall)->Current(), 0);
    EXPECT_FALSE(bingo->CanCallBall());
    bingo->Clean();
}

TEST_F(ClubBingoTest, AvailableBallsMatchTheBackendsAfterManyCalls) {
    GiveBalls(42, {70});
    sim->Process(
        [&] { sim->Resources()->At(Resources::ClubZidorBall)->Credit(29); }); // the new balls have no numbers yet
    const auto bingo = StartManager();
    for (int32_t call = 0; call < 18; ++call) {
        bingo->CallZidorBall();
        stage.Play(0.1);
    }
    EXPECT_EQ(Document()->BallsCalledSinceLastReset, 10); // sent in batches of ten, in case the player closes the game
    PublishGlobal(sim->EventDispatcher(), FlushClubZidorBallsEvent());
    stage.Play(0.1);
    const auto numbers = [](const auto& balls) {
        std::vector<int32_t> values;
        for (const ClubZidorBall& ball : balls) values.push_back(ball.Value);
        return values;
    };
    EXPECT_EQ(numbers(bingo->AvailableBalls), numbers(Document()->ClubMemberData.At(42).AvailableBalls));
}

TEST_F(ClubBingoTest, BallsAreCalledInTheOrderThatThePlayerSees) {
    AddServer()->answersAfter = TimeSpan::FromSeconds(3); // new balls arrive late, as after many rewards
    sim->Process([&] { sim->Resources()->At(Resources::ClubZidorBall)->Credit(30); });
    const auto bingo = StartManager();
    stage.Play(7);
    std::vector<int32_t> seen, called;
    for (; bingo->CanCallBall(); stage.Play(1.4)) {
        seen.push_back(bingo->AvailableBalls.front().Value);
        bingo->CallZidorBall();
    }
    stage.Play(4);
    const auto club = Document();
    for (const ClubZidorBall& ball : club->BallCalls) called.push_back(ball.Value);
    EXPECT_EQ(called.size(), 30u);
    EXPECT_EQ(called, seen);
    bingo->Clean();
}

TEST_F(ClubBingoTest, LateAnswersDontRestoreCalledBalls) {
    AddServer()->answersAfter = TimeSpan::FromSeconds(3);
    GiveBalls(42, {1, 2, 3});
    const auto bingo = StartManager();
    stage.Play(4);
    bingo->FlushAndFetch(); // the response arrives after the first ball has been called
    for (const int32_t ball : {1, 2, 3}) {
        EXPECT_EQ(bingo->AvailableBalls.front().Value, ball);
        bingo->CallZidorBall();
        if (ball == 2) PublishGlobal(sim->EventDispatcher(), FlushClubZidorBallsEvent());
        stage.Play(4);
    }
    stage.Play(4);
    EXPECT_EQ(bingo->BallCurrency, 0);
    EXPECT_EQ(Document()->BallsCalledSinceLastReset, 3);
    EXPECT_EQ(sim->Resources()->At(Resources::ClubZidorBall)->Current(), 0);
    bingo->Clean();
}

TEST_F(ClubBingoTest, EachFullCardIsPaidOnce) {
    GiveBallsUpTo(25);
    const auto bingo = StartManager();
    const int32_t chips = sim->Resources()->Chips()->Current();
    int32_t full = 0;
    for (int call = 0; call < 40; ++call) full += bingo->CallZidorBall(); // doesn't wait for the new card
    stage.Play(0.5);
    EXPECT_EQ(full, 1);
    EXPECT_EQ(sim->Resources()->Chips()->Current(), chips + 2000);
    EXPECT_EQ(bingo->Blackouts(), 1);
    EXPECT_EQ(Document()->ClubMemberData.At(42).Blackouts, 1);
    EXPECT_FALSE(bingo->Card()->HasBlackedOut());
    EXPECT_THAT(Take(), Contains("ClubZidorGrantWeeklyRewardsCmd").Times(1));
    bingo->Clean();
}

TEST_F(ClubBingoTest, AFullCardStaysUntilItIsPaid) {
    SetUnseenFailureHandler([](const std::exception_ptr&) {}); // ignores the expected exception
    const auto server = AddServer();
    server->refusesPrizes = true;
    GiveBallsUpTo(25);
    const auto bingo = StartManager();
    const int32_t chips = sim->Resources()->Chips()->Current();
    for (int call = 0; call < 25; ++call) bingo->CallZidorBall();
    stage.Play(0.5);
    EXPECT_TRUE(bingo->Card()->HasBlackedOut());
    server->refusesPrizes = false;
    Actions()->TriggerAction("show_club_zidor");
    int32_t counted = 0; // chips shown in the HUD
    ActionSubscriber hud;
    hud.On(ui->UIActionRegistry, "update_hud_resources_instant", sim.Get(),
           [&](MetaSimulation& meta) { counted = meta.Resources()->Chips()->Current(); });
    PublishGlobal(sim->EventDispatcher(), ClubZidorFetchedSharedDocumentEvent{Document()});
    stage.Play(0.5);
    EXPECT_EQ(counted, chips + 2000);
    EXPECT_EQ(bingo->Blackouts(), 1);
    EXPECT_FALSE(bingo->Card()->HasBlackedOut());
    bingo->Clean();
}

TEST_F(ClubBingoTest, ADamagedCardIsReplaced) {
    const auto bingo = StartManager();
    const int32_t chips = sim->Resources()->Chips()->Current();
    for (const auto& [cells, paid] : {std::pair(0, 0), {30, 2000}}) {
        const auto damaged = Document();
        Array<ClubZidorCell>& card = damaged->ClubMemberData.At(42).ZidorCard->ClubZidorCells;
        card = Array<ClubZidorCell>(static_cast<size_t>(cells));
        for (ClubZidorCell& cell : card) cell.RaiseStateTo(State::daubed);
        Save(damaged);
        Actions()->TriggerAction("show_club_zidor");
        Actions()->TriggerAction("hide_club_zidor"); // compares the damaged card with the one that the player sees
        DeferredClient::ForgetTask(container->Resolve<DeferredClient::CommandDispatcher>()->CheckAndDispatchAsync(
            New<ClubZidorGrantWeeklyRewardsCmd>()));
        stage.Play(0.1);
        EXPECT_EQ(sim->Resources()->Chips()->Current(), chips + paid) << cells;
        PublishGlobal(sim->EventDispatcher(), ClubZidorFetchedSharedDocumentEvent{Document()});
        stage.Play(0.5);
        EXPECT_EQ(bingo->Card()->ClubZidorCells.size(), 25u);
        EXPECT_EQ(Document()->ClubMemberData.At(42).ZidorCard->ClubZidorCells.size(), 25u);
    }
    bingo->Clean();
}

TEST_F(ClubBingoTest, FullCardsAreCountedSeparatelyForEachClub) {
    GiveBallsUpTo(25);
    AddServer()->answersAfter = TimeSpan::FromMilliseconds(10); // otherwise, commands would run within each other
    const auto bingo = StartManager();
    for (int call = 0; call < 25; ++call) bingo->CallZidorBall();
    stage.Play(0.5);
    EXPECT_EQ(bingo->Blackouts(), 1);
    sim->Guild()->Descriptor.GroupId = "bears"; // the player was removed from the first club and has joined another
    Save(New<ClubZidorSharedView>());
    sim->Publish(SimCommandCompleteEvent());
    stage.Play(0.5);
    EXPECT_TRUE(bingo->Card());
    EXPECT_EQ(bingo->Blackouts(), 0);
    bingo->Clean();
}

TEST_F(ClubBingoTest, VisitsAreSavedOnlyIfTheClubIsAvailable) {
    const auto bingo = StartManager();
    const auto visit = [&] {
        Actions()->TriggerAction("show_club_zidor");
        stage.Play(0.1);
        Actions()->TriggerAction("hide_club_zidor");
        stage.Play(0.1);
    };
    const auto known = std::exchange(session->documents, {});
    visit();
    session->documents = known;
    EXPECT_EQ(Document()->ClubMemberData.At(42).LastSessionTime, DateTime());
    visit();
    EXPECT_NE(Document()->ClubMemberData.At(42).LastSessionTime, DateTime()) << "the visit is saved";
    bingo->Clean();
}

TEST_F(ClubBingoTest, ChipsPaidBeforeTheDialogOpensReachTheHUDImmediately) {
    const auto bingo = StartManager();
    GiveBallsUpTo(25);
    const auto call = New<Op>(42); // fills the card, as if the game had closed before the payment
    call->AmountOfBallsToCall = 25;
    call->SessionTime = sim->Now().ToDateTime();
    ApplyToDocument(call);
    const int32_t chips = sim->Resources()->Chips()->Current();
    int32_t counted = 0; // chips shown in the HUD
    ActionSubscriber hud;
    hud.On(ui->UIActionRegistry, "update_hud_resources_instant", sim.Get(),
           [&](MetaSimulation& meta) { counted = meta.Resources()->Chips()->Current(); });
    PublishGlobal(sim->EventDispatcher(), ClubZidorFetchedSharedDocumentEvent{Document()});
    stage.Play(0.1);
    EXPECT_EQ(counted, chips + 2000);
    EXPECT_NE(Document()->ClubMemberData.At(42).LastSessionTime, DateTime())
        << "otherwise, the player wouldn't see the week's results";
}

TEST_F(ClubBingoTest, TheDialogOpensWithClubmatesBallsOrTheWeeksResults) {
    std::vector<ClubZidorMode> modes;
    Actions()->AddActionListener("club_zidor_initial_fetch_complete", [&](const std::string&, const Value& mode) {
        modes.push_back(mode.As<ClubZidorMode>());
    });
    const auto bingo = StartManager();
    const auto show = [&] {
        Actions()->TriggerAction("show_club_zidor");
        stage.Play(0.1);
        Actions()->TriggerAction("club_zidor_shown"); // normally triggered by the dialog
        stage.Play(0.1);
    };
    show();
    EXPECT_EQ(bingo->AgeOfLastSessionsGame, ClubZidorManager::ClubZidorGameAge::None);
    Actions()->TriggerAction("hide_club_zidor"); // saves the time of the visit
    stage.Play(0.1);

    GiveBalls(43, {20, 70});
    const auto call = New<Op>(43);
    call->AmountOfBallsToCall = 2;
    ApplyToDocument(call);
    show();
    EXPECT_EQ(bingo->UnseenBallCalls, 2);
    EXPECT_FALSE(bingo->ResolveClubmateBalls());
    EXPECT_EQ(bingo->Card()->ClubZidorCells[19].CellState, State::daubed);
    EXPECT_EQ(Document()->ClubMemberData.At(42).LastSeenBallsCalledTotal, 2);

    stage.Clock.Advance(TimeSpan::FromDays(7));
    const auto club = Document();
    club->LastReset = stage.Clock.UtcNow();
    Save(club);
    show();
    EXPECT_THAT(modes,
                ElementsAre(ClubZidorMode::CallBalls, ClubZidorMode::ResolveClubmateBalls, ClubZidorMode::EndWeekFlow));
    bingo->Clean();
}

namespace {

// Tests the club bingo page through taps.
struct ClubBingoPageTest : ClubBingoTest {
    const Ref<TestServer> server = AddServer();
    Ref<ClubZidorDataProvider> shown;
    Ref<SceneObject> page;
    std::vector<std::pair<double, std::string>> happened; // events with the seconds since the page was set up
    TimeSpan start;

    ClubBingoPageTest() {
        container->AddInstance(New<SocialPlayerManager>(container->Resolve<IClock>(), GameContent(), sessions));
        const auto record = [this](const char* action, auto describe) {
            Actions()->AddActionListener(action, [this, describe](const std::string&, const Value& param) {
                happened.emplace_back((stage.Clock.Elapsed() - start).TotalSeconds(), describe(param));
            });
        };
        const auto index = [](const char* text) {
            return [text](const Value& param) { return Format(text, param.As<int32_t>()); };
        };
        const auto text = [](const char* text) { return [text](const Value&) { return std::string(text); }; };
        Actions()->AddActionListener("club_zidor_setup_complete",
                                     [this](const std::string&, const Value&) { start = stage.Clock.Elapsed(); });
        record("zidor_add_ball_start",
               [](const Value& param) { return Format("tray {0}", param.As<BallTemplateData>().NumberValue); });
        record("club_zidor_emit_clubmate_called_ball_doober",
               [](const Value& param) { return param.As<ClubZidorEmitBallDooberParam>().VomitData->TargetId; });
        record("club_zidor_explode_unused_clubmate_ball", index("burst {0}"));
        record("club_zidor_finished_resolving_clubmate_balls", text("finished"));
        record("club_zidor_fire_ball_at_cell", index("to {0}"));
        record("club_zidor_fire_ball_at_cell_reset", text("covered"));
        record("club_zidor_ball_missed", text("missed"));

        shown = container->Create<ClubZidorDataProvider>();
        shown->Initialize(New<ClubZidorIntent>(New<ClubZidorManager>(*container)));
        Data()->AddDataProvider(shown);
        page = stage.Screens.Get("UI/Guild/ClubZidorDialog").Instantiate(&Layer(UILayerId::FullScreenOverlayLayer));
        page->SetActive(false);
    }
    ~ClubBingoPageTest() override { Data()->RemoveDataProvider(shown); }

    void Play(double seconds) {
        for (const TimeSpan end = stage.Clock.Elapsed() + TimeSpan::FromSeconds(seconds);
             stage.Clock.Elapsed() < end;) {
            for (const auto& load : std::exchange(loader->Waiting, {})) load();
            presentation->ProcessWork();
            stage.Frame();
        }
    }
    void OpenPage() {
        page->SetActive(true);
        Actions()->TriggerAction("show_club_zidor");
        Play(0.8);
    }
    void ClosePage() {
        Actions()->TriggerAction("hide_club_zidor");
        page->SetActive(false);
        Play(0.1);
    }
    void Tap(const char* button) { stage.Tap(std::string("FullScreenOverlayLayer/ClubZidorDialog/") + button); }
    void ExpectHappened(const std::vector<std::pair<double, std::string>>& expected) {
        const auto actual = std::exchange(happened, {});
        ASSERT_EQ(actual.size(), expected.size()) << testing::PrintToString(actual);
        for (size_t i = 0; i < expected.size(); ++i) {
            EXPECT_EQ(actual[i].second, expected[i].second);
            EXPECT_NEAR(actual[i].first, expected[i].first, 0.25) << expected[i].second; // each wait may add a frame
        }
    }
    State ShownCell(int32_t index) const { return shown->_clubCardModel->At(index)->State(); }
};

} // namespace

TEST_F(ClubBingoPageTest, ShowsTheCallsOfClubmatesAndOfThePlayer) {
    OpenPage();
    ClosePage();
    GiveBalls(43, {20, 70, 1, 71, 24, 72, 5, 73, 2});
    const auto call = New<Op>(43);
    call->AmountOfBallsToCall = 9;
    ApplyToDocument(call);
    GiveBalls(42, {12, 40, 6});
    happened.clear();
    OpenPage();
    Play(1.3);
    EXPECT_EQ(shown->_additionalClubCallsToResolve->Value(), 3);
    EXPECT_FALSE(shown->_isCallButtonEnabled->Value());
    EXPECT_TRUE(stage.LooksLike("club-bingo-clubmates"));
    Play(3.5);
    ExpectHappened({{0, "tray 71"},
                    {0.01, "tray 24"},
                    {0.02, "tray 72"},
                    {0.03, "tray 5"},
                    {0.04, "tray 73"},
                    {0.05, "tray 2"},
                    {0.86, "ClubZidorCell1"},
                    {1.16, "burst 1"},
                    {1.56, "ClubZidorCell4"},
                    {1.86, "burst 3"},
                    {2.26, "ClubZidorCell23"},
                    {2.56, "burst 5"},
                    {4.46, "finished"}});
    for (const int32_t cell : {0, 1, 4, 19, 23}) EXPECT_EQ(ShownCell(cell), State::daubed) << cell;

    Play(1);
    Take();
    start = stage.Clock.Elapsed();
    Tap("Calls/Call");
    Play(0.5);
    EXPECT_TRUE(stage.LooksLike("club-bingo"));
    Play(0.5);
    Tap("Calls/Call"); // ignored, because the first ball is still moving
    Play(1);
    Tap("Calls/Call");
    Play(2.2);
    ExpectHappened({{0.82, "to 11"}, {1.07, "covered"}, {2.5, "missed"}});
    EXPECT_EQ(ShownCell(11), State::daubed);
    ASSERT_EQ(shown->_assistedClubMembers->Count(), 1);
    EXPECT_EQ(shown->_assistedClubMembers->At<AssistedClubMemberModel>(0)->_name->Value(), "Ada");
    EXPECT_THAT(Take(), testing::Not(Contains("ClubZidorCallBallCmd")));
    Play(1);
    EXPECT_THAT(Take(), Contains("ClubZidorCallBallCmd").Times(1));
    EXPECT_EQ(Document()->BallsCalledSinceLastReset, 9 + 2);
    EXPECT_EQ(shown->_ballCurrency->Value(), 1);
    stage.Press("FullScreenOverlayLayer/ClubZidorDialog/Card/Body/Cells/Cell");
    Play(0.5);
    EXPECT_TRUE(stage.LooksLike("club-bingo-caller"));
    stage.Release();
    Tap("Members/Member/Bubble");
    EXPECT_TRUE(shown->_assistedClubMembers->At<AssistedClubMemberModel>(0)->_isPopped->Value());
    Play(1);

    Tap("Ranking");
    Play(0.3);
    EXPECT_TRUE(stage.LooksLike("club-bingo-ranking"));
    Tap("Leaderboard/Sheet/Close");
    Tap("Prize");
    Play(0.3);
    EXPECT_TRUE(stage.LooksLike("club-bingo-prizes"));
    Tap("CardPrizes/Sheet/Close");
    Tap("Help");
    Play(1);
    EXPECT_TRUE(stage.LooksLike("club-bingo-help"));
}

TEST_F(ClubBingoPageTest, DiamondsForMoreClubmatesThanThePageShowsAreCounted) {
    for (int64_t id = 44; id < 49; ++id) { // with Ada, the ball helps six clubmates
        sim->Guild()->AddMember({.MemberId = id, .Name = "Ben"});
        Join(id, 11);
    }
    GiveBalls(42, {11});
    OpenPage();
    RecordActions({"increment_HUD_diamonds"});
    const int32_t diamonds = sim->Resources()->At(Resources::Diamonds)->Current();
    Tap("Calls/Call");
    Play(3.5);
    EXPECT_EQ(shown->_assistedClubMembers->Count(), 5);
    const auto done = Take();
    EXPECT_THAT(done, Contains("increment_HUD_diamonds").Times(1));
    EXPECT_THAT(done, Contains("ClubZidorGrantResourceLootCmd").Times(1)) << "later commands wait for each of them";
    EXPECT_EQ(sim->Resources()->At(Resources::Diamonds)->Current(), diamonds + 6);
    ClosePage();
}

TEST_F(ClubBingoPageTest, AFullCardIsReplacedByANewOne) {
    GiveBallsUpTo(27);
    const int32_t chips = sim->Resources()->Chips()->Current();
    const auto isGolden = [&] { return shown->_clubCardModel->At(24)->Golden->Value(); };
    // Postpones the request for a review, which would stop the automatic calls.
    sim->Process([&] { sim->Player()->AppReview.NextShowTime = sim->Now() + TimeSpan::FromDays(1); });
    OpenPage();
    Tap("Calls/Auto");
    for (int32_t seconds = 0; seconds < 60 && !isGolden(); ++seconds) Play(1);
    ASSERT_TRUE(isGolden());
    EXPECT_FALSE(shown->_isAutoCalling->Value());
    Play(2);
    EXPECT_TRUE(stage.LooksLike("club-bingo-full"));
    for (int32_t seconds = 0; seconds < 10 && isGolden(); ++seconds) Play(1);
    Play(2);
    EXPECT_EQ(shown->Manager()->Card()->ClubZidorCells[12].CellState, State::daubed);
    EXPECT_EQ(ShownCell(12), State::daubed);
    EXPECT_EQ(ShownCell(0), State::uncalled);
    EXPECT_EQ(sim->Resources()->Chips()->Current(), chips + 2000);
    Play(5);
    EXPECT_EQ(shown->_ballCurrency->Value(), 0); // the automatic calls continued with the new card
}

TEST_F(ClubBingoPageTest, AFullCardWaitsForItsPrizes) {
    GiveBallsUpTo(25);
    OpenPage();
    while (shown->Manager()->BallCurrency > 1) shown->Manager()->CallZidorBall();
    server->answersAfter = TimeSpan::FromSeconds(6); // as if the last balls had helped many clubmates
    Tap("Calls/Call");
    Play(6);
    EXPECT_TRUE(shown->_clubCardModel->At(24)->Golden->Value());
    EXPECT_FALSE(shown->_isGivingBlackoutRewards->Value());
    Play(2);
    EXPECT_TRUE(shown->_isGivingBlackoutRewards->Value());
    EXPECT_EQ(shown->_blackOutLootContainer->Count(), 1);
}

TEST_F(ClubBingoPageTest, PrizesFromTheLastVisitReachTheHUD) {
    GiveBallsUpTo(25);
    const int32_t chips = sim->Resources()->Chips()->Current();
    OpenPage();
    while (shown->Manager()->BallCurrency > 1) shown->Manager()->CallZidorBall();
    server->answersAfter = TimeSpan::FromSeconds(6);
    Tap("Calls/Call");
    Play(2);
    ClosePage();
    OpenPage();
    int32_t counted = 0; // chips shown in the HUD
    ActionSubscriber hud;
    hud.On(ui->UIActionRegistry, "update_hud_resources_instant", sim.Get(),
           [&](MetaSimulation& meta) { counted = meta.Resources()->Chips()->Current(); });
    Play(6);
    EXPECT_EQ(counted, chips + 2000);
}

TEST_F(ClubBingoPageTest, AutomaticCallsWaitForMoreBalls) {
    server->answersAfter = TimeSpan::FromSeconds(8);
    GiveBalls(42, {70});
    sim->Process(
        [&] { sim->Resources()->At(Resources::ClubZidorBall)->Credit(2); }); // the new balls have no numbers yet
    OpenPage();
    Play(10);
    server->answersAfter = {}; // only affects later requests: the numbers of the two new balls are still delayed
    Tap("Calls/Auto");
    Play(4);
    EXPECT_EQ(shown->_ballCurrency->Value(), 2);
    EXPECT_EQ(Document()->BallsCalledSinceLastReset, 1);
    Play(10);
    EXPECT_EQ(shown->_ballCurrency->Value(), 0);
    EXPECT_FALSE(shown->_isAutoCalling->Value());
}

TEST_F(ClubBingoPageTest, DaubsCalledCellsWhoseBallIsNoLongerListed) {
    OpenPage();
    ClosePage();
    GiveBalls(43, {70});
    const auto call = New<Op>(43);
    call->AmountOfBallsToCall = 1;
    ApplyToDocument(call);
    const auto club = Document();
    club->ClubMemberData.At(42).ZidorCard->ClubZidorCells[19].RaiseStateTo(State::called);
    Save(club);
    OpenPage();
    Play(6);
    EXPECT_EQ(ShownCell(19), State::daubed);
}

TEST_F(ClubBingoPageTest, APlayerWhoLeavesDuringTheCelebrationGetsTheNewCard) {
    GiveBallsUpTo(25);
    const int32_t chips = sim->Resources()->Chips()->Current();
    OpenPage();
    Tap("Calls/Auto");
    while (!shown->_clubCardModel->At(24)->Golden->Value()) Play(0.01);
    ClosePage();
    const int32_t next = shown->Manager()->Card()->ClubZidorCells[3].CellValue;
    GiveBalls(42, {next});
    OpenPage();
    EXPECT_EQ(ShownCell(3), State::uncalled);
    happened.clear();
    while (shown->Manager()->AvailableBalls.front().Value != next) shown->Manager()->CallZidorBall();
    Tap("Calls/Call");
    Play(2);
    EXPECT_EQ(ShownCell(3), State::daubed);
    EXPECT_EQ(sim->Resources()->Chips()->Current(), chips + 2000);
}

TEST_F(ClubBingoPageTest, LeavingDuringACallHidesTheBallAndDaubsTheCell) {
    GiveBalls(42, {12});
    OpenPage();
    Tap("Calls/Call");
    Play(0.5);
    const SceneObject* ball = page->Find("Stage/CalledBall");
    EXPECT_TRUE(ball->IsActive());
    ClosePage();
    Play(3);
    OpenPage();
    EXPECT_FALSE(ball->IsActive());
    EXPECT_EQ(ShownCell(11), State::daubed);
}

TEST_F(ClubBingoPageTest, APlayerWhoLeavesBeforeClubmatesBallsAreShownMissesThem) {
    OpenPage();
    ClosePage();
    GiveBalls(43, {70});
    const auto call = New<Op>(43);
    call->AmountOfBallsToCall = 1;
    ApplyToDocument(call);
    page->SetActive(true);
    Actions()->TriggerAction("show_club_zidor");
    Play(0.5);
    const auto sequencer = container->Resolve<DeferredClient::ISequencer>();
    const Task<> other = sequencer->SequencePresentation([sequencer] { return sequencer->ScaledDelay(1000); });
    Play(0.3);
    ClosePage();
    Play(4);
    EXPECT_TRUE(other.HasEnded());
    EXPECT_THAT(happened, ElementsAre(testing::Pair(testing::_, "tray 70"), testing::Pair(testing::_, "finished")));
}

TEST_F(ClubBingoPageTest, ShowsLastWeeksResultsPageByPage) {
    OpenPage();
    ClosePage();
    stage.Clock.Advance(TimeSpan::FromDays(7));
    const auto club = Document();
    club->PreviousGame_LastReset = club->LastReset;
    club->LastReset = stage.Clock.UtcNow();
    club->PreviousGame_MemberContributions = {{42, 12}, {43, 30}, {44, 0}};
    club->PreviousGame_MemberBlackouts = {{43, 1}};
    Save(club);
    RecordActions({"presentation_sequence_running", "presentation_sequence_complete", "club_zidor_week_end_finish"});
    const TaskCompletionSource<> players;
    session->answer = [=] { return players.GetTask(); };
    OpenPage();
    ClosePage(); // closed before the server has responded
    OpenPage();
    players.SetResult();
    Take();
    Tap("Week/Next");
    Play(0.6);
    EXPECT_TRUE(stage.LooksLike("club-bingo-week"));
    Tap("Week/Next");
    Play(0.6);
    EXPECT_EQ(shown->_weekResults_clubResults_clubContributions->Value(), 42);
    Tap("Week/Next");
    Play(0.6);
    EXPECT_EQ(shown->_weekResults_topThree_players->Count(), 2);
    for (const Ref<ModelBase>& row : *shown->_weekResults_topThree_players) { // the test's session provides no names
        row.Cast<LeaderBoardPlayerModel>()->Name->Set(row.Cast<LeaderBoardPlayerModel>()->IsPlayer->Value() ? "Bo"
                                                                                                            : "Ada");
        row.Cast<LeaderBoardPlayerModel>()->Title->Set("Lucky Dauber");
    }
    Play(0.1);
    EXPECT_TRUE(stage.LooksLike("club-bingo-best"));
    Tap("Week/Next");
    Play(0.6);
    Tap("Week/Next");
    EXPECT_THAT(Take(), ElementsAre("presentation_sequence_complete", "ClubZidorUpdateSharedDocCmd",
                                    "club_zidor_week_end_finish"))
        << "the results count as seen even if the player closes the game now";
    EXPECT_FALSE(shown->_isInEndWeekFlow->Value());
}

TEST_F(RoundFixture, ClubBallsAreOnTheCardsOfMembers) {
    const auto ball = GameContent<ProtoPowerup>("power_ups.club_ball");
    const auto ballsOnCards = [&] {
        int32_t balls = 0;
        for (const auto& card : sim->GetZidorCards())
            for (const auto& space : card->Spaces()) balls += space->Powerup() == ball;
        return balls;
    };
    StartRound(1, "london");
    EXPECT_EQ(ballsOnCards(), 0);
    dto.IsInValidGuild = dto.IsClubZidorEnabled = true;
    StartRound(1, "london");
    EXPECT_EQ(ballsOnCards(), 2);
}

} // namespace Brackwen::Client
