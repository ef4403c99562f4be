// A room on a server. Ann ("she") plays the whole game, and Ben plays without a screen.
#include "client/fixtures/GameFixture.h"
#include "features/clubs/ClubsStage.h"
#include "features/room/ZidorRoomDataProvider.h"
#include "game/rewards/TimeBonus.h"
#include "session/diagnostics/ExceptionManager.h"

#include <bit>

namespace Brackwen::Client {
namespace {

using Testing::PlayRound;

struct OnlineRoomTest : ClubsStage {
    static constexpr const char* cAwards = "UI/LocalPopupLayer/AwardsDialog";
    static constexpr const char* cRoom = "UI/FullScreenOverlayLayer/ZidorRoomDialog";

    void ChooseCards() {
        Tap(GameFixture::cCity + std::string("/First"));
        Tap("UI/LocalPopupLayer3/PreZidorRoomSelectDialog/Rooms");
        Tap(GameFixture::cCards);
        Tap("UI/LocalPopupLayer3/PowerupRollPanel/Card/Play");
    }
    void Enter() {
        Tap("UI/GlobalPopupLayer/PowerupsReinforcementPopup/Card/Play");
        Reach([this] { return Round() && Round()->RoomSim()->HasRoundStart() && Sees(cRoom); });
    }
    Ref<Sim::ZidorSim> Round() { return Get<ISimulationProvider<Sim::ZidorSim>>()->Sim(); }
    int32_t BallsCalled() { return Round()->RoomSim()->GetBallsCalled(Round()->Now()); }

