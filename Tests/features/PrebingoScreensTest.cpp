// Tests the screens that lead to a round, through taps and pictures.
#include "client/fixtures/AssetStage.h"
#include "client/fixtures/IndexOf.h"
#include "client/fixtures/RecordingSession.h"
#include "client/fixtures/RoundFixture.h"
#include "core/events/Publish.h"
#include "engine/TestWorld.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Selectable.h"
#include "features/prebingo/PreZidorDataProvider.h"
#include "features/prebingo/PreZidorRoomSelectDataProvider.h"
#include "features/prebingo/paytable/PayTableDataProvider.h"
#include "features/prebingo/rolls/PrebingoPowerupRollsDataProvider.h"
#include "features/prebingo/scoreboard/ScoreboardDataProvider.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/adventures/AdventureManager.h"
#include "game/downloads/DCCUpdateLocalEvent.h"
#include "game/player/Player.h"
#include "game/quests/PatchedContent.h"
#include "game/resources/ResourceInventory.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "screens/navigation/TemporaryDataStoreService.h"
#include "session/MetaSessionProvider.h"

namespace Brackwen::Client {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct SlowServer final : Object, DeferredClient::ICommandQueue {
    explicit SlowServer(Ref<DeferredClient::CommandDispatcher> game_) : game(std::move(game_)) {}
    Task<bool> QueueCommand(Ref<ISimCommand> command, Ref<IFailedPreconditionHandler>) override {
        co_return co_await answer.GetTask() && co_await game->CheckAndDispatchAsync(std::move(command));
    }
    const Ref<DeferredClient::CommandDispatcher> game;
    const TaskCompletionSource<bool> answer; // true: the server executes the commands
};

struct PrebingoScreensTest : FeatureFixture {
    const Ref<MetaSimulation> sim = AddPlayer();
    const Ref<AdventurePoint> casino = sim->AdventureManager()->GetAdventurePoints(
        GameContent<ProtoAdventurePoint>("adventure_points.campaign_1_1"))[0];
    const Ref<TemporaryDataStoreService> store = New<TemporaryDataStoreService>();
    const std::string cards = "LocalPopupLayer2/PreZidorDialog/", rolls = "LocalPopupLayer3/PowerupRollPanel/Card/";

    PrebingoScreensTest() {
        container->AddInstance(store);
        const auto sessions = New<MetaSessionProvider>(Sim::ClientEventDomains::Presentation()->Dispatcher(), false);
        container->AddInstance(
            New<ScoreboardsClient>(container->Resolve<IClock>(), container->Resolve<IProtoResolver>(), sessions));
        container->AddInstance(New<EnginePrefsDrivenConfig>(Config::QzConfig(), *container->Resolve<Preferences>()));
        PrebingoFeature().Install(*container);
        RecordActions({"start_zidor_game", "drevask_strip_camera_zoom_in", "drevask_strip_camera_zoom_out",
                       "pre_zidor_not_enough_chip_after_zidor_game"});
    }
    // Also finishes pending loads, and processes the queue of presentations.
    void Play(double seconds) {
        for (int steps = static_cast<int>(seconds * 20); steps > 0; --steps) {
            stage.Play(0.05);
            for (const auto& load : std::exchange(loader->Waiting, {})) load();
            presentation->ProcessWork();
        }
    }
    void Open(const Type& provider, const std::string& panel, UILayerId layer, const Ref<PreZidorIntent>& intent) {
        intent->AdventurePoint = casino;
        ui->StackPanelManager->ActivatePanel(panel, layer, {{&provider, intent}});
        Play(1);
    }
    void OpenRooms() {
        Open(TypeOf<PreZidorRoomSelectDataProvider>(), "PreZidorRoomSelectDialog", UILayerId::LocalPopupLayer3,
             New<PreZidorIntent>());
    }
    void OpenCardDialog(const char* room, ShowPreZidorPlacement placement = ShowPreZidorPlacement::Normal) {
        casino->UpdateRoomSeenStates(GameContent<ProtoZidorRoom>(room), true, true, true, true);
        const auto intent = New<PreZidorIntent>();
        intent->ZidorRoomProto = GameContent<ProtoZidorRoom>(room);
        intent->Placement = placement;
        Open(TypeOf<PreZidorDataProvider>(), "PreZidorDialog", UILayerId::LocalPopupLayer2, intent);
    }
    Ref<SlowServer> AddSlowServer() {
        const auto server = New<SlowServer>(container->Resolve<DeferredClient::CommandDispatcher>());
        container->Remove<DeferredClient::CommandDispatcher>();
        container->AddInstance(New<DeferredClient::CommandDispatcher>(handlers, server, nullptr));
        return server;
    }
    void SetLevel(int32_t level) {
        sim->Process([&] { sim->Player()->SetLevel(level); });
    }
    bool IsOpen(const char* panel) { return ui->StackPanelManager->IsPanelActive(panel); }
    std::string Text(const std::string& path) { return stage.Get<Label>(path)._text; }
};

} // namespace

