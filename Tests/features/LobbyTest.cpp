// Tests the startup, the lobby and the way into rounds, with the game's own content and screens, but without a network.
#include "client/fixtures/CityPicture.h"
#include "client/fixtures/ClientFixtures.h"
#include "client/fixtures/GameFixture.h"
#include "client/fixtures/RoundFixture.h"
#include "client/fixtures/ScreenWatch.h"
#include "core/events/Publish.h"
#include "engine/LoopbackServer.h"
#include "engine/testing/Pictures.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "features/lobby/LobbyServices.h"
#include "features/popups/PopupManagerDataProvider.h"
#include "features/prebingo/PrebingoEvents.h"
#include "features/quests/QuestsDataProvider.h"
#include "features/store/StoreDataProvider.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/adventures/AdventureCommands.h"
#include "game/adventures/AdventureManager.h"
#include "game/adventures/AdventurePoint.h"
#include "game/liveevents/EventScheduler.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/player/Player.h"
#include "game/player/PlayerCommands.h"
#include "game/powerups/GlobalPowerups.h"
#include "game/quests/QuestCommands.h"
#include "game/quests/QuestManager.h"
#include "game/resources/ResourceInventory.h"
#include "game/rewards/TimeBonus.h"
#include "game/store/ShopCommands.h"
#include "game/tutorial/TutorialCommands.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "game/zidor/meta/GameChoices.h"
#include "screens/ui/actions/ActionParams.h"
#include "session/LoginServices.h"
#include "session/Scoreboards.h"
#include "session/SessionEvents.h"
#include "session/accounts/PhoneSdks.h"
#include "session/diagnostics/ExceptionManager.h"
#include "session/diagnostics/LoginTelemetry.h"
#include "session/mail/IMailClient.h"
#include "simulation/telemetry/TelemetryEvent.h"
#include "simulation/telemetry/TelemetryType.h"

#include <filesystem>

using Qz::Engine::Testing::LoopbackServer;
using Qz::Engine::Testing::TestFolder;
using testing::ElementsAre;

namespace Brackwen::Client {

namespace {

struct RecordingTelemetry final : Object, IClientTelemetry {
    void StartupTiming(const std::string& milestone, TimeSpan) override { milestones.push_back(milestone); }
    void LogEvent(const Ref<TelemetryEvent>& event) override { events.push_back(event); }
    void DailyRetention(int32_t) override {}
    void Performance(const std::string&, const Fields&) override {}
    void ClientException(const std::string&, const std::string&, bool, const std::string&, const std::string&,
                         const std::string&) override {}
    bool IsNetworkGood() const override { return false; }
    void Flush() override {}

    std::vector<std::string> milestones;
    std::vector<Ref<TelemetryEvent>> events;
};

struct FailingDownloads final : Object, IAssetDownloads {
    Task<> LoadInitialAssets() override {
        if (++attempts == 1) co_await FailedTask(std::make_exception_ptr(IOException("The line is broken.")));
    }
    Task<> LoadSessionAssets(Ref<MetaSimulation>) override { return CompletedTask(); }
    void StartBackgroundDownload() override { ++preloads; }

    int attempts = 0, preloads = 0;
};

struct LobbyTest : GameFixture {
    LobbyTest() {
        install = [this](Container& services) {
            services.AddInstance<IClientTelemetry>(telemetry);
            addServices(services);
            RecordLobbyActions(*services.Resolve<UIActionRegistry>());
        };
    }
    void RecordLobbyActions(UIActionRegistry& registry) {
        for (const char* action : {"change_sub_state_panel", "update_pips", "session_start", "after_load_finish",
                                   "enter_pre_zidor_room_select"})
            registry.AddActionListener(action, [this](const std::string& name, const Value& param) {
                actions.push_back(name);
                lastParam = param;
            });
    }
    Ref<Sim::Meta::ScheduledEvent> Harvest() {
        for (const auto& [run, event] : Sim()->EventScheduler()->Events())
            if (event->ProtoReference()->ProtoName() == "apple_harvest") return event;
        return nullptr;
    }
    void OpenStore() {
        game->Played.Services().Resolve<UIActionRegistry>()->TriggerAction("enter_store_state_to_chips");
        game->Play(1);
    }
    void TakeGift(int32_t place) {
        Container& services = game->Played.Services();
        const auto store = services.Resolve<IDataProvidingService>()->GetDataProvider<StoreDataProvider>();
        services.Resolve<UIActionRegistry>()->TriggerAction(
            "purchase", ActionParams{store->StoreData->ShowingCategory()->_shopOffers->At(place)});
        game->Play(1);
    }
    void TakeFreeItemOfTheDay() { Do(New<PurchaseShopItemCmd>("shop_items.daily_gift")); }
    void LeaveStore() {
        game->Run("back");
        game->Play(1);
    }
    // Calls `makeDue` during a round, or while it starts. The dialog must open after the round, not before.
    void ExpectAfterTheRound(const std::string& dialog, const std::function<void()>& makeDue, double seconds = 5) {
        Start().Play(3);
        OpenCardDialog();
        game->Tap(cCards);
        game->Play(seconds);
        makeDue();
        game->Play(5.5 - seconds);
        EXPECT_FALSE(IsOpen("UI/GlobalPopupLayer/" + dialog));
        game->Played.Services().Resolve<UIActionRegistry>()->TriggerAction("leaving_zidor_room");
        game->Play(0.5);
        EXPECT_TRUE(IsOpen("UI/GlobalPopupLayer/" + dialog));
    }
    bool ShowsGiftBadge() { return game->Find("UI/HUDLayer/MetaHUD/Top/Gift").IsActive(); }