    // Game time passes more slowly while she isn't connected, because connecting takes real time.
    void GoOn(bool isBroken) {
        const double seconds = isBroken || !Get<IZidorGameService>()->IsConnected() ? 0.01 : 0.05;
        game->Frame(seconds);
        GoOnAlone(seconds);
    }
    void GoOnAlone(double seconds) { // everything except her game
        clock.Advance(TimeSpan::FromSeconds(seconds));
        services.Backend().Rooms().Frame();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    void SeekRoom() { // until the service has found one; her game doesn't know it yet
        const char* const play = "UI/GlobalPopupLayer/PowerupsReinforcementPopup/Card/Play";
        Reach([&] { return Sees(play); });
        Play(0.6);
        game->Tap(play);
        Reach([this] { return services.Backend().Rooms().StatusOf(Sim()->Player()->QzID()).Find("connection"); });
    }
    void Sleep(double seconds) { // her phone
        for (double left = seconds; left > 0; left -= 0.05) GoOnAlone(0.05);
        game->Clock.Advance(TimeSpan::FromSeconds(seconds));
    }
    void TakeCall() { // for a minute; her phone loses the network, and needs a moment to find it again
        const auto goOn = [this] {
            for (int32_t frames = 0; frames < 150; ++frames) GoOn(true);
        };
        services.IsGone = true;
        goOn();
        game->Played.Client().OnPauseChanged(true);
        Sleep(60);
        game->Played.Client().OnPauseChanged(false);
        goOn();
        services.IsGone = false;
    }
    void ComeBack() { // after her game was killed
        game.reset();
        hasRooms = true;
        game.emplace(GameSettings{.data = folder.path + "data",
                                  .installed = "installed",
                                  .player = folder.path + "player",
                                  .install = &InstallLogin});
        Come();
    }
    void Break(double seconds) {
        for (const TimeSpan end = clock.Elapsed() + TimeSpan::FromSeconds(seconds); clock.Elapsed() < end; GoOn(true))
            services.Backend().Rooms().HangUp();
    }
    template<class F> void PlayUntil(const F& isThere) {
        for (int32_t frames = 0; !isThere(); ++frames) {
            ASSERT_LT(frames, 20'000);
            DaubAll();
            GoOn(false);
        }
    }
    void Leave() {
        for (const char* action : {"exit_zidor", "GENERIC_MESSAGEBOX_BUTTON_1"}) {
            Get<UIActionRegistry>()->TriggerAction(action);
            Play(0.5);
        }
    }
    void DaubAll() {
        const auto room = Get<IDataProvidingService>()->GetDataProvider<ZidorRoomDataProvider>();
        for (; _daubed < BallsCalled(); ++_daubed)
            for (int32_t card = 0; card < room->Cards->Count(); ++card) {
                const int32_t number = Round()->RoomSim()->Balls()[static_cast<size_t>(_daubed)];
                if (const auto space = room->Cards->At<CardModel>(card)->FindSpace(number))
                    Get<IDataProvidingService>()->HandleDataAction(DataKey{"Cards", card, "Spaces", space->Index},
                                                                   "zidor_space_tapped", {});
            }
    }

private:
    int32_t _daubed = 0; // balls
};

TEST_F(OnlineRoomTest, BrokenLinesCostNobodyTheRound) {
    OnlinePlayer ben(services, clock, "Ben", [this] { Frame(); });
    ChooseCards();
    std::atomic<bool> isThere = false;
    const auto bensRoom =
        ben.Begin([&](HeadlessClient& game) { return PlayRound(game, [&] { return isThere = true; }); });
    while (!isThere && !bensRoom.HasEnded()) GoOnAlone(0.001);
    Enter();
    const std::string session = Round()->RoomSim()->SessionID();
    const int32_t before = Chips();

    PlayUntil([this] { return BallsCalled() >= 3; });
    Break(0.5);
    PlayUntil([this] { return BallsCalled() >= 8; });
    EXPECT_TRUE(Get<IZidorGameService>()->IsConnected());
    Break(10);
    PlayUntil([this] { return !Round(); });
    Reach([this] { return Sees(cAwards); });
    EXPECT_GT(Chips(), before);
    Reach([&] { return bensRoom.HasEnded(); });
    EXPECT_EQ(bensRoom.Result(), session);
}

TEST_F(OnlineRoomTest, APhoneCallBeforeTheRoundCostsNothing) {
    ChooseCards();
    SeekRoom();
    TakeCall();
    Reach([this] { return Round() && Round()->RoomSim()->HasRoundStart(); });
    EXPECT_FALSE(Round()->RoomSim()->IsRoundOver());
    EXPECT_EQ(BallsCalled(), 0);
}

// The phone call comes while the room loads, and doesn't break the connection.
TEST_F(OnlineRoomTest, AfterAShortCallTheBallsComeInTime) {
    ChooseCards();
    SeekRoom();
    Reach([this] { return static_cast<bool>(Round()); });
    const auto before = Round()->Now();
    game->Played.Client().OnPauseChanged(true);
    Sleep(8);
    game->Played.Client().OnPauseChanged(false);
    Reach([this] { return Sees(cRoom); });
    Play(0.5);
    EXPECT_GE(Round()->GetElapsedTime(Round()->Now(), before), TimeSpan::FromSeconds(8));
}

TEST_F(OnlineRoomTest, ACommandThatWaitsForTheServerMakesNoBallLate) {
    ChooseCards();
    Enter();
    const auto before = Round()->Now();
    const TimeSpan start = clock.Elapsed();
    const auto goOn = [this] {
        for (int32_t frames = 0; frames < 60; ++frames) GoOn(false);
    };
    const auto name = New<SetPlayerNameCmd>();
    name->Name = "Ann";
    services.IsGone = true;
    const Task<bool> named = Get<DeferredClient::CommandDispatcher>()->CheckAndDispatchAsync(name);
    goOn();
    services.IsGone = false;
    Reach([&] { return named.HasEnded(); });
    Reach([&] { // on a busy machine, the room's answers take longer
        return Round()->GetElapsedTime(Round()->Now(), before) > clock.Elapsed() - start - TimeSpan::FromSeconds(1);
    });
}

TEST_F(OnlineRoomTest, APhoneCallAtTheEndHidesNoAwards) {
    ChooseCards();
    Enter();
    PlayUntil([this] { return !Round(); });
    TakeCall();
    Reach([this] { return Sees(cAwards); });
}

TEST_F(OnlineRoomTest, ALongCallHidesNoWinnings) { // after the phone call, her game restarts
    ChooseCards();
    Enter();
    // Plays until three spaces are daubed: the free space and two numbers. By then, the room knows the first number,
    // which pays something.
    PlayUntil([this] { return std::popcount(Round()->GetZidorCard(0)->DaubPattern()) >= 3; });
    const TimeSpan before = game->Clock.Elapsed();
    Sleep(300); // until the others have finished the round
    game->Played.Client().OnWokenUp(before - TimeSpan::FromDays(1));
    Reach([this] { return Sees("UI/LocalPopupLayer3/ReconnectDialog/Held"); });
    EXPECT_EQ(game->Played.Client().RestartCount(), 1);
}

TEST_F(OnlineRoomTest, NobodyPaysForARoundThatIsOver) {
    OnlinePlayer ben(services, clock, "Ben", [this] { Frame(); });
    ChooseCards();
    const int32_t before = Chips();
    SeekRoom();
    std::atomic<bool> isThere = false;
    const auto bensRoom =
        ben.Begin([&](HeadlessClient& game) { return PlayRound(game, [&] { return isThere = true; }); });
    while (!isThere && !bensRoom.HasEnded()) GoOnAlone(0.001);
    while (!bensRoom.HasEnded()) Sleep(1);
    Confirm("The room is closed");
    EXPECT_EQ(Chips(), before);
    ComeBack();
    Play(3);
    EXPECT_FALSE(Sees(cBox)) << "there is no earlier round";
}

TEST_F(OnlineRoomTest, APlayerWhoseRoomBreaksDownGetsTheBetBack) {
    ChooseCards();
    const int32_t before = Chips();
    Enter();
    PlayUntil([this] { return BallsCalled() >= 3; });
    EXPECT_LT(Chips(), before);
    std::destroy_at(&services);
    std::construct_at(&services, clock, folder.path + "services", "installed");
    Confirm("Your bet is back");
    EXPECT_EQ(Chips(), before);
}

TEST_F(OnlineRoomTest, APlayerWhoIsGoneBeforeTheFirstDaubReadsOnceWhatThatCosts) {
    ChooseCards();
    const int32_t before = Chips();
    Enter();
    ComeBack();
    Confirm("An earlier round");
    EXPECT_LT(Chips(), before);
    ComeBack();
    Play(3);
    EXPECT_FALSE(Sees(cBox));
}

TEST_F(OnlineRoomTest, APlayerWhoHasChosenToLeaveReadsItNoSecondTime) {
    ChooseCards();
    Enter();
    hasRooms = false; // so she isn't told yet what she has won
    Leave();
    ComeBack();
    Reach([this] { return Sim()->GameSessionsCount() == 0; });
    Play(1);
    EXPECT_FALSE(Sees(cBox));
}

TEST_F(OnlineRoomTest, APlayerWhoGoesOnElsewhereReadsItAndMayComeBack) {
    ChooseCards();
    Enter();
    PlayUntil([this] { return BallsCalled() >= 3; });
    const std::string player = Get<MetaSessionProvider>()->Session()->AuthData().AccessToken;
    const auto goOnElsewhere = [&] {
        services.Backend().Answer("/game/create_session",
                                  {{"access_token", player}, {"time_coord", R"({"offset": 0, "scale": "1"})"}});
    };
    goOnElsewhere();
    Confirm("Playing elsewhere");
    Reach([this] { return game->Played.Client().RestartCount() == 1 && IsInLobby(); });

    // She has gone on with another device. When this phone is unlocked, however often, it doesn't take the game back.
    // She keeps what she collected on this phone just before she changed to the other device.
    Reach([this] { return Sim()->GameSessionsCount() == 0; });
    Do(New<ClaimTimeBonusCmd>());
    const int32_t chips = Chips();
    Play(6);
    Get<CommandBatch>()->AbortPendingBatch(); // what isn't sent by now is lost
    const Task<> sent = Get<CommandBatch>()->FlushPendingBatchAsync();
    Reach([&] { return sent.HasEnded(); });
    goOnElsewhere();
    Get<UIManager>()->StackPanelManager->ActivateGenericMessageBox(UILayerId::GlobalPopupLayer, "Tea is ready", "",
                                                                   true); // this box makes room for the notice
    Play(1);
    for (int32_t times = 0; times < 2; ++times) {
        game->Played.Client().OnWokenUp(game->Clock.Elapsed() - TimeSpan::FromDays(1));
        Reach([this] { return Sees(cBox); });
        Play(5);
    }
    EXPECT_EQ(game->Played.Client().RestartCount(), 1);
    Confirm("Playing elsewhere");
    Reach([this] { return game->Played.Client().RestartCount() == 2 && IsInLobby(); });
    EXPECT_EQ(Chips(), chips);
}

TEST_F(OnlineRoomTest, APlayerWhoseResultsAreMissingIsntLeftInTheRoom) {
    ChooseCards();
    Enter();
    hasRooms = false;
    Trigger("DEBUG_test_zidor_game_error");
    Get<ExceptionManager>()->HandleException(std::make_exception_ptr(Engine::QzHttpException("", {})),
                                             ExceptionPresentation::Normal);
    Play(20); // until her game has given up
    Confirm("Network Error");
    Confirm("One moment");
    Reach([this] { return game->Played.Client().RestartCount() == 1; });
}

TEST_F(OnlineRoomTest, APlayerWhoLeavesEarlyHasTheWinningsImmediately) {
    ChooseCards();
    Enter();
    PlayUntil([this] { return BallsCalled() >= 8; });
    Leave();
    Reach([this] { return Sees(cAwards); });
}

} // namespace
} // namespace Brackwen::Client