TEST_F(PrebingoScreensTest, TheRoomsOfACasinoAreSideBySide) {
    OpenRooms();
    Play(1);
    EXPECT_TRUE(stage.LooksLike("prebingo-rooms"));
    const std::string dialog = "LocalPopupLayer3/PreZidorRoomSelectDialog/";
    auto& rooms = stage.Get<Engine::ScrollView>(dialog + "Rooms");
    const auto data = ui->DataProvidingService->GetDataProvider<PreZidorRoomSelectDataProvider>();
    EXPECT_EQ(rooms.PageCount(), data->Rooms->Count() + 1); // the last page announces more rooms
    EXPECT_EQ(Text(dialog + "Foot/Description"), "Bingo as it has always been");

    stage.Press(dialog + "Rooms");
    stage.Drag({-400, 0});
    stage.Release();
    Play(1);
    EXPECT_EQ(rooms.Page(), 1);
    EXPECT_EQ(Text(dialog + "Foot/Description"), "Earn a star in London to open the kitchen.");
    stage.Tap(dialog + "Rooms");
    Play(0.5);
    EXPECT_TRUE(IsOpen("PreZidorRoomLocked"));
    stage.Tap("LocalPopupLayer5/PreZidorRoomLocked/Card/Ok");
    Play(0.5);

    Actions()->TriggerAction("scroll_to_room_selection", std::string("nowhere"));
    EXPECT_EQ(rooms.Page(), 1);
    Actions()->TriggerAction("scroll_to_room_selection", 0);
    Play(1);
    Take();
    stage.Tap(dialog + "Rooms");
    EXPECT_THAT(Take(), ElementsAre("RoomSelectedCmd", "drevask_strip_camera_zoom_in"));
    PressBack();
    Play(1);
    EXPECT_FALSE(IsOpen("PreZidorRoomSelectDialog"));
    EXPECT_THAT(Take(), ElementsAre("drevask_strip_camera_zoom_out"));
}

TEST_F(PrebingoScreensTest, ARoomThatIsntReadyYetSaysSo) {
    const auto kitchen = GameContent<ProtoZidorRoom>("zidor_rooms.kitchen");
    kitchen->IsComingSoon = true;
    OpenRooms();
    kitchen->IsComingSoon = false;
    Actions()->TriggerAction("scroll_to_room_selection", 1);
    Play(1);
    stage.Tap("LocalPopupLayer3/PreZidorRoomSelectDialog/Rooms");
    Play(0.5);
    EXPECT_TRUE(stage.Find("LocalPopupLayer5/PreZidorRoomLocked/Card/Soon").IsActive());
}