    const Ref<RecordingTelemetry> telemetry = New<RecordingTelemetry>();
    std::vector<std::string> actions;
    Value lastParam;
    std::function<void(Container&)> addServices = [](Container&) {}; // set by tests that need other services
};

} // namespace

TEST_F(LobbyTest, APlayerWithoutANetworkComesToTheLobby) {
    Start();
    const DeferredClient::Testing::LogWatch log;
    game->Play(3);
    EXPECT_TRUE(IsInLobby());
    EXPECT_NE(Text("UI/LoadingScreenLayer/LoadingScreen/Tip"), "");
    EXPECT_TRUE(game->Played.Device().StaysAwake);
    EXPECT_THAT(actions, ElementsAre("change_sub_state_panel", "update_pips", "session_start", "after_load_finish"));
    EXPECT_THAT(log.Messages(), ElementsAre(testing::StartsWith("ENTER META GAME")));
    HideToasts();
    Do(New<DEBUG_DisableFTUECmd>()); // the tutorial's hint would appear in the picture
    game->Play(1);
    EXPECT_TRUE(LooksLike(Engine::InProject("Tests/pictures/lobby.png"), CityPicture(*game)));
    const auto scoreEntry = [this] { return game->Find("DrevaskStrip").GetBelow<JumbotronEntry>(); };
    for (int32_t seconds = 0; !scoreEntry() && seconds < 12; ++seconds) game->Play(1);
    ASSERT_TRUE(scoreEntry());
    EXPECT_EQ(scoreEntry()->_scoreLabel->_text, "<sprite=0>6,120");
    scoreEntry()->Owner().Parent()->SetActive(true); // CityPicture() has hidden it
    const auto isShown = [&] { return Engine::AlphaOf(scoreEntry()->Owner()) == 1; };
    for (int32_t seconds = 0; !isShown() && seconds < 12; ++seconds) game->Play(1);
    EXPECT_TRUE(isShown()) << "the score is shown when its turn comes";

    const auto casino = Sim()->AdventureManager()->GetAdventures().at(0)->AllPoints().at(0);
    const std::string board = casino->Proto()->ProtoRooms.front().Proto()->GetYesterdayScoreboardName(*Sim());
    const auto scoreboards = game->Played.Services().Resolve<ScoreboardsClient>();
    const auto page = scoreboards->GetIndividualScoreboard({.ScoreboardName = board, .Count = 10});
    while (!page.HasEnded()) game->Play(0.1);
    auto* const panel = game->Find("DrevaskStrip").GetBelow<JumbotronPanel>();
    panel->Show(casino);
    game->Play(1);
    EXPECT_EQ(panel->Owner().GetAllBelow<JumbotronEntry>().size(), 3)
        << "the board must only show the best players, even if the scoreboard's page has just fetched more";
}

TEST_F(LobbyTest, ALetterThatIsFoundDuringLoadingIsAnnounced) {
    bool isAnnounced = false;
    Subscriber mail;
    mail.SubscribeGlobal(Sim::ClientEventDomains::Presentation(), [&](const NavStateTransitionEvent& change) {
        if (change.Transition != "enter_metagame") return;
        PublishGlobal(Sim::ClientEventDomains::Presentation(), UnreadMailEvent{1, true});
        isAnnounced = game->Played.Services().Resolve<ToasterManager>()->HasNext();
    });
    Start().Play(1);
    EXPECT_TRUE(isAnnounced);
}

TEST_F(LobbyTest, TheSecondStartRestoresThePlayer) {
    Start().Play(3);
    const auto rename = New<SetPlayerNameCmd>();
    rename->Name = "Ann";
    Do(rename);
    EXPECT_EQ(Sim()->Player()->Name(), "Ann");

    Start().Play(3);
    EXPECT_TRUE(IsInLobby());
    EXPECT_EQ(Sim()->Player()->Name(), "Ann");
    EXPECT_TRUE(Sim()->HasSeenTown);
}

TEST_F(LobbyTest, ActiveDaubHintsShowTheirRemainingTime) {
    Start().Play(3);
    const auto hints = New<DEBUG_ActivateGlobalPowerupCmd>();
    hints->Powerup = Sim()->ProtoResolver()->GetByID<ProtoGlobalPowerup>(HardCodedProtoIDs::GlobalPowerups::DaubHints);
    hints->Time = TimeSpan::FromHours(1);
    Do(hints);
    game->Play(15);
    EXPECT_THAT(Text("UI/NavHUDLayer/NavigationHUD/Boosts/Running/Hints/Time"), testing::StartsWith("59m 4"));
    game->Played.Services().Resolve<IStore>()->Open("powerups", UILayerId::LocalPopupLayer3);
    game->Play(1);
    int32_t shown = 0;
    for (const Label* label : game->Find("UI/LocalPopupLayer3/StoreDialog").GetAllBelow<Label>(Engine::Among::Active))
        shown += label->_text.starts_with("59m 4");
    EXPECT_EQ(shown, 1);
}

TEST_F(LobbyTest, HourlyChipsAppearInTheHUDImmediately) {
    Start().Play(3);
    const int32_t before = Sim()->Resources()->Chips()->Current();
    game->Clock.Advance(TimeSpan::FromHours(1));
    game->Play(1);
    EXPECT_EQ(Sim()->Resources()->Chips()->Current(), before + 10);
    EXPECT_EQ(Text("UI/HUDLayer/MetaHUD/Top/Chips/Amount"), LocalizedString::FormatNumber(before + 10, true));
}

TEST_F(LobbyTest, APlayerWhoComesBackIsWelcomedWithChips) {
    const std::string welcome = "UI/NavHUDLayer/NavigationHUD/Foot/Bonus/Welcome";
    Start().Play(3);
    EXPECT_FALSE(game->Find(welcome).IsActive());
    game->Played.Services().Resolve<UIActionRegistry>()->TriggerAction("claim_time_bonus");
    game->Play(1);
    Do(New<DEBUG_ResetClaimBonusTimerCmd>());
    Start().Play(3);
    EXPECT_TRUE(game->Find(welcome).IsActive());
    const int32_t before = Sim()->Resources()->Chips()->Current();
    game->Played.Services().Resolve<UIActionRegistry>()->TriggerAction("claim_time_bonus");
    game->Play(1);
    EXPECT_FALSE(game->Find(welcome).IsActive());
    const int32_t won = Sim()->Resources()->Chips()->Current() - before;
    const std::string amount = "UI/NavHUDLayer/NavigationHUD/Foot/Bonus/Won";
    EXPECT_EQ(Text(amount), "+" + LocalizedString::FormatNumber(won, true));
    EXPECT_EQ(game->Get<Engine::CanvasGroup>(amount).Alpha, 1);
    game->Play(2);
    game->Played.Services().Resolve<UIActionRegistry>()->TriggerAction("claim_time_bonus");
    game->Play(0.5);
    EXPECT_EQ(game->Get<Engine::CanvasGroup>(amount).Alpha, 0) << "the amount is shown once the player has it";
}

TEST_F(LobbyTest, TheStickerBookLeadsToCasinosAndCelebratesStars) {
    const std::string book = "UI/LocalPopupLayer4/StickerBookDialog", celebration = "DrevaskStrip/World/First/NewStar";
    const auto open = [&] {
        game->Tap("UI/NavHUDLayer/NavigationHUD/Foot/Stickers/Button");
        game->Play(1);
    };
    Start().Play(3);
    HideToasts();
    Do(New<DEBUG_DisableFTUECmd>());
    Get("sticker_bus", 2);
    open();
    game->Tap(book + "/Card/Stickers/Sticker");
    game->Play(0.5);
    game->Tap(book + "/Details/Find");
    game->Play(3);
    EXPECT_FALSE(IsOpen(book));
    EXPECT_THAT(actions, testing::Contains("enter_pre_zidor_room_select"));

    Start().Play(3);
    Get("sticker_tower", 1);
    open();
    game->Tap(book + "/Card/Foot/Collect");
    game->Play(2);
    const auto registry = game->Played.Services().Resolve<UIActionRegistry>();
    registry->TriggerAction("star_up_finished");
    game->Play(1);
    registry->TryTriggerAction("close_feedback");
    game->Play(1);
    game->Tap(book + "/Card/Close");
    game->Play(1.5);
    EXPECT_TRUE(game->Find(celebration).IsActive());
    game->Play(3);
    EXPECT_FALSE(game->Find(celebration).IsActive());
    EXPECT_TRUE(game->Find(std::string(cCity) + "/First/Sign").IsActive()) << "the player stays on the map";
}

TEST_F(LobbyTest, TheStoreHasAGiftADay) {
    const auto has = [this](const char* gift) {
        return static_cast<bool>(Sim()->TacticalOfferManager()->GetTacticalOffer(gift));
    };
    Start().Play(3);
    EXPECT_TRUE(has("gift_diamonds")) << "new players get gift_diamonds";
    EXPECT_FALSE(has("gift_chips"));
    EXPECT_TRUE(ShowsGiftBadge());
    Do(New<DEBUG_GainPlayerLevelCmd>(1));
    Start().Play(3);
    EXPECT_TRUE(has("gift_chips")) << "gift_chips is Monday's gift";

    const auto diamonds = [this] { return Sim()->Resources()->At(HardCodedProtoIDs::Resources::Diamonds)->Current(); };
    const int32_t before = diamonds();
    OpenStore();
    TakeGift(0);
    EXPECT_EQ(diamonds(), before + 3);
    LeaveStore();
    EXPECT_TRUE(ShowsGiftBadge()) << "the second gift is still available";
    OpenStore();
    TakeGift(1);
    LeaveStore();
    EXPECT_TRUE(ShowsGiftBadge()) << "the tab of the day has a free item, too";
    game->Tap("UI/HUDLayer/MetaHUD/Top/Chips"); // the badge is so small that players often tap the counter below it
    game->Play(1);
    TakeGift(0);
    LeaveStore();
    EXPECT_FALSE(ShowsGiftBadge());
    Start().Play(3);
    EXPECT_FALSE(ShowsGiftBadge());
}

// The gift must change even if the player never closes the game.
TEST_F(LobbyTest, EachMidnightBringsANewGift) {
    Start().Play(3);
    Do(New<DEBUG_GainPlayerLevelCmd>(1));
    const auto gift = [this](const char* name) { return Sim()->TacticalOfferManager()->GetTacticalOffer(name); };
    const auto waitForMidnight = [this] {
        game->Clock.Advance(TimeSpan::FromDays(1));
        game->Play(1);
    };
    OpenStore();
    LeaveStore();
    EXPECT_TRUE(ShowsGiftBadge()) << "the gift is still available";
    waitForMidnight();
    EXPECT_TRUE(gift("gift_hints"));
    EXPECT_TRUE(ShowsGiftBadge());

    OpenStore();
    waitForMidnight();
    ASSERT_TRUE(gift("gift_voucher"));
    TakeGift(0);
    EXPECT_FALSE(gift("gift_voucher")->HasShopStockRemaining())
        << "the new gift appears in the open store and can be claimed";
    LeaveStore();
    TakeFreeItemOfTheDay();
    EXPECT_FALSE(ShowsGiftBadge());
}

TEST_F(LobbyTest, TheGameAsksForARestartEachWeekToUpdateLiveEvents) {
    constexpr const char* cBox = "UI/GlobalPopupLayer/GenericMessageBox";
    Start().Play(3);
    Do(New<DEBUG_GainPlayerLevelCmd>(2));
    const auto isHarvest = [&] {
        return std::ranges::any_of(Sim()->EventScheduler()->GetActiveEventProtos(),
                                   [](const auto& event) { return event->ProtoName() == "apple_harvest"; });
    };
    for (int32_t month = 0; month < 2; ++month) {
        int32_t days = 0;
        for (; days < 30 && !IsOpen(cBox); ++days) {
            EXPECT_TRUE(isHarvest()) << days;
            game->Clock.Advance(TimeSpan::FromDays(1));
            game->Play(1);
        }
        EXPECT_EQ(days, 7);
        game->Clock.Advance(TimeSpan::FromDays(30)); // the player is away for a month
        game->Play(1);
        game->Tap(cBox + std::string("/Card/Buttons/One"));
        game->Play(3);
        EXPECT_TRUE(IsInLobby());
    }
}

// The event's page can't open before the sticker book has closed.
TEST_F(LobbyTest, APostponedEventPageStillReportsThatItHasClosed) {
    Start().Play(3);
    const auto registry = game->Played.Services().Resolve<UIActionRegistry>();
    game->Tap("UI/NavHUDLayer/NavigationHUD/Foot/Stickers/Button");
    game->Play(1);
    bool isClosed = false;
    registry->TriggerAction("event_show_main_page",
                            EventPopupParam{Harvest(), "roundel", [&isClosed] { isClosed = true; }});
    game->Play(1);
    registry->TriggerAction("event_popup_close");
    game->Play(1);
    EXPECT_TRUE(isClosed);
}

// A quest may lead to the minigames. The badges mustn't cover them.
TEST_F(LobbyTest, BadgesAreHiddenOutsideTheStreet) {
    constexpr const char* cBadges = "UI/NavHUDLayer/NavigationHUD/Roundels/Column";
    Start().Play(3);
    Do(New<DEBUG_DisableFTUECmd>());
    EXPECT_TRUE(game->Find(cBadges).IsActive());
    const auto ui = game->Played.Services().Resolve<UIManager>();
    const auto isMinigameListOpen = [&] { return ui->StackPanelManager->IsPanelActive("MinigameSelectDialog"); };
    for (const char* action : {"enter_quest_state", "enter_slots_select"}) {
        ui->UIActionRegistry->TriggerAction(action);
        game->Play(1);
    }
    EXPECT_TRUE(isMinigameListOpen());
    game->Run("back");
    game->Play(1);
    EXPECT_FALSE(isMinigameListOpen());
    EXPECT_FALSE(game->Find(cBadges).IsActive());

    // The announcement of a new minigame may lead there, too.
    ui->UIActionRegistry->TriggerAction("enter_territory_state");
    ui->UIActionRegistry->TriggerAction("slot_unlock_dialog_done", true);
    ui->UIActionRegistry->TriggerAction("popup_queue_done");
    game->Play(1);
    EXPECT_TRUE(isMinigameListOpen());
    EXPECT_FALSE(game->Find(cBadges).IsActive()) << "badges mustn't cover the back button";
}

TEST_F(LobbyTest, TheMapScrollsAndOpensUnlockedCasinos) {
    const std::string london = std::string(cCity) + "/First", paris = std::string(cCity) + "/Second";
    Start();
    // Another player on this device visited Paris last.
    game->Played.Services().Resolve<Preferences>()->SetInt("building_pad_index", 1);
    Start().Play(3);
    HideToasts();
    actions.clear();
    const auto slide = [&](float pixels) { // drags the street to the next casino
        game->Press(std::string(cCity) + "/Touches");
        game->Drag({pixels, 0});
        game->Release();
        game->Play(0.6);
    };
    EXPECT_NEAR(LocalToScreen(game->Find(london)).x, 360, 1);
    const CameraMoveParam toParis{.Casino = Sim()->AdventureManager()->GetAdventures()[0]->AllPoints()[1], .Time = 1};
    game->Played.Services().Resolve<UIActionRegistry>()->TriggerAction("drevask_strip_camera_move_to", toParis);
    game->Play(0.6);
    game->Tap(std::string(cCity) + "/Touches");
    game->Play(0.6);
    EXPECT_NEAR(LocalToScreen(game->Find(paris)).x, 360, 1) << "a tap doesn't move the camera back";
    slide(150);
    slide(-150);
    EXPECT_NEAR(LocalToScreen(game->Find(paris)).x, 360, 1);
    game->Press(std::string(cCity) + "/Touches");
    game->Play(0.6); // the finger may rest on a casino first
    game->Drag({38, 0}, 0.1);
    EXPECT_NEAR(LocalToScreen(game->Find(paris)).x, 364, 1) << "a slow drag begins without a jump";
    game->Release();
    game->Play(0.6);
    slide(-150);
    EXPECT_THAT(actions, ElementsAre()) << "dragging the street opens no casino";
    EXPECT_EQ(AlphaOf(game->Find(london + "/Sign/Play")), 0) << "only the casino in the middle shows its sign";
    game->Tap(paris);
    game->Play(0.5);
    EXPECT_THAT(actions, ElementsAre()) << "a locked casino doesn't open";
    EXPECT_EQ(Text(paris + "/Lock/Reason/Text"), "Opens at level 3");
    EXPECT_TRUE(LooksLike(Engine::InProject("Tests/pictures/city-locked.png"), CityPicture(*game)));
    slide(-150);
    EXPECT_NEAR(LocalToScreen(game->Find(paris)).x, 360, 1) << "the street ends at Paris";

    game->Played.Device().Input.Scroll({360, 640}, {0, 1}); // the mouse wheel scrolls back
    game->Play(0.6);
    game->Press(london); // slowly
    game->Play(0.7);
    game->Release();
    game->Play(0.5);
    EXPECT_THAT(actions, ElementsAre("enter_pre_zidor_room_select"));
    EXPECT_EQ(TextOf(lastParam.As<CameraMoveParam>().Casino->Proto()->FriendlyName), "London");
}

// If the room is closed, the link opens the list of rooms.
TEST_F(LobbyTest, ALinkLeadsToTheRoomIfItIsOpen) {
    Start().Play(3);
    Do(New<DEBUG_GainPlayerLevelCmd>(1)); // unlocks the orchard
    const auto follow = [&](const std::string& place) {
        game->Played.Services().Resolve<IDeepLinks>()->OpenLink("internal://intent/play_zidor?location=" + place, {});
        game->Play(5);
    };
    follow("campaign_1_1&room=fairground"); // only open at weekends
    EXPECT_TRUE(IsOpen("UI/LocalPopupLayer3/PreZidorRoomSelectDialog"));
    game->Run("back");
    game->Play(3);
    follow("campaign_1_1&room=orchard");
    EXPECT_EQ(Text("UI/LocalPopupLayer2/PreZidorDialog/Body/Title/Text"), "The orchard");

    Do(New<DEBUG_GainPlayerLevelCmd>(1)); // unlocks Paris
    actions.clear();
    follow("campaign_1_3");
    EXPECT_EQ(Text("UI/LocalPopupLayer2/PreZidorDialog/Body/Title/Text"), "Paris");
    EXPECT_THAT(actions, testing::Not(testing::Contains("enter_pre_zidor_room_select")))
        << "Paris has only one room, so the list of rooms is skipped";
}

TEST_F(LobbyTest, TheCameraReturnsAfterACasinoOrExternalControl) {
    Start().Play(3);
    const auto registry = game->Played.Services().Resolve<UIActionRegistry>();
    const auto casino = Sim()->AdventureManager()->GetAdventures()[0]->AllPoints()[0];
    const SceneObject& eye = game->Find("DrevaskStrip/Eye");
    const Vec3 before = eye.WorldPosition();
    const auto moveCamera = [&](const char* action, const CameraMoveParam& move, double seconds) {
        registry->TriggerAction(action, move);
        game->Play(seconds);
    };
    moveCamera("drevask_strip_camera_zoom_in", {.CamZoomState = eCamZoomState::ZoomedInPartial, .Casino = casino}, 0.3);
    EXPECT_GT(eye.WorldPosition().z, before.z + 100);
    moveCamera("drevask_strip_camera_zoom_out", {}, 0.7);
    EXPECT_EQ(eye.WorldPosition(), before);

    registry->TriggerAction("external_control_take");
    game->Find("DrevaskStrip/Eye").SetWorldPosition({0, 900, 0});
    registry->TriggerAction("external_control_release");
    EXPECT_EQ(eye.WorldPosition(), before);

    const CameraMoveParam toParis{.Casino = Sim()->AdventureManager()->GetAdventures()[0]->AllPoints()[1], .Time = 9};
    moveCamera("drevask_strip_camera_move_to", toParis, 0.1);
    registry->TriggerAction("external_control_take");
    registry->TriggerAction("external_control_release");
    const Vec3 there = eye.WorldPosition();
    EXPECT_NE(there, before) << "the camera jumps to the target of an interrupted move";
    moveCamera("drevask_strip_camera_move_to", {.Casino = toParis.Casino}, 0);
    EXPECT_EQ(eye.WorldPosition(), there);
}

TEST_F(LobbyTest, ACasinosBuildingDependsOnItsLockAndStars) {
    const DeferredClient::Testing::LogWatch log;
    Start().Play(3);
    const auto casinos = Sim()->AdventureManager()->GetAdventures()[0]->AllPoints();
    const auto isBuilt = [&](const std::string& building) {
        return game->Find("DrevaskStrip/World").Find(building) != nullptr;
    };
    EXPECT_TRUE(isBuilt("Second/ParisLocked"));
    const auto unlock = New<DEBUG_UnlockAdventurePointCmd>(casinos[1]);
    unlock->MarkUnlockSeen = true;
    DeferredClient::ForgetTask(
        game->Played.Services().Resolve<DeferredClient::CommandDispatcher>()->CheckAndDispatchAsync(unlock));
    game->Play(0.5);
    EXPECT_TRUE(isBuilt("Second/Paris0"));
    EXPECT_FALSE(isBuilt("Second/ParisLocked"));

    WinStar();
    const auto registry = game->Played.Services().Resolve<UIActionRegistry>();
    registry->TriggerAction("drevask_strip_select_casino", casinos[0]);
    registry->TriggerAction("drevask_strip_show_casino_rank_up", casinos[0]);
    game->Play(3);
    EXPECT_TRUE(isBuilt("First/London1"));
    EXPECT_THAT(actions, testing::Contains("enter_pre_zidor_room_select")) << "the celebration has ended";

    registry->TriggerAction("enter_territory_state");
    game->Play(1);
    registry->TriggerAction("drevask_strip_show_casino_rank_up", casinos[0]);
    game->Play(1);
    EXPECT_TRUE(game->Find("DrevaskStrip/World/First/NewStar").IsActive());
    for (const char* page : {"enter_quest_state", "enter_territory_state"}) {
        registry->TriggerAction(page);
        game->Play(1);
    }
    EXPECT_FALSE(game->Find("DrevaskStrip/World/First/NewStar").IsActive())
        << "a page that hid the city has ended the celebration";
    EXPECT_THAT(log.Messages(), ElementsAre());
}

TEST_F(LobbyTest, EachTitleIsAnnouncedThoughSeveralLevelsCameAtOnce) {
    Start().Play(3);
    HideToasts();
    Do(New<Sim::Meta::Commands::DEBUG_GainPlayerLevelCmd>(5));
    for (const char* title : {"post_title_5", "pre_title_5"})
        EXPECT_TRUE(game->Played.Services().Resolve<ToasterManager>()->IsToasterQueued(
            Sim()->ProtoResolver()->GetByID<ProtoIdentifiable>(
                ProtoIDGen::FromPath(std::string("player_title_options.") + title))))
            << title;
}

TEST_F(LobbyTest, AStarThatWasWonInACasinoIsCelebratedInTheStreet) {
    Start().Play(3);
    Do(New<DEBUG_DisableFTUECmd>());
    const auto tour = Sim()->AdventureManager()->GetAdventures()[0];
    const auto london = tour->AllPoints()[0];
    const auto registry = game->Played.Services().Resolve<UIActionRegistry>();
    registry->TriggerAction("drevask_strip_camera_zoom_in",
                            CameraMoveParam{.CamZoomState = eCamZoomState::ZoomedInPartial, .Casino = london});
    game->Play(1);
    WinStar();
    // As if this were the last star.
    Do(New<DEBUG_CompleteAdventureCmd>(tour));
    for (const char* sticker : {"sticker_bus", "sticker_teapot"}) Get(sticker, 2); // enough for the next star, too
    game->Play(1);
    EXPECT_TRUE(IsOpen("DrevaskStrip/World/First/London0"));
    PublishGlobal(Sim::ClientEventDomains::Presentation(), StickerBookClosedOnStarUpEvent{london});

    const auto popups =
        game->Played.Services().Resolve<IDataProvidingService>()->GetDataProvider<PopupManagerDataProvider>();
    registry->TriggerAction("drevask_strip_camera_zoom_out", CameraMoveParam{});
    game->Played.Services().Resolve<UIManager>()->StackPanelManager->DeactivateAllPanels();
    for (int frame = 0; frame < 20; ++frame) {
        game->Play(0.1);
        EXPECT_TRUE(popups->IsHeld()) << "a popup would cover the celebration";
    }
    game->Play(2);
    EXPECT_FALSE(popups->IsHeld());
    EXPECT_EQ(Text("UI/LocalPopupLayer5/PopupDialog/Title/Text"), "Around the world!");
    EXPECT_TRUE(IsOpen("DrevaskStrip/World/First/London1"));
    EXPECT_EQ(Text("UI/NavHUDLayer/NavigationHUD/Foot/Stickers/Pip/Number"), "1");
}

// The unlock celebration replaces the casino's building.
TEST_F(LobbyTest, ACasinosNameStaysInPlaceAfterTheUnlock) {
    Start().Play(3);
    HideToasts();
    const auto paris = Sim()->AdventureManager()->GetAdventures()[0]->AllPoints()[1];
    Do(New<DEBUG_UnlockAdventurePointCmd>(paris));
    Sim()->Process([&] { paris->HasPlayerSeenUnlock = true; });
    game->Played.Services().Resolve<UIActionRegistry>()->TriggerAction("drevask_strip_show_casino_unlock",
                                                                       std::vector{paris});
    for (int32_t i = 0; i < 100 && !game->Find("DrevaskStrip/World").Find("Second/Paris0"); ++i) game->Play(0.1);
    game->Press(std::string(cCity) + "/Touches");
    game->Drag({-150, 0});
    game->Release();
    game->Play(0.6);
    EXPECT_NEAR(LocalToScreen(game->Find(std::string(cCity) + "/Second")).x, 360, 1);
}

TEST_F(LobbyTest, ARoundLeadsFromTheMapToTheAwardsAndBack) {
    constexpr const char* cContinue = "UI/LocalPopupLayer/AwardsDialog/Continue";
    const DeferredClient::Testing::LogWatch log(Utils::LoggingLevel::Error);
    Start().Play(3);
    OpenCardDialog();
    EXPECT_EQ(Sim()->LastSelectedRoom->FriendlyName, "London");
    EXPECT_FALSE(game->Find("").Find("UI/LocalPopupLayer3/PreZidorRoomSelectDialog"));
    game->Tap(cCards);
    game->Tap(cCards); // the player taps twice
    game->Play(5);
    EXPECT_EQ(Sim()->Resources()->Chips()->Current(), 4800);
    EXPECT_FALSE(game->Find(cCity).IsActive());
    // A notice may open other pages during the round.
    for (const char* action : {"enter_quest_state", "enter_slots_select"})
        game->Played.Services().Resolve<UIActionRegistry>()->TriggerAction(action);
    game->Tap("UI/FullScreenOverlayLayer/ZidorRoomDialog/Top/Settings");
    game->Play(1);
    EXPECT_TRUE(IsOpen("UI/LocalPopupLayer5/SettingsDialog"));
    EXPECT_FALSE(IsOpen("UI/GlobalPopupLayer/InitSocialMessageBox"))
        << "the game doesn't ask for a name during a round";
    game->Tap("UI/LocalPopupLayer5/SettingsDialog/Card/Close");

    const auto hasSeenAwards = [&] {
        const SceneObject* button = game->Find("").Find(cContinue);
        return button && button->IsActive();
    };
    for (int32_t seconds = 0; seconds < 300 && !hasSeenAwards(); ++seconds) game->Play(1);
    game->Play(1);
    game->Tap(cContinue);
    game->Play(0.5);
    // A notice may open the quests before the player is back in the lobby.
    game->Played.Services().Resolve<UIActionRegistry>()->TriggerAction("enter_quest_state");
    game->Play(4);
    EXPECT_FALSE(game->Find("").Find(cCards)) << "the cards stay closed while the quests are open";
    game->Tap("UI/FullScreenOverlayLayer/Quests/Back");
    game->Play(1);
    EXPECT_TRUE(game->Find(cCards).IsActive()) << "the player can play again immediately";
    EXPECT_TRUE(game->Find(cCity).IsActive());
    EXPECT_EQ(Text("UI/HUDLayer/MetaHUD/Top/Chips/Amount"),
              LocalizedString::FormatNumber(Sim()->Resources()->Chips()->Current(), true));
    EXPECT_THAT(log.Messages(), ElementsAre());
}

TEST_F(LobbyTest, ARestartRequestedByTheServerWaitsForTheEndOfTheRound) {
    const auto request = [] { PublishGlobal(Sim::ClientEventDomains::Presentation(), SessionResetRequestEvent()); };
    for (const double seconds : {0.3, 5.0}) ExpectAfterTheRound("GenericMessageBox", request, seconds);
    Start().Play(3);
    Do(New<DEBUG_GainPlayerLevelCmd>(1));
    OpenCardDialog();
    game->Tap(cCards);
    game->Play(1);
    game->Tap("UI/LocalPopupLayer3/PowerupRollPanel/Card/Play");
    game->Play(0.1);
    request(); // requested before the search for a room starts
    game->Play(5);
    EXPECT_FALSE(IsOpen("UI/GlobalPopupLayer/GenericMessageBox"));
}

TEST_F(LobbyTest, SigningInDuringARoundDoesntInterruptIt) {
    struct Network final : FacebookSDKManager {
        bool IsLoggedIn() const override { return isLoggedIn; }
        bool isLoggedIn = false;
    };
    const auto network = New<Network>();
    addServices = [&](Container& services) {
        services.Remove<FacebookSDKManager>();
        services.AddInstance<FacebookSDKManager>(network);
    };
    ExpectAfterTheRound("SimpleRewardsDialog", [&] {
        network->isLoggedIn = true;
        game->Played.Services().Resolve<UIActionRegistry>()->TriggerAction("logged_in_successfully");
    });
    game->Run("await UI/GlobalPopupLayer/SimpleRewardsDialog/Collect"); // the next round may already have started
    game->Play(1);
    game->Tap("UI/GlobalPopupLayer/SimpleRewardsDialog/Collect");
    game->Play(1);
    EXPECT_FALSE(IsOpen("UI/GlobalPopupLayer/SimpleRewardsDialog"));
    EXPECT_EQ(game->Played.Client().RestartCount(), 0);
}

TEST_F(LobbyTest, ChangingTheAccountDuringARoundRestartsTheGame) {
    struct Account final : Object, ISocialLogin {
        Task<> Login() override { return CompletedTask(); }
        void Logout() override {}
        bool IsLoggedIn() const override { return hasChanged; }
        bool HasChangedAccount() const override { return hasChanged; }
        bool hasChanged = false;
    };
    const auto account = New<Account>();
    addServices = [&](Container& services) {
        services.Remove<ISocialLogin>();
        services.AddInstance<ISocialLogin>(account);
    };
    Start().Play(3);
    OpenCardDialog();
    game->Tap(cCards);
    game->Play(5);
    account->hasChanged = true;
    game->Played.Services().Resolve<UIActionRegistry>()->TriggerAction("logged_in_successfully");
    EXPECT_EQ(game->Played.Client().RestartCount(), 1) << "the round belongs to the previous account";
}

TEST_F(LobbyTest, TheQuestsLeadBackToTheCards) {
    Start().Play(3);
    int32_t choices = 0;
    Subscriber subscriber;
    subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(), [&](const PreZidorDialogShown&) { ++choices; });
    OpenCardDialog();
    EXPECT_EQ(choices, 1) << "the event is published only once, because the tutorial reacts to it";
    const auto ui = game->Played.Services().Resolve<UIManager>();
    ui->UIActionRegistry->TriggerAction("enter_quest_state");
    game->Play(1);
    EXPECT_FALSE(game->Find("").Find(cCards));
    EXPECT_FALSE(game->Find(cCity).IsActive());
    game->Tap("UI/FullScreenOverlayLayer/Quests/Back");
    game->Play(1);
    EXPECT_TRUE(game->Find(cCards).IsActive());
    EXPECT_TRUE(game->Find(cCity).IsActive());
}

