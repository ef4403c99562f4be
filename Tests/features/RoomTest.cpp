#include "client/fixtures/RecordingSession.h"
#include "client/fixtures/RoundFixture.h"
#include "core/events/Publish.h"
#include "features/room/BallTransitionDataProvider.h"
#include "game/EventDomains.h"
#include "game/MetaSimBuilder.h"
#include "screens/navigation/TerritorySubstate.h"
#include "session/diagnostics/ExceptionManager.h"
#include "simulation/telemetry/TelemetryEvent.h"
#include "simulation/telemetry/TelemetryReceivers.h"
#include "simulation/telemetry/TelemetryType.h"
#include "simulation/time/WallClockSimTimePolicy.h"

namespace Brackwen::Client {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct RoomTest : RoundFixture {
    Ref<CardSpaceModel> Space(int32_t card, int32_t index) {
        return room->Cards->At<CardModel>(card)->Spaces->At<CardSpaceModel>(index);
    }
};

TEST_F(RoomTest, ARoundRunsFromTheCountdownToItsEnd) {
    const LogWatch errors(Core::LoggingLevel::Error);
    dto.Powerups = {GameContent<ProtoPowerup>("power_ups.free_daub")};
    StartRound();
    sim->RoomSim()->SeedBots(20210304);
    sim->RoomSim()->CreateBot(SimTime::FromFrame(TimeSpan::cTicksPerSecond));
    sim->RoomSim()->CreateBot(SimTime::FromFrame(2 * TimeSpan::cTicksPerSecond));
    RecordActions({"zidor_start_countdown_to_game", "new_zidor_ball", "play_misdaub_animation", "play_zidor_animation",
                   "play_jackpot_animation", "opponent_called_zidor", "zidor_round_end"});

    std::vector<int32_t> countdown;
    eachStep = [&] {
        if (const int32_t shown = room->RemainingWaitTime->Value(); countdown.empty() || countdown.back() != shown)
            countdown.push_back(shown);
    };
    Play(0.2);
    EXPECT_TRUE(room->ShowWaitingUI->Value());
    EXPECT_FALSE(room->StartGameplayEvent());
    Play(9.7);
    EXPECT_THAT(countdown, ElementsAre(0, 10, 9, 8, 7, 6, 5, 4, 3, 2, 1));
    EXPECT_EQ(room->StartGameplayEvent()->NumberOfCards, 2);
    EXPECT_EQ(room->CardsLabel->Value(), "3/5 Cards");
    EXPECT_THAT(Take(), ElementsAre("JoinRoomCmd", "zidor_start_countdown_to_game"));
    Play(0.2);
    EXPECT_FALSE(room->ShowWaitingUI->Value());
    EXPECT_THAT(Take(), ElementsAre("new_zidor_ball G54"));

    Tap(0, 6);
    EXPECT_THAT(Take(), ElementsAre("play_misdaub_animation Not Called!"));

    std::vector<int32_t> column;
    for (int32_t row = 0; row < 5; ++row) column.push_back(Space(0, row)->Value->Value());
    EXPECT_THAT(column, ElementsAre(6, 1, 3, 14, 8));

    StartAutoPlay();
    std::vector<std::string> story;
    for (double time = 10.1; !room->RoundOver->Value(); time += 0.1) {
        ASSERT_LT(time, 40);
        const int32_t bingos = room->BingosRemaining->Value();
        Play(0.1);
        for (const std::string& line : Take())
            if (!line.starts_with("Daub") && !line.starts_with("new"))
                story.push_back(Format("{0:F1} {1}", time, line));
        if (room->BingosRemaining->Value() != bingos)
            story.push_back(Format("{0:F1} {1} bingos left", time, room->BingosRemaining->Value()));
    }
    EXPECT_THAT(story, ElementsAre("12.8 ActivatePowerupCmd", "18.0 2 bingos left", "18.2 play_zidor_animation 1:1",
                                   "21.2 play_jackpot_animation 1:0", "23.4 opponent_called_zidor STARSALSA",
                                   "23.4 1 bingos left", "26.0 0 bingos left", "26.2 play_zidor_animation 1:2",
                                   "28.4 zidor_round_end"));
    const auto card = room->Cards->At<CardModel>(1);
    EXPECT_TRUE(card->CalledJackpot->Value());
    EXPECT_TRUE(Space(1, 0)->IsJackpot->Value()); // a corner of the card
    EXPECT_TRUE(Space(1, 20)->IsZidor->Value());  // the end of the rising diagonal
    EXPECT_FALSE(Space(1, 10)->IsZidor->Value());
    EXPECT_EQ(room->OpponentZidorCall->PlayerName->Value(), "STARSALSA");
    Play(3);
    EXPECT_THAT(errors.Messages(), IsEmpty());
}

TEST_F(RoomTest, ACountdownThatEndedDuringAPhoneCallIsSkipped) {
    StartRound();
    Play(2);
    RecordActions({"countdown_update_value", "zidor_start_countdown_to_game"});
    stopwatch->AddSimTime(TimeSpan::FromSeconds(30));
    Play(1.3);
    EXPECT_THAT(Take(), ElementsAre("JoinRoomCmd", "zidor_start_countdown_to_game"));
    EXPECT_FALSE(room->ShowWaitingUI->Value());

    StartRound();
    Play(2);
    EXPECT_TRUE(room->ShowWaitingUI->Value());
    PublishGlobal(Sim::ClientEventDomains::Presentation(), ZidorSessionEnded{}); // the call outlasted the round
    EXPECT_FALSE(room->ShowWaitingUI->Value()) << "no countdown may cover the awards";
}

TEST_F(RoomTest, NoIntroCoversARoundThatHasBegun) {
    std::string& intro = GameContent<ProtoZidorRoom>("zidor_rooms.hall")->ZidorRoomElements->IntroSequenceTemplate;
    intro = "Rooms/Intro";
    StartRound();
    EXPECT_TRUE(room->ShowIntroSequence->Value());
    stopwatch->AddSimTime(TimeSpan::FromSeconds(30)); // the phone slept while the room was loading
    room->Reinitialize();
    EXPECT_FALSE(room->ShowIntroSequence->Value());
    intro.clear();
}

TEST_F(RoomTest, ABingoOfThePreviousRoundIsntShown) { // the server's response with the caller's name is late
    const auto& presentation = Sim::ClientEventDomains::Presentation();
    const auto session = New<Testing::RecordingSession>();
    const TaskCompletionSource<> isKnown;
    session->answer = [&] { return isKnown.GetTask(); };
    const auto sessions = New<MetaSessionProvider>(presentation, false);
    PublishGlobal(presentation, MetaSessionInstantiated{session});
    container->AddInstance(New<SocialPlayerManager>(container->Resolve<IClock>(), GameContent(), sessions));
    StartRound();
    Vintrel::Sim::ZidorSim::PlayerCalledZidorEvent bingo;
    bingo.QzID = 7, bingo.RemainingBingos = 3, bingo.TotalBingos = 5;
    PublishGlobal(Sim::SimEventDomains::ZidorSim(), bingo);
    StartRound();
    RecordActions({"opponent_called_zidor"});
    Take();
    isKnown.SetResult();
    Play(0.3);
    EXPECT_THAT(Take(), IsEmpty());
}

// The bingo's banner comes after that of the jackpots, and both come after the last daub of a powerup.
TEST_F(RoomTest, TheLastBingoIsCelebratedBeforeTheRoundEnds) {
    StartRound();
    Play(10.2);
    RecordActions({"play_zidor_animation", "play_jackpot_animation", "zidor_round_end"});
    Take();
    const auto& events = Sim::SimEventDomains::ZidorSim();
    DaubedSpaceEvent daub;
    daub.Number = room->Cards->At<CardModel>(0)->Spaces->At<CardSpaceModel>(0)->Value->Value();
    daub.AnimationData.emplace().DelayAnimTime = 4;
    PublishGlobal(events, daub);
    Vintrel::Sim::ZidorSim::PlayerCalledZidorEvent bingo;
    bingo.QzID = sim->QzID();
    PublishGlobal(events, bingo);
    PublishGlobal(events, LocalPlayerCalledZidorEvent());
    const auto shown = room->Jackpots->At<JackpotDisplayModel>(0);
    LocalPlayerCalledJackpotEvent jackpot;
    jackpot.Pattern = shown->ZidorJackpot->JackpotPattern;
    for (int i = 0; i < 2; ++i) PublishGlobal(Sim::ClientEventDomains::Presentation(), jackpot);
    Play(3);
    PublishGlobal(Sim::ClientEventDomains::Presentation(), ZidorSessionEnded()); // another player had the last bingo
    Play(5.7);
    EXPECT_THAT(Take(),
                ElementsAre("play_zidor_animation 0:0", "play_jackpot_animation 0:0", "play_jackpot_animation 0:0"));
    EXPECT_EQ(room->WonJackpots->Value(), 2 * shown->JackpotAwardAmount->Value());
    Play(0.6);
    EXPECT_THAT(Take(), ElementsAre("zidor_round_end"));
}

TEST_F(RoomTest, ADaubShowsWhenItsAnimationHasEnded) {
    dto.Powerups = {GameContent<ProtoPowerup>("power_ups.free_daub")};
    StartRound();
    Play(10.2);
    const auto space = room->Cards->At<CardModel>(1)->FindSpace(54);
    ASSERT_TRUE(space);
    Tap(1, 54);
    Play(0.2);
    EXPECT_TRUE(sim->GetZidorCard(1)->IsDaubed(space->Index));
    EXPECT_FALSE(space->IsDaubed->Value());
    Play(0.2);
    EXPECT_TRUE(space->IsDaubed->Value());
    EXPECT_EQ(room->PowerupEnergyCount->Value(), 0);
    Play(0.8); // until the energy has reached its meter
    EXPECT_EQ(room->PowerupEnergyCount->Value(), 1);
    EXPECT_FLOAT_EQ(room->PowerupEnergy->Value(), 1 / 4.0f);
}

TEST_F(RoomTest, ThePowerupChargesWhileThePlayerDaubs) { // not only when the player pauses
    dto.Powerups = {GameContent<ProtoPowerup>("power_ups.free_daub")};
    StartRound(4);
    Play(15);
    for (size_t i = 0; i < 5; ++i) {
        TapBall(sim->RoomSim()->Balls()[i]);
        Play(0.3);
    }
    EXPECT_GT(room->PowerupEnergy->Value(), 0.2f);
}

TEST_F(RoomTest, BallsWaitForEachOtherButNotForever) {
    StartRound();
    RecordActions({"zidor_add_ball_start", "zidor_add_ball_done"});
    Play(10.6);
    EXPECT_THAT(Take(), ElementsAre("JoinRoomCmd", "zidor_add_ball_start G54", "zidor_add_ball_done G54",
                                    "zidor_add_ball_start I29", "zidor_add_ball_done I29"));
    isTrayStuck = true;
    Play(3);
    EXPECT_THAT(Take(), ElementsAre("zidor_add_ball_start N37", "zidor_add_ball_done N37", "zidor_add_ball_start O75"));
}

TEST_F(RoomTest, ThePlayerMayLeaveAndComeBackForAnotherRound) {
    StartRound();
    Play(11);
    RecordActions({"zidor_round_end"});
    Actions()->TriggerAction("exit_zidor");
    stage.Play(0.5);
    EXPECT_FALSE(room->RoundOver->Value());
    Actions()->TriggerAction("GENERIC_MESSAGEBOX_BUTTON_1");
    EXPECT_TRUE(room->RoundOver->Value());
    EXPECT_THAT(Take(), ElementsAre("JoinRoomCmd", "zidor_round_end", "ExitGameCmd"));

    StartRound(4);
    EXPECT_FALSE(room->RoundOver->Value());
    EXPECT_EQ(room->Cards->Count(), 4);
    EXPECT_FALSE(TerritorySubstate::FirstVisit) << "the intro of the lobby's music isn't repeated";
    Play(10.2);
    RecordActions({"new_zidor_ball"});
    Play(1);
    // The balls of the last round aren't called again.
    EXPECT_THAT(Take(), ElementsAre("JoinRoomCmd", "new_zidor_ball I29", "new_zidor_ball N37"));

    Actions()->TriggerAction("finish_move_to_gameplay_camera");
    EXPECT_TRUE(room->ShowCardSwapButton->Value());
    for (const int32_t page : {1, 0}) {
        Actions()->TriggerAction("toggle_swap_zidor_cards");
        EXPECT_EQ(room->CurrentCardPage->Value(), page);
    }
    for (const bool isOver : {false, true}) {
        if (isOver) PublishGlobal(Sim::ClientEventDomains::Presentation(), ZidorSessionEnded{});
        Actions()->TriggerAction("exit_zidor"); // triggered by the back button until the awards appear
        stage.Play(0.5);
        EXPECT_NE(ui->StackPanelManager->HasAnyActivePanel(), isOver)
            << "the game only asks for confirmation during a round";
    }
}

TEST_F(RoomTest, TheSwapButtonSignalsCalledNumbersOnHiddenCards) {
    StartRound(4, "london");
    bool isShown = false;
    eachStep = [&] { isShown |= room->ShowCardSwapCTA->Value(); };
    Play(30);
    EXPECT_TRUE(isShown);

    StartRound(4, "london");
    StartAutoPlay(); // also daubs the hidden cards
    isShown = false;
    const auto play = eachStep;
    eachStep = [&] { play(), isShown |= room->ShowCardSwapCTA->Value(); };
    Play(30);
    EXPECT_FALSE(isShown);
}

TEST_F(RoomTest, ABingoCountsOnlyAfterTheRoomHasConfirmedIt) {
    const auto records = New<DelegateTelemetryReceiver>();
    std::vector<std::string> messages;
    records->AddOnTelemetryEvent([&](const Ref<TelemetryEvent>& record) {
        if (record->EventType == TelemetryType::DebugLog)
            messages.push_back(JsonValue(record->InputParams)["message"].As<std::string>());
    });
    const auto time = New<WallClockSimTimePolicy>(New<SystemTimeProvider>(stage.Clock));
    player->SetSim(
        MetaSimBuilder(GameContent(), time, {.TelemetryReceiver = records}).CreateNew({.Seed = 7, .QzID = 42}));
    container->AddInstance(RefTo(ui));
    container->AddInstance(New<Config::QzConfig>(JsonObject{}));
    container->AddInstance(New<ExceptionManager>(container));
    StartRound(2, "hall", false);
    RecordActions({"play_zidor_animation"});
    Take();
    const LogWatch errors(Core::LoggingLevel::Error);
    const auto call = [](int32_t card) {
        LocalPlayerCalledZidorEvent bingo;
        bingo.CardIndex = card;
        bingo.TotalBingosOnCard = 1;
        PublishGlobal(Sim::SimEventDomains::ZidorSim(), bingo);
    };
    // The player's simulation calls a bingo on each card. Then the room confirms only the one on card 0.
    for (const int32_t card : {0, 1, 0}) call(card);
    Play(4);
    EXPECT_THAT(Take(), ElementsAre("play_zidor_animation 0:1"));
    EXPECT_THAT(messages,
                ElementsAre("CallZidor - OnLocalPlayerCalledZidorEvent - CardIndex: 0 - TotalBingosOnCard: 1"));
    EXPECT_THAT(errors.Messages(), IsEmpty());
    Play(4);
    EXPECT_THAT(errors.Messages(), ElementsAre(HasSubstr("Card 1")));
}

struct LostConnection : RoomTest {
    struct Dialogs final : Object, IZidorGameConnectivityDialogs {
        Task<ZidorGameConnectivityActionType> DuringGameFail(std::function<void()>) override {
            ++shown;
            answer = {};
            return answer.GetTask();
        }
        void RestartAppDueToBadGameState() override {}
        int shown = 0;
        TaskCompletionSource<ZidorGameConnectivityActionType> answer;
    };
    const Ref<Dialogs> dialogs = New<Dialogs>();
    LostConnection() { container->AddInstance<IZidorGameConnectivityDialogs>(dialogs); }
};

TEST_F(LostConnection, DoesNotMatterToARoundThatIsPlayedAlone) {
    StartRound();
    Play(20);
    TapBall(sim->RoomSim()->Balls()[0]);
    EXPECT_THAT(Take(), ElementsAre("JoinRoomCmd", "DaubSpaceCmd"));
    EXPECT_FALSE(room->RoundOver->Value());
    EXPECT_EQ(service->attempts + dialogs->shown, 0);
}

TEST_F(LostConnection, OpensOneDialogAtATime) {
    service->isConnected = true;
    StartRound(2, "hall", false);
    Play(1);
    service->isConnected = false;
    // The player acts before the server's room has responded.
    for (int i = 0; i < 5; ++i) Actions()->TriggerAction("new_zidor_ball", BallTemplateData{.NumberValue = 1 + i});
    Actions()->TriggerAction("activate_powerup");
    EXPECT_EQ(dialogs->shown, 0); // the player may continue for a while
    Play(5);
    Actions()->TriggerAction("activate_powerup");
    Actions()->TriggerAction("activate_powerup");
    EXPECT_EQ(dialogs->shown, 1);
    dialogs->answer.SetResult(ZidorGameConnectivityActionType::Retry);
    Play(0.1);
    EXPECT_EQ(dialogs->shown, 2);
    dialogs->answer.SetResult(ZidorGameConnectivityActionType::ExitToLobby);
    Play(0.1);
    EXPECT_TRUE(room->RoundOver->Value());
    const auto& shown = *room->ZidorGameConnection->ConnectivityModel;
    EXPECT_FALSE(shown.IsInitState->Value());
    StartRound(2, "hall", false);
    EXPECT_TRUE(shown.IsInitState->Value()) << "the next round starts with a new connection";
}

TEST_F(LostConnection, IsRestoredEvenBeforeTheRoundBegins) {
    service->isConnected = true;
    StartRound(2, "hall", false);
    Play(1);
    ASSERT_FALSE(sim->RoomSim()->HasRoundStart()); // the room hasn't announced the round yet
    service->isConnected = false;
    Play(3);
    EXPECT_GT(service->attempts, 1);
    EXPECT_EQ(dialogs->shown, 0);
    service->isConnected = true;
    Play(1);
    service->isConnected = false;
    Play(14);
    EXPECT_EQ(dialogs->shown, 0);
    Play(3);
    ASSERT_EQ(dialogs->shown, 1) << "the dialog is the only way out of the waiting room";
    dialogs->answer.SetResult(ZidorGameConnectivityActionType::ExitToLobby);
    Play(0.1);
    EXPECT_TRUE(room->RoundOver->Value());
}

TEST_F(RoomTest, TheTransitionToARoomShowsItsText) {
    const auto intent = New<BallTransitionIntent>();
    intent->LoadingText = "Loading...";
    const auto curtain = New<BallTransitionDataProvider>();
    curtain->Initialize(intent);
    Data()->AddDataProvider(curtain);
    EXPECT_EQ(Data()->TryGetModel<StringModel>(DataKey{"LoadingText"})->Value(), "Loading...");
}

TEST_F(RoomTest, UncoveringAllHiddenPicturesIsABingo) {
    Environment()->Config.IsDebugEnv = true;
    StartRound(2, "kitchen");
    const auto card = room->Cards->At<CardModel>(0);
    ASSERT_EQ(card->SingleImages->Count(), 3);
    const auto cup = card->FindImage(1), spoon = card->FindImage(3);
    EXPECT_EQ(cup->Size, Vector2<int32_t>(2, 2));
    EXPECT_EQ(cup->ImageModel->ResourceIDModel->Value(), "rooms/kitchen/cup");
    EXPECT_EQ(spoon->Size, Vector2<int32_t>(1, 3));
    const auto counter = card->GetProgressItemModel(0);
    EXPECT_EQ(counter->RequiredNumber->Value(), 2);

    Play(10.2);
    RecordActions({"single_room_reveal_full_image", "play_zidor_animation", "zidor_round_end"});
    events.SubscribeGlobal(Sim::ClientEventDomains::Presentation(),
                           // The round's simulation is null while the winnings are being fetched.
                           [&](const ZidorRoundEndEvent&) { round->SetSim(nullptr); });
    // Daubs the spaces that cover the cups.
    Actions()->TriggerAction("DEBUG_cheat_zidor");
    Actions()->TriggerAction("single_room_force_set_progress_bar", 0);
    EXPECT_TRUE(counter->IsFull->Value());
    Play(1.5);
    const auto triggered = Take();
    EXPECT_EQ(std::ranges::count(triggered, "DEBUG_CheatDaubSpaceCmd"), 5);
    EXPECT_EQ(std::ranges::count(triggered, "single_room_reveal_full_image"), 2);
    EXPECT_EQ(triggered.back(), "play_zidor_animation 0:0");
    EXPECT_FALSE(room->RoundOver->Value()); // the bingo is still being celebrated
    Actions()->TriggerAction("single_room_zidor_vfx_end");
    Play(0.1);
    EXPECT_TRUE(room->RoundOver->Value());
    Environment()->Config.IsDebugEnv = false;
}

} // namespace
} // namespace Brackwen::Client