TEST_F(PrebingoScreensTest, TheFirstRoomIsInTheMiddleOfAWideWindow) {
    const Vec2 size{1536, 2048};
    Engine::Screen::Of(*ui).SetSize(size);
    OpenRooms();
    const auto& rooms = stage.Get<Engine::ScrollView>("LocalPopupLayer3/PreZidorRoomSelectDialog/Rooms");
    const SceneObject& first = *rooms._content->Children().front();
    EXPECT_NEAR(LocalToScreen(first, first.Area.Center()).x, size.x / 2, 1);
    const SceneObject* side = Engine::Screen::Of(*ui).Input.FindAt({50, size.y / 2});
    EXPECT_TRUE(side && side->IsBelow(rooms.Owner())) << "players can also swipe beside the rooms";
}

TEST_F(PrebingoScreensTest, ATapDownloadsARoomEvenAfterAFailure) {
    Testing::AssetServer server;
    server.AddBundle("london", {{"Rooms/London/Background", "{}"}});
    server.AddBundle("shared", {{"Rooms/Waiting", "{}"}, {"Rooms/Kitchen/Waiting", "{}"}});
    const Engine::Testing::TestFolder folder;
    Testing::AssetClient client(folder.path, server);
    const auto downloads = New<DynamicAssetDownloadManager>(client.Assets);
    container->AddInstance(downloads);
    container->Remove<GearUtils>();
    container->AddInstance(New<GearUtils>(downloads));
    sim->Process([&] { // an event adds a room
        casino->ActiveZidorRooms.Add(GameContent<ProtoZidorRoom>("zidor_rooms.fairground"), New<Sim::ZidorRoom>());
    });
    const auto rooms = [&] {
        return ui->DataProvidingService->GetDataProvider<PreZidorRoomSelectDataProvider>()->Rooms;
    };
    const auto card = [&](int32_t index) { return rooms()->At<RoomSelectionModel>(index); };
    OpenRooms();
    const int32_t before = rooms()->Count();
    ASSERT_THROW(IndexOf<RoomSelectionModel>(*rooms(), "fairground"), KeyNotFoundException)
        << "the room is listed only after its screens have been downloaded";
    const std::string scroller = "LocalPopupLayer3/PreZidorRoomSelectDialog/Rooms";

    for (const int32_t hangUps : {6, 0}) {
        EXPECT_TRUE(card(0)->NeedsDownload->Value() && card(1)->NeedsDownload->Value());
        server.IsStuck = true;
        server.HangUps = hangUps;
        stage.Tap(scroller);
        Play(0.5);
        if (IsOpen("GenericMessageBox")) // without Wi-Fi, the game warns about the cost
            stage.Tap("GlobalPopupLayer/GenericMessageBox/Card/Buttons/One");
        EXPECT_TRUE(card(0)->IsDownloading->Value() && card(1)->IsDownloading->Value());
        if (hangUps != 0) {
            card(0)->DownloadProgress->Set(0.6f);
            Play(1);
            EXPECT_TRUE(stage.LooksLike("prebingo-room-download"));
        }
        server.IsStuck = false;
        while (card(0)->IsDownloading->Value()) {
            client.Frame();
            stage.Frame();
        }
        EXPECT_FALSE(card(1)->IsDownloading->Value());
    }
    EXPECT_FALSE(card(0)->NeedsDownload->Value() || card(1)->NeedsDownload->Value());
    Take();
    stage.Tap(scroller);
    client.Frame();
    EXPECT_THAT(Take(), testing::Contains("drevask_strip_camera_zoom_in"));
    PressBack();
    Play(1);
    OpenRooms();
    EXPECT_EQ(rooms()->Count(), before + 1);
}