TEST_F(LobbyTest, OpenQuestPagesUpdateAtMidnight) {
    Start().Play(3);
    const auto dailies = [&] { return Sim()->QuestManager()->GetQuests(Sim::Proto::eQuestCategory::Daily); };
    const Ref<QuestBase> done = dailies().front();
    Do(New<DEBUG_IncrementQuestProgressCmd>(done, done->Goal()));
    game->Played.Services().Resolve<UIActionRegistry>()->TriggerAction("enter_quest_state");
    game->Play(1);
    const auto data = game->Played.Services().Resolve<IDataProvidingService>();
    const auto quests = data->GetDataProvider<QuestsDataProvider>()->QuestData;
    const auto lobby = data->GetDataProvider<MetaGameDataProvider>()->MetaGameData;
    EXPECT_EQ(quests->DailyQuestPipCount->Value(), 1);
    EXPECT_EQ(lobby->_pipQuests->Value(), 1);

    game->Clock.Advance(TimeSpan::FromDays(1));
    game->Play(1);
    EXPECT_FALSE(testing::Value(dailies(), testing::Contains(done)));
    ASSERT_GT(quests->Quests->Count(), 0);
    EXPECT_EQ(quests->Quests->At<QuestModel>(0)->Quest->Progress(), 0);
    EXPECT_EQ(quests->DailyQuestPipCount->Value(), 0);
    EXPECT_EQ(lobby->_pipQuests->Value(), 0);
}

