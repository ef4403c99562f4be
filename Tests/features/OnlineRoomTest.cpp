// Tests rooms on a server. Ann plays the whole game, and Ben plays without a screen.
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
    void EnterRound() {
        Tap("UI/GlobalPopupLayer/PowerupsReinforcementPopup/Card/Play");
        WaitUntil([this] { return Round() && Round()->RoomSim()->HasRoundStart() && Sees(cRoom); });
    }
    Ref<Sim::ZidorSim> Round() { return Get<ISimulationProvider<Sim::ZidorSim>>()->Sim(); }
    int32_t BallsCalled() { return Round()->RoomSim()->GetBallsCalled(Round()->Now()); }

    // Game time passes more slowly while Ann isn't connected, because connecting takes real time.
    void PlayFrame(bool isBroken) {
        const double seconds = isBroken || !Get<IZidorGameService>()->IsConnected() ? 0.01 : 0.05;
        game->Frame(seconds);
        AdvanceOthers(seconds);
    }
    void AdvanceOthers(double seconds) { // advances everything except Ann's game
        clock.Advance(TimeSpan::FromSeconds(seconds));
        services.Backend().Rooms().Frame();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    void SeekRoom() { // waits until the service has found a room that Ann's game doesn't know yet
        const char* const play = "UI/GlobalPopupLayer/PowerupsReinforcementPopup/Card/Play";
        WaitUntil([&] { return Sees(play); });
        Play(0.6);
        game->Tap(play);
        WaitUntil([this] { return services.Backend().Rooms().StatusOf(Sim()->Player()->QzID()).Find("connection"); });
    }
    void SleepPhone(double seconds) {
        for (double left = seconds; left > 0; left -= 0.05) AdvanceOthers(0.05);
        game->Clock.Advance(TimeSpan::FromSeconds(seconds));
    }
    void TakePhoneCall() { // takes a minute, with the network lost from shortly before until shortly after the call
        const auto playFrames = [this] {
            for (int32_t frames = 0; frames < 150; ++frames) PlayFrame(true);
        };
        services.IsUnreachable = true;
        playFrames();
        game->Played.Client().OnPauseChanged(true);
        SleepPhone(60);
        game->Played.Client().OnPauseChanged(false);
        playFrames();
        services.IsUnreachable = false;
    }
    void RestartGame() { // restarts the game, as if the phone had closed it
        game.reset();
        hasRooms = true;
        game.emplace(GameSettings{.data = folder.path + "data",
                                  .installed = "installed",
                                  .player = folder.path + "player",
                                  .install = &InstallLogin});
        WaitForLobby();
    }
    void BreakConnection(double seconds) {
        for (const TimeSpan end = clock.Elapsed() + TimeSpan::FromSeconds(seconds); clock.Elapsed() < end;
             PlayFrame(true))
            services.Backend().Rooms().CloseConnections();
    }
    template<class F> void PlayUntil(const F& isDone) {
        for (int32_t frames = 0; !isDone(); ++frames) {
            ASSERT_LT(frames, 20'000);
            DaubAll();
            PlayFrame(false);
        }
    }
    void LeaveRound() {
        for (const char* action : {"exit_zidor", "GENERIC_MESSAGEBOX_BUTTON_1"}) {
            Get<UIActionRegistry>()->TriggerAction(action);
            Play(0.5);
        }
    }
    void DaubAll() {
        const auto room = Get<IDataProvidingService>()->GetDataProvider<ZidorRoomDataProvider>();
        for (; _daubedBalls < BallsCalled(); ++_daubedBalls)
            for (int32_t card = 0; card < room->Cards->Count(); ++card) {
                const int32_t number = Round()->RoomSim()->Balls()[static_cast<size_t>(_daubedBalls)];
                if (const auto space = room->Cards->At<CardModel>(card)->FindSpace(number))
                    Get<IDataProvidingService>()->HandleDataAction(DataKey{"Cards", card, "Spaces", space->Index},
                                                                   "zidor_space_tapped", {});
            }
    }

private:
    int32_t _daubedBalls = 0;
};

TEST_F(OnlineRoomTest, PlayersStayInTheRoundAfterLostConnections) {
    OnlinePlayer ben(services, clock, "Ben", [this] { Frame(); });
    ChooseCards();
    std::atomic<bool> isBenThere = false;
    const auto bensRoom =
        ben.StartWork([&](HeadlessClient& game) { return PlayRound(game, [&] { return isBenThere = true; }); });
    while (!isBenThere && !bensRoom.HasEnded()) AdvanceOthers(0.001);
    EnterRound();
    const std::string session = Round()->RoomSim()->SessionID();
    const int32_t before = Chips();

    PlayUntil([this] { return BallsCalled() >= 3; });
    BreakConnection(0.5);
    PlayUntil([this] { return BallsCalled() >= 8; });
    EXPECT_TRUE(Get<IZidorGameService>()->IsConnected());
    BreakConnection(10);
    PlayUntil([this] { return !Round(); });
    WaitUntil([this] { return Sees(cAwards); });
    EXPECT_GT(Chips(), before);
    WaitUntil([&] { return bensRoom.HasEnded(); });
    EXPECT_EQ(bensRoom.Result(), session);
}

TEST_F(OnlineRoomTest, TheRoundBeginsAfterThePlayersPhoneCall) {
    ChooseCards();
    SeekRoom();
    TakePhoneCall();
    WaitUntil([this] { return Round() && Round()->RoomSim()->HasRoundStart(); });
    EXPECT_FALSE(Round()->RoomSim()->IsRoundOver());
    EXPECT_EQ(BallsCalled(), 0);
}

// The phone call comes while the room is loading, and doesn't interrupt the connection.
TEST_F(OnlineRoomTest, TheRoundsTimeIsRightAfterAShortPhoneCall) {
    ChooseCards();
    SeekRoom();
    WaitUntil([this] { return static_cast<bool>(Round()); });
    const auto before = Round()->Now();
    game->Played.Client().OnPauseChanged(true);
    SleepPhone(8);
    game->Played.Client().OnPauseChanged(false);
    WaitUntil([this] { return Sees(cRoom); });
    Play(0.5);
    EXPECT_GE(Round()->GetElapsedTime(Round()->Now(), before), TimeSpan::FromSeconds(8));
}

TEST_F(OnlineRoomTest, TheRoundsTimeIsRightAfterASlowCommand) {
    ChooseCards();
    EnterRound();
    const auto before = Round()->Now();
    const TimeSpan start = clock.Elapsed();
    const auto playFrames = [this] {
        for (int32_t frames = 0; frames < 60; ++frames) PlayFrame(false);
    };
    const auto name = New<SetPlayerNameCmd>();
    name->Name = "Ann";
    services.IsUnreachable = true;
    const Task<bool> named = Get<DeferredClient::CommandDispatcher>()->CheckAndDispatchAsync(name);
    playFrames();
    services.IsUnreachable = false;
    WaitUntil([&] { return named.HasEnded(); });
    WaitUntil([&] { // the room's responses take longer on a busy machine
        return Round()->GetElapsedTime(Round()->Now(), before) > clock.Elapsed() - start - TimeSpan::FromSeconds(1);
    });
}

TEST_F(OnlineRoomTest, AwardsAreShownAfterAPhoneCallAtTheEndOfTheRound) {
    ChooseCards();
    EnterRound();
    PlayUntil([this] { return !Round(); });
    TakePhoneCall();
    WaitUntil([this] { return Sees(cAwards); });
}

TEST_F(OnlineRoomTest, WinningsAreShownAfterALongPhoneCall) { // the game restarts after the call
    ChooseCards();
    EnterRound();
    // Plays until three spaces are daubed: the free space and two numbers. By then, the room has received the first
    // number's daub, which earns a reward.
    PlayUntil([this] { return std::popcount(Round()->GetZidorCard(0)->DaubPattern()) >= 3; });
    const TimeSpan before = game->Clock.Elapsed();
    SleepPhone(300); // long enough for the others to finish the round
    game->Played.Client().OnWokenUp(before - TimeSpan::FromDays(1));
    WaitUntil([this] { return game->Played.Client().RestartCount() == 1; });

    // The city opens before the server has answered whether there are winnings.
    std::atomic<bool> isHeld = true;
    services.OnAnswered = [&](const std::string& path, const std::string&) {
        while (isHeld && path == "/game/fetch") std::this_thread::yield();
    };
    WaitForLobby();
    isHeld = false;
    services.OnAnswered = nullptr;
    WaitUntil([this] { return Sees("UI/LocalPopupLayer3/ReconnectDialog/Held"); });
}

TEST_F(OnlineRoomTest, ARoundThatIsOverBeforeThePlayerEntersCostsNothing) {
    OnlinePlayer ben(services, clock, "Ben", [this] { Frame(); });
    ChooseCards();
    const int32_t before = Chips();
    SeekRoom();
    std::atomic<bool> isBenThere = false;
    const auto bensRoom =
        ben.StartWork([&](HeadlessClient& game) { return PlayRound(game, [&] { return isBenThere = true; }); });
    while (!isBenThere && !bensRoom.HasEnded()) AdvanceOthers(0.001);
    while (!bensRoom.HasEnded()) SleepPhone(1);
    Confirm("The room is closed");
    EXPECT_EQ(Chips(), before);
    RestartGame();
    Play(3);
    EXPECT_FALSE(Sees(cBox)) << "no earlier round is reported";
}

TEST_F(OnlineRoomTest, APlayerWhoseRoomBreaksDownGetsTheBetBack) {
    ChooseCards();
    const int32_t before = Chips();
    EnterRound();
    PlayUntil([this] { return BallsCalled() >= 3; });
    EXPECT_LT(Chips(), before);
    std::destroy_at(&services);
    std::construct_at(&services, clock, folder.path + "services", "installed");
    Confirm("Your bet is back");
    EXPECT_EQ(Chips(), before);
}

TEST_F(OnlineRoomTest, AnAbandonedRoundIsReportedOnceAtTheNextStart) {
    ChooseCards();
    const int32_t before = Chips();
    EnterRound();
    RestartGame();
    Confirm("An earlier round");
    EXPECT_LT(Chips(), before);
    RestartGame();
    Play(3);
    EXPECT_FALSE(Sees(cBox));
}

TEST_F(OnlineRoomTest, ARoundThatThePlayerChoseToLeaveIsntReportedAtTheNextStart) {
    ChooseCards();
    EnterRound();
    hasRooms = false; // stops the rooms, so that the winnings aren't reported yet
    LeaveRound();
    RestartGame();
    WaitUntil([this] { return Sim()->GameSessionsCount() == 0; });
    Play(1);
    EXPECT_FALSE(Sees(cBox));
}

TEST_F(OnlineRoomTest, PlayersAreToldThatTheyPlayElsewhereAndCanReturn) {
    ChooseCards();
    EnterRound();
    PlayUntil([this] { return BallsCalled() >= 3; });
    const std::string player = Get<MetaSessionProvider>()->Session()->AuthData().AccessToken;
    const auto playElsewhere = [&] {
        services.Backend().Answer("/game/create_session",
                                  {{"access_token", player}, {"time_coord", R"({"offset": 0, "scale": "1"})"}});
    };
    playElsewhere();
    Confirm("Playing elsewhere");
    WaitUntil([this] { return game->Played.Client().RestartCount() == 1 && IsInLobby(); });

    // Ann continues on another device. Waking this phone, no matter how often, doesn't move the game back to it. Ann
    // keeps what she collected on this phone just before she changed devices.
    WaitUntil([this] { return Sim()->GameSessionsCount() == 0; });
    Do(New<ClaimTimeBonusCmd>());
    const int32_t chips = Chips();
    Play(6);
    Get<CommandBatch>()->AbortPendingBatch(); // drops the commands that haven't been sent
    const Task<> sent = Get<CommandBatch>()->FlushPendingBatchAsync();
    WaitUntil([&] { return sent.HasEnded(); });
    playElsewhere();
    Get<UIManager>()->StackPanelManager->ActivateGenericMessageBox(UILayerId::GlobalPopupLayer, "Tea is ready", "",
                                                                   true); // replaced by the notice
    Play(1);
    for (int32_t times = 0; times < 2; ++times) {
        game->Played.Client().OnWokenUp(game->Clock.Elapsed() - TimeSpan::FromDays(1));
        WaitUntil([this] { return Sees(cBox); });
        Play(5);
    }
    EXPECT_EQ(game->Played.Client().RestartCount(), 1);
    Confirm("Playing elsewhere");
    WaitUntil([this] { return game->Played.Client().RestartCount() == 2 && IsInLobby(); });
    EXPECT_EQ(Chips(), chips);
}

TEST_F(OnlineRoomTest, TheGameRestartsIfTheRoundsResultsAreMissing) {
    ChooseCards();
    EnterRound();
    hasRooms = false;
    Trigger("DEBUG_test_zidor_game_error");
    Get<ExceptionManager>()->HandleException(std::make_exception_ptr(Engine::QzHttpException("", {})),
                                             ExceptionPresentation::Normal);
    Play(20); // until the game has given up
    Confirm("Network Error");
    Confirm("One moment");
    WaitUntil([this] { return game->Played.Client().RestartCount() == 1; });
}

TEST_F(OnlineRoomTest, APlayerWhoLeavesEarlyHasTheWinningsImmediately) {
    ChooseCards();
    EnterRound();
    PlayUntil([this] { return BallsCalled() >= 8; });
    LeaveRound();
    WaitUntil([this] { return Sees(cAwards); });
}

} // namespace
} // namespace Brackwen::Client