TEST_F(PrebingoScreensTest, ThePlayerChoosesCardsAndABet) {
    OpenCardDialog("zidor_rooms.london");
    EXPECT_TRUE(stage.LooksLike("prebingo-cards"));
    const auto data = ui->DataProvidingService->GetDataProvider<PreZidorDataProvider>();
    EXPECT_TRUE(data->PanelIsInteractive->Value());
    auto options = stage.Find(cards + "Body/Cards").Children();
    for (size_t i = 0; i < options.size(); ++i) options[i]->Name = "Option" + std::to_string(i);
    Take();

    stage.Press(cards + "Body/Cards/Option2"); // this option requires a star
    Play(0.3);
    EXPECT_EQ(Text("TapTipLayer/GenericTapTip/Message"), "Earn a star here to play four cards.");
    stage.Release();
    Play(4);
    EXPECT_THAT(On<BrackwenStackedPanel>(UILayerId::TapTipLayer), testing::SizeIs(1))
        << "slow readers need more than four seconds for eleven words";
    EXPECT_FALSE(ui->StackPanelManager->IsTapTipActive());
    stage.Tap(cards + "Body/Bet/Rewards/BetReward"); // a short tap is enough here
    Play(1);
    EXPECT_EQ(Text("TapTipLayer/GenericTapTip/Message"), "Daub to earn XP!");
    Play(3);
    EXPECT_THAT(On<BrackwenStackedPanel>(UILayerId::TapTipLayer), IsEmpty());
    EXPECT_THAT(Take(), IsEmpty());
    stage.Tap(cards + "Body/Cards/Option1");
    EXPECT_THAT(Take(), ElementsAre("start_zidor_game", "PlayerSelectedZidorCardsCmd"));

    Actions()->TriggerAction("Close");
    Play(1);
    sim->Process([&] {
        sim->DisableFtue(); // during the tutorial, the lowest bet is preselected
        sim->Player()->SetLevel(5);
    });
    OpenCardDialog("zidor_rooms.kitchen");
    stage.Tap(cards + "Body/Bet/More");
    Play(0.6);
    EXPECT_EQ(Text(cards + "Body/Bet/Text"), "Bet Per Card: 500");
    EXPECT_EQ(Text(cards + "Body/Bet/Next"), "Reach level 12 to bet more.");
    const float before = stage.Find(cards + "Body/Bet/Gift").Place.scale.x;
    stage.Tap(cards + "Body/Bet/Less");
    Play(0.6);
    EXPECT_EQ(Text(cards + "Body/Bet/Text"), "Bet Per Card: 100");
    EXPECT_LT(stage.Find(cards + "Body/Bet/Gift").Place.scale.x, before);
    Play(6.5);
    EXPECT_TRUE(stage.Find(cards + "Body/Bet/Tip").IsActive()) << "the tip says that the player may bet more";
    Play(10);
    stage.Tap(cards + "Body/Bet/Tip");
    EXPECT_FALSE(stage.Find(cards + "Body/Bet/Tip").IsActive());
}

TEST_F(PrebingoScreensTest, AfterARoundThePlayerIsToldIfTheSameBetIsTooExpensive) {
    const auto returnAfterBetOf = [&](int32_t chips) {
        store->SetData(TemporaryDataStoreService::PREVIOUS_BET_SPEND_AMOUNT_DATA_KEY,
                       std::vector<SpendableAndAmount>{{sim->Resources()->Chips(), chips}});
        Take();
        OpenCardDialog("zidor_rooms.london", ShowPreZidorPlacement::AfterZidorGame);
        Actions()->TriggerAction("Close");
        Play(1);
        return Take();
    };
    EXPECT_THAT(returnAfterBetOf(5001),
                ElementsAre("NotEnoughResourceForPreviousBetCmd", "pre_zidor_not_enough_chip_after_zidor_game",
                            "drevask_strip_camera_zoom_out"));
    EXPECT_THAT(returnAfterBetOf(5000), ElementsAre("drevask_strip_camera_zoom_out"));
}

TEST_F(PrebingoScreensTest, TapsOnTheCardsDontPayForPowerups) {
    SetLevel(2); // new players skip the powerups
    OpenCardDialog("zidor_rooms.london");
    stage.Tap(cards + "Body/Cards/CardOption");
    // The phone hangs, and the player taps another number of cards, where "Golden draw" is about to appear.
    auto& input = stage.Device->Input;
    input.Press(0, {514, 444}), input.Release(0, {514, 444}), stage.Frame(2);
    Play(0.5);
    ASSERT_TRUE(IsOpen("PowerupRollPanel"));
    EXPECT_THAT(Take(), testing::Not(testing::Contains("RollPowerupBundleCmd")));
}