// The first tap may have to wait for the server's response.
TEST_F(LobbyTest, TwoTapsShowTheRewardsOfAQuestOnce) {
    const std::string rewards = "UI/LocalPopupLayer6/SimpleRewardsDialog";
    Start().Play(3);
    const auto quest = Sim()->QuestManager()->GetQuests(Sim::Proto::eQuestCategory::Daily).front();
    Do(New<DEBUG_IncrementQuestProgressCmd>(quest, quest->Goal()));
    Container& services = game->Played.Services();
    services.Resolve<UIActionRegistry>()->TriggerAction("enter_quest_state");
    game->Play(1);
    const auto quests = services.Resolve<IDataProvidingService>()->GetDataProvider<QuestsDataProvider>()->QuestData;
    for (int32_t tap = 0; tap < 2; ++tap)
        services.Resolve<UIActionRegistry>()->TriggerAction(
            "claim_quest", ActionParams{Ref<ModelBase>(quests->Quests->At<QuestModel>(0))});
    game->Play(1);
    game->Tap(rewards + "/Collect");
    game->Play(3);
    EXPECT_FALSE(IsOpen(rewards));
}

TEST_F(LobbyTest, QuestsFinishedInARoundArePaidDespiteMidnight) {
    Start().Play(3);
    OpenCardDialog();
    game->Tap(cCards);
    game->Play(5);
    const auto dailies = [&] { return Sim()->QuestManager()->GetQuests(Sim::Proto::eQuestCategory::Daily); };
    const Ref<QuestBase> done = dailies().front(), open = dailies().back();
    Do(New<DEBUG_IncrementQuestProgressCmd>(done, done->Goal()));
    game->Clock.Advance(TimeSpan::FromDays(1));
    game->Play(0.5);
    EXPECT_FALSE(Sim()->QuestManager()->CanClaim(done))
        << "the reward is claimed at midnight, in case the player closes the game";
    EXPECT_THAT(dailies(), testing::Contains(open)) << "unfinished quests stay until the end of the round";

    const std::string onward = "UI/LocalPopupLayer/AwardsDialog/Continue";
    game->Run("await " + onward);
    game->Play(1);
    game->Tap(onward);
    game->Run("await UI/CelebrationLayer/SimpleRewardsDialog/Collect"); // the reward is shown after the round
    EXPECT_THAT(dailies(), testing::Not(testing::Contains(open)));
}