TEST_F(PrebingoScreensTest, PowerupsAreDrawnForTheRound) {
    SetLevel(2); // new players skip the powerups
    OpenCardDialog("zidor_rooms.london");
    stage.Tap(cards + "Body/Cards/CardOption");
    Play(0.5);
    ASSERT_TRUE(IsOpen("PowerupRollPanel"));
    const auto data = ui->DataProvidingService->GetDataProvider<PrebingoPowerupRollsDataProvider>();
    EXPECT_EQ(data->SelectedBundle->Count(), 3);
    Take();
    stage.Tap(rolls + "Premium");
    stage.Tap(rolls + "Standard"); // ignored, because the cards are still being dealt
    Play(2);
    EXPECT_THAT(Take(), ElementsAre("RollPowerupBundleCmd"));
    EXPECT_TRUE(stage.LooksLike("prebingo-powerups"));
    EXPECT_EQ(data->BundleRatingText->Value(), "Mighty!");

    stage.Tap(rolls + "Standard");
    Play(2);
    EXPECT_EQ(data->NumBundles->Value(), 2);
    EXPECT_TRUE(stage.Find(rolls + "Browse").IsActive()) << "a hint says that the first draw isn't lost";
    EXPECT_EQ(data->StandardRerollCost->Value(), "<sprite=1> 2"); // each draw costs more than the previous one
    const auto shown = [&] {
        std::vector<Ref<ProtoPowerup>> powerups;
        for (const Ref<ModelBase>& place : *data->SelectedBundle)
            powerups.push_back(place.Cast<RolledPowerupModel>()->Proto);
        return powerups;
    };
    const auto second = shown();
    for (const char* direction : {"show_left_bundle", "show_right_bundle"}) {
        Actions()->TriggerAction(direction);
        stage.Frame();
    }
    Play(1);
    EXPECT_EQ(shown(), second) << "the cards of two bundles aren't mixed";
    stage.Tap(rolls + "Left");
    Play(1);
    EXPECT_EQ(data->CurrentShownBundle->Value(), 1);
    EXPECT_FALSE(stage.Find(rolls + "Browse").IsActive());
    EXPECT_EQ(data->BundleRatingText->Value(), "Mighty!");
    EXPECT_FALSE(data->CanScrollLeft->Value());

    sim->Process([&] { sim->Resources()->At(HardCodedProtoIDs::Resources::Diamonds)->SetStackCount(0); });
    stage.Tap(rolls + "Standard");
    EXPECT_TRUE(data->SpinBtnActiveState->Value());
    Take();
    stage.Tap(rolls + "Play");
    for (const char* tooLate : {"Info", "Right", "Close"}) stage.Tap(rolls + tooLate);
    EXPECT_EQ(data->CurrentShownBundle->Value(), 1) << "the player gets the bundle that was shown";
    Play(1.5);
    EXPECT_THAT(Take(), ElementsAre("start_zidor_game"));
    EXPECT_FALSE(IsOpen("PowerupRollPanel"));
    EXPECT_FALSE(IsOpen("PowerupsPaytableDialog")) << "no dialog covers the round";
}