TEST_F(LobbyTest, TheLoginReportsItsStepsToTelemetry) {
    Start().Play(3);
    EXPECT_THAT(telemetry->milestones,
                testing::IsSupersetOf({"configure_systems_for_session", "load_localization", "load_proto_data",
                                       "authentication", "create_session", "host_simulation", "enter_metagame"}));
    const auto content = std::ranges::find(telemetry->events, TelemetryType::FetchProtodataLoginTimingEnd,
                                           [](const auto& event) { return event->EventType; });
    ASSERT_NE(content, telemetry->events.end());
    const JsonObject& details = (*content)->AdditionalDetails;
    EXPECT_EQ(details["local_size"].As<int64_t>(), std::filesystem::file_size("installed/protoData_app.bytes"));
    EXPECT_EQ(details["error_string"].As<std::string>(), "");

    std::string eventBeforeFetch; // last event reported before the fetch
    const auto fetch = [&] {
        eventBeforeFetch = telemetry->events.back()->AdditionalDetails["event_type"].As<std::string>();
        return CompletedTask();
    };
    (void)ReportFetch(RefTo(&game->Played.Services()), "map", TelemetryType::LoginTimingEnd, fetch);
    EXPECT_EQ(eventBeforeFetch, "fetch_map_start");
}

TEST_F(LobbyTest, AFailedLoginCanBeRetried) {
    constexpr const char* cBox = "UI/GlobalPopupLayer/GenericMessageBox/Card/";
    installed = folder.path + "/installed";
    Start();
    EXPECT_THAT(failures->Take(), ElementsAre(testing::HasSubstr("can't be read")));
    const DeferredClient::Testing::LogWatch log;
    game->Play(1);
    EXPECT_TRUE(Text(cBox + std::string("Message")).starts_with("Failed to connect"));
    std::filesystem::copy("installed", installed, std::filesystem::copy_options::recursive);
    game->Tap(cBox + std::string("Buttons/One"));
    game->Play(4);
    EXPECT_TRUE(IsInLobby());
}