TEST_F(PrebingoScreensTest, ADrawThatBringsNothingIsFree) {
    SetLevel(2);
    OpenCardDialog("zidor_rooms.london");
    stage.Tap(cards + "Body/Cards/CardOption");
    Play(0.5);
    const auto& tables = GameContent<ProtoZidorRoom>("zidor_rooms.london")->PowerupRollSettings->PremiumRollsAvailable;
    auto& entries = tables[0]->RollTables[1]->Entries;
    const auto all = std::exchange(entries, {}); // simulates a player who meets none of the conditions
    stage.Tap(rolls + "Premium");
    Play(0.5);
    entries = all;
    const auto data = ui->DataProvidingService->GetDataProvider<PrebingoPowerupRollsDataProvider>();
    EXPECT_EQ(data->NumBundles->Value(), 0);
    EXPECT_EQ(sim->Resources()->At(HardCodedProtoIDs::Resources::Diamonds)->Current(), 20);
    stage.Tap(rolls + "Standard");
    Play(0.5);
    EXPECT_EQ(data->NumBundles->Value(), 1);
}

TEST_F(PrebingoScreensTest, ThePlayButtonWaitsForPowerupsThatAreBeingDrawn) {
    SetLevel(2);
    const Ref<SlowServer> server = AddSlowServer();
    OpenCardDialog("zidor_rooms.london");
    stage.Tap(cards + "Body/Cards/CardOption");
    Play(0.5);
    const auto& play = stage.Get<Engine::Selectable>(rolls + "Play");
    EXPECT_TRUE(play.IsInteractable());
    stage.Tap(rolls + "Standard");
    Play(0.5);
    EXPECT_FALSE(play.IsInteractable());
    server->answer.SetResult(false);
    Play(0.5);
    EXPECT_TRUE(play.IsInteractable());
}

struct LateRollsTest : PrebingoScreensTest, testing::WithParamInterface<bool> {};
INSTANTIATE_TEST_SUITE_P(OpenedAnew, LateRollsTest, testing::Bool());

// The powerups are drawn while the player is in the store, or returns to the cards and picks the same ones again.
TEST_P(LateRollsTest, AreShown) {
    SetLevel(2);
    const Ref<SlowServer> server = AddSlowServer();
    OpenCardDialog("zidor_rooms.london");
    stage.Tap(cards + "Body/Cards/CardOption");
    Play(0.5);
    stage.Tap(rolls + "Standard");
    if (GetParam()) {
        stage.Tap(rolls + "Close"), Play(0.5);
        stage.Tap(cards + "Body/Cards/CardOption");
    } else {
        // The paytable covers the panel just like the store.
        ui->StackPanelManager->ActivatePanel("PaytableDialog", UILayerId::LocalPopupLayer3);
        Play(0.5), PressBack();
    }
    Play(0.5);
    const auto data = ui->DataProvidingService->GetDataProvider<PrebingoPowerupRollsDataProvider>();
    EXPECT_FALSE(stage.Get<Engine::Selectable>(rolls + "Play").IsInteractable());
    server->answer.SetResult(true);
    Play(2);
    EXPECT_EQ(data->NumBundles->Value(), 1);
    EXPECT_GT(data->BundleScore->Value(), 0);
    EXPECT_FALSE(data->IsStandardFree->Value()); // the next draw costs diamonds
    EXPECT_TRUE(stage.Get<Engine::Selectable>(rolls + "Play").IsInteractable());
}