TEST_F(LobbyTest, TheLoginCanBeRetriedAfterAFailedDownload) {
    const auto downloads = New<FailingDownloads>();
    addServices = [&](Container& services) {
        services.Remove<IAssetDownloads>();
        services.AddInstance<IAssetDownloads>(downloads);
    };
    Start();
    const DeferredClient::Testing::LogWatch log;
    game->Play(3);
    EXPECT_EQ(downloads->preloads, 0);
    game->Tap("UI/GlobalPopupLayer/GenericMessageBox/Card/Buttons/One");
    game->Play(4);
    EXPECT_TRUE(IsInLobby());
    EXPECT_EQ(downloads->preloads, 1);
}

TEST_F(LobbyTest, APlayerWhoFindsNoRoundCanTryAgain) {
    addServices = [](Container& services) {
        services.Remove<IZidorGameService>();
        services.AddInstance<IZidorGameService>(New<TestGameService>());
    };
    Start().Play(3);
    const auto bets = std::make_shared<int32_t>(0);
    auto& onDone = game->Played.Services().Resolve<PlayersGame>()->Game.Debug->LocalSimStateRecordGenerated;
    onDone = [bets, compare = onDone](bool isServerFirst, SimTime time, const Ref<ISimCommand>& command) {
        if (command.As<SetPreviousBetLevelCmd>()) ++*bets;
        compare(isServerFirst, time, command);
    };
    OpenCardDialog();
    game->Tap(cCards);
    game->Play(2);
    EXPECT_EQ(Text("UI/GlobalPopupLayer/GenericMessageBox/Card/Title/Text"), "The room is closed");
    game->Tap("UI/GlobalPopupLayer/GenericMessageBox/Card/Buttons/One");
    game->Play(1);
    game->Tap(cCards);
    game->Play(2);
    EXPECT_TRUE(game->Find("").Find("UI/GlobalPopupLayer/GenericMessageBox")) << "the second attempt fails, too";
    EXPECT_EQ(*bets, 1) << "an unchanged bet isn't sent again";
    EXPECT_EQ(Sim()->Resources()->Chips()->Current(), 5000);

    game->Tap("UI/GlobalPopupLayer/GenericMessageBox/Card/Buttons/One");
    game->Play(1);
    game->Played.Services().Resolve<UIActionRegistry>()->AddActionListener(
        "show_ball_loading", [](const std::string&, const Value&) {
            PublishGlobal(Sim::ClientEventDomains::Presentation(), SessionResetRequestEvent());
        });
    game->Tap(cCards);
    game->Play(2);
    EXPECT_EQ(Text("UI/GlobalPopupLayer/GenericMessageBox/Card/Title/Text"), "The game will restart");
}

TEST_F(LobbyTest, AllErrorsThatPreventARoundAreShown) {
    addServices = [](Container& services) {
        services.Remove<IZidorGameService>();
        services.AddInstance<IZidorGameService>(New<TestGameService>());
    };
    Start().Play(3);
    OpenCardDialog();
    game->Played.Services().Resolve<UIActionRegistry>()->AddActionListener(
        "show_ball_loading", [this](const std::string&, const Value&) {
            game->Played.Services().Resolve<ExceptionManager>()->HandleException(
                std::make_exception_ptr(Engine::QzHttpException("", {})), ExceptionPresentation::Normal);
        });
    game->Tap(cCards);
    game->Play(2);
    for (const char* title : {"Network Error", "The room is closed"}) {
        EXPECT_EQ(Text("UI/GlobalPopupLayer/GenericMessageBox/Card/Title/Text"), title);
        game->Run("back");
        game->Play(1);
    }
    EXPECT_FALSE(IsOpen("UI/GlobalPopupLayer/GenericMessageBox"));
    EXPECT_THAT(failures->Take(), ElementsAre(testing::HasSubstr("QzHttpException")));
}

TEST_F(LobbyTest, NoPageOfTheCityHasVisibleFaults) {
    Start().Play(3);
    HideToasts();
    Do(New<DEBUG_DisableFTUECmd>());
    const std::string hud = "UI/HUDLayer/MetaHUD/Top/", lobby = "UI/NavHUDLayer/NavigationHUD/";
    ScreenWatch watch(*game);
    for (const std::string& button :
         {std::string(cCity) + "/First/Sign/Play", hud + "Level", hud + "Chips", hud + "Diamonds", lobby + "Side/Mail",
          lobby + "Side/Games", lobby + "Foot/Stickers/Button"}) {
        for (const bool isOpen : {false, true}) { // first in the city, then on the page
            if (isOpen) game->Tap(button);
            game->Play(1);
            watch.FindFaults();
            game->Play(1.1);
            EXPECT_THAT(watch.FindFaults(), testing::IsEmpty()) << button;
        }
        game->Run("back");
        game->Play(1);
    }
}