TEST_F(PrebingoScreensTest, APlayerWhoLeavesTheDrawKeepsTheBundles) {
    SetLevel(2);
    OpenCardDialog("zidor_rooms.london");
    stage.Tap(cards + "Body/Cards/CardOption");
    Play(0.5);
    stage.Tap(rolls + "Standard");
    Play(0.3);
    Take();
    stage.Tap(rolls + "Close"); // while the cards are being dealt
    Play(0.5);
    EXPECT_THAT(Take(), ElementsAre("PlayerClosedPowerupRollCmd"));
    EXPECT_FALSE(presentation->HasOutstandingWork()) << "no other presentation has to wait";
    stage.Tap(cards + "Body/Cards/CardOption");
    Play(0.5);
    auto data = ui->DataProvidingService->GetDataProvider<PrebingoPowerupRollsDataProvider>();
    EXPECT_EQ(data->NumBundles->Value(), 1);
    EXPECT_GT(data->BundleScore->Value(), 0);

    const auto reopen = [&] { // returns the place of the selected bundle
        stage.Tap(rolls + "Close"), Play(0.5);
        stage.Tap(cards + "Body/Cards/CardOption"), Play(0.5);
        data = ui->DataProvidingService->GetDataProvider<PrebingoPowerupRollsDataProvider>();
        return data->CurrentShownBundle->Value();
    };
    stage.Tap(rolls + "Premium"), Play(2);
    EXPECT_EQ(reopen(), 2) << "the round would use the free bundle, and lose the paid one";
    stage.Tap(rolls + "Left"), Play(0.5);
    EXPECT_EQ(reopen(), 1) << "the player has selected this bundle";
    stage.Tap(rolls + "Right"), Play(0.5);
    auto& bundles = casino->ActiveZidorRooms.At(GameContent<ProtoZidorRoom>("zidor_rooms.london"))
                        ->RoomPowerups->AvailablePowerupBundles;
    const auto used = std::exchange(bundles, {});
    reopen();
    bundles = used; // returned, because the round was cancelled
    EXPECT_EQ(reopen(), 2) << "the paid bundle is still selected";
}

TEST_F(PrebingoScreensTest, APatchThatChangesTheBetLeadsBackToTheCards) {
    SetLevel(2);
    OpenCardDialog("zidor_rooms.london");
    stage.Tap(cards + "Body/Cards/CardOption");
    Play(0.5);
    const Sim::MetaTest::TemporaryPatch patch(*GameContent(), R"j({"zidor_bet_levels": {"london_200": {
        "bet_amount": 300, "unlock_requirement": {"exp": true}}}})j");
    ASSERT_TRUE(IsOpen("PowerupRollPanel"));
    sim->Process([&] { PublishGlobal(sim->EventDispatcher(), DCC::Shared::DCCUpdateLocalEvent()); });
    Play(1);
    EXPECT_FALSE(IsOpen("PowerupRollPanel"));
    EXPECT_TRUE(IsOpen("PreZidorDialog"));
}

TEST_F(PrebingoScreensTest, ThePaytableShowsTheJackpotAndThePowerups) {
    OpenCardDialog("zidor_rooms.london");
    stage.Tap(cards + "Body/Room/Paytable");
    Play(0.5);
    EXPECT_TRUE(stage.LooksLike("prebingo-paytable"));
    const auto data = ui->DataProvidingService->GetDataProvider<PayTableDataProvider>();
    EXPECT_EQ(data->Pages->Count(), 1);
    EXPECT_EQ(data->MaxBetJackpotAmount->Value(), "24,000");
    std::vector<std::string> powerups;
    for (const Ref<ModelBase>& each : *data->Powerups)
        powerups.push_back(each.Cast<PaytablePowerupModel>()->FriendlyName->Value());
    EXPECT_THAT(powerups, ElementsAre("Surprise", "Dominoes", "Rocket", "Bubbles", "Clover", "Hourglass", "Firework",
                                      "Double chips", "Free daub", "Purse")); // each powerup once, the rarest first
    PressBack();
    Play(0.5);
    EXPECT_FALSE(IsOpen("PaytableDialog"));
    EXPECT_TRUE(IsOpen("PreZidorDialog"));
}

TEST_F(PrebingoScreensTest, ThePaytableOpensAutomaticallyInANewRoom) {
    const auto intent = New<PreZidorIntent>();
    intent->ZidorRoomProto = GameContent<ProtoZidorRoom>("zidor_rooms.kitchen");
    casino->UpdateRoomSeenStates(intent->ZidorRoomProto, true, true, true, false);
    int32_t hints = 0; // number of events that make the tutorial point at a card
    Subscriber subscriber;
    subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(), [&](const PreZidorDialogShown&) { ++hints; });
    Open(TypeOf<PreZidorDataProvider>(), "PreZidorDialog", UILayerId::LocalPopupLayer2, intent);
    EXPECT_TRUE(IsOpen("PaytableDialog"));
    EXPECT_EQ(hints, 0) << "the tutorial doesn't point at a card below the paytable";
    for (int32_t visit = 0; visit < 2; ++visit) {
        PressBack();
        Play(0.5);
        EXPECT_FALSE(IsOpen("PaytableDialog"));
        EXPECT_TRUE(IsOpen("PreZidorDialog"));
        EXPECT_EQ(hints, 1);
        stage.Tap(cards + "Body/Room/Paytable");
        Play(0.5);
    }
}