TEST_F(LobbyTest, TheHUDFitsTheTopmostPageAndItsArrowClosesThePage) {
    Start().Play(3);
    HideToasts();
    Do(New<DEBUG_DisableFTUECmd>());
    const std::string hud = "UI/HUDLayer/MetaHUD/Top/";
    const auto shown = [&] {
        game->Play(1);
        std::string parts;
        for (const char* part : {"Back", "Level", "Chips/More"})
            if (game->Find(hud + part).IsActive()) parts += part + std::string(" ");
        return parts;
    };
    EXPECT_EQ(shown(), "Level Chips/More ");
    game->Tap("UI/NavHUDLayer/NavigationHUD/Side/Games");
    EXPECT_EQ(shown(), "Back Chips/More ");
    game->Tap(hud + "Chips"); // opens the store above the minigames
    EXPECT_EQ(shown(), "Back ");
    game->Run("back");
    EXPECT_EQ(shown(), "Back Chips/More ");
    game->Tap(hud + "Back");
    EXPECT_EQ(shown(), "Level Chips/More ");
    EXPECT_FALSE(IsOpen("UI/LocalPopupLayer2/MinigameSelectDialog"));

    for (const char* action : {"gain_lp_celebration", "hide_metahud", "show_metahud"}) {
        game->Played.Services().Resolve<UIActionRegistry>()->TriggerAction(action);
        game->Play(0.5);
    }
    EXPECT_EQ(game->Find(hud + "Points").Get<CanvasGroup>()->Alpha, 0)
        << "the loyalty points aren't shown again with the HUD";
}

TEST_F(LobbyTest, ThePlayerIsToldIfThereIsNoNetworkForOnlinePlay) {
    Start();
    game->Played.Services().Resolve<Preferences>()->SetInt(EnginePrefsDrivenConfig::cSessionConnectionMode_PrefKey, 0);
    const LoopbackServer broken([](const LoopbackServer::Request&) { return LoopbackServer::Answer(500, ""); });
    for (const std::string& url : {std::string(), broken.Url()}) {
        SCOPED_TRACE(url);
        addServices = [&](Container& services) {
            services.Resolve<Core::Config::QzConfig>()->SetValue("client_config_url", url);
        };
        Start();
        const DeferredClient::Testing::LogWatch log;
        const std::string box = "UI/GlobalPopupLayer/GenericMessageBox";
        for (int frames = 0; frames < 2000 && !IsOpen(box); ++frames) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            game->Frame();
        }
        ASSERT_TRUE(IsOpen(box));
        game->Play(1);
        EXPECT_EQ(Text(box + "/Card/Title/Text"), "Network Error");
        EXPECT_EQ(Text(box + "/Card/Buttons/One/Text"), "Retry");
    }
}

} // namespace Brackwen::Client