TEST_F(PrebingoScreensTest, TheCardsCanBeChosenAfterTheCelebrationOfANewRank) {
    OpenCardDialog("zidor_rooms.london");
    const auto data = ui->DataProvidingService->GetDataProvider<PreZidorDataProvider>();
    data->InitRankUpSequence();
    EXPECT_FALSE(data->PanelIsInteractive->Value());
    Play(2.5);
    EXPECT_TRUE(data->PanelIsInteractive->Value());
}

TEST_F(PrebingoScreensTest, TheScoreboardListsTheBestPlayersAndThePlayer) {
    const auto server = New<Testing::RecordingSession>();
    server->scoreboard = ScoreboardResponse::FromJson(JsonValue::Parse(R"({"board": [
        {"id": "7", "rank": 1, "score": 9000, "name": "Ann", "group_name": "The Daubers"}, {"id": "8_1", "qzid": 8, "rank": 2, "score": 800},
        {"id": "9", "rank": 3, "score": 70, "name": "Cem"}],
        "entry": {"id": "42", "qzid": 42, "rank": 90, "score": 5, "group_name": "The Daubers"}})"));
    const auto sessions = New<MetaSessionProvider>(Sim::ClientEventDomains::Presentation()->Dispatcher(), false);
    container->AddInstance(New<SocialPlayerManager>(container->Resolve<IClock>(), GameContent(), sessions,
                                                    container->Resolve<ISimulationProvider<MetaSimulation>>()));
    PublishGlobal(Sim::ClientEventDomains::Presentation(), MetaSessionInstantiated{server});
    OpenCardDialog("zidor_rooms.london");
    stage.Tap(cards + "Body/Room/Scoreboard");
    Play(0.5);
    const auto board = ui->DataProvidingService->GetDataProvider<ScoreboardDataProvider>()->Scoreboard;
    ASSERT_EQ(board->_entries->Count(), 4);
    EXPECT_EQ(board->_nonTopThreeEntries->Count(), 1);
    const auto ownEntry = board->_entries->At<ScoreboardEntryModel>(3);
    EXPECT_TRUE(ownEntry->IsSelf->Value());
    EXPECT_EQ(ownEntry->PlayerName->Value(), "Player 42");
    EXPECT_FALSE(ownEntry->IsInGuild->Value()) << "the player has left the club since the last score";
    EXPECT_EQ(board->_entries->At<ScoreboardEntryModel>(1)->PlayerName->Value(), "Player 8");
    EXPECT_FALSE(board->_isLoading->Value());

    sim->Process([this] { sim->Player()->SetName("Dora"); });
    auto tabs = stage.Find("LocalPopupLayer5/ScoreboardDialog/Card/Tabs").Children();
    tabs.back()->Name = "Yesterday";
    stage.Tap("LocalPopupLayer5/ScoreboardDialog/Card/Tabs/Yesterday");
    Play(0.3);
    EXPECT_EQ(board->_currentTab->Value(), 1);
    EXPECT_EQ(board->_entries->At<ScoreboardEntryModel>(3)->PlayerName->Value(), "Dora")
        << "the player's new name is shown before the next score";
    EXPECT_EQ(server->received.size(), 3u) << "there is one request for each tab, and one for all player profiles";
    board->SetTab(7);
    EXPECT_EQ(board->_currentTab->Value(), -1);
}

} // namespace Brackwen::Client
