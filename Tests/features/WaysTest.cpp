// Tests that players can get from any page of the lobby to any other, even if they tap each button twice.
#include "client/fixtures/GameFixture.h"
#include "features/clubs/ClubsStage.h"
#include "features/events/EventPageDataProvider.h"
#include "features/lobby/OutOfChipsDataProvider.h"
#include "features/prebingo/RoomUnlockDataProvider.h"
#include "features/quests/QuestsDataProvider.h"
#include "features/rewards/DailyRewardDataProvider.h"
#include "features/rewards/UnlockDataProviders.h"
#include "game/adventures/AdventureManager.h"
#include "game/liveevents/EventScheduler.h"
#include "game/player/PlayerCommands.h"
#include "game/resources/ResourceInventory.h"
#include "game/rewards/DailyRewards.h"
#include "game/tutorial/TutorialCommands.h"
#include "game/zidor/ZidorRoom.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "game/zidor/meta/GameChoices.h"
#include "screens/frame/ISequencer.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/actions/ActionParams.h"

#include <filesystem>

namespace Brackwen::Client {
namespace {

std::string CurrentPage(ScriptedGame& game) { // returns the page and its dialogs, such as "Quests: MailboxPanel "
    std::string page =
        TextOf(game.Played.Client().State().ActiveNavState().As<MetaGameState>()->CurrentSubstate()) + ": ";
    for (const auto* panel : game.Played.Services().Resolve<UIManager>()->StackPanelManager->DisplayedPanels())
        page += panel->PanelId + " ";
    return page;
}

void FollowLinkTwice(ScriptedGame& game, const std::string& link) {
    for (int32_t tap = 0; tap < 2; ++tap) {
        game.Played.Services().Resolve<IDeepLinks>()->OpenLink("internal://intent/" + link, {});
        game.Play(0.2);
    }
}

struct WaysTest : GameFixture {
    // Returns the path of a part of the lobby's HUD. On an event's page, the Play button covers the Quests button.
    static std::string PathInHUD(const char* part) { return std::string("UI/NavHUDLayer/NavigationHUD/") + part; }

    void Trigger(const char* action, const Value& param = {}) {
        game->Played.Services().Resolve<UIActionRegistry>()->TriggerAction(action, param);
        Wait(1);
    }
    UIManager& Ui() { return *game->Played.Services().Resolve<UIManager>(); }
    Ref<Sim::Meta::ScheduledEvent> Harvest() {
        for (const auto& [run, event] : Sim()->EventScheduler()->Events())
            if (event->ProtoReference()->ProtoName() == "apple_harvest") return event;
        return nullptr;
    }
    Ref<AdventurePoint> London() { return Sim()->AdventureManager()->GetAdventures()[0]->AllPoints()[0]; }
    // Taps the same place twice. If the first tap removes the button, the second one hits whatever is below it.
    void TapTwice(const std::string& path) {
        const SceneObject& button = game->Find(path);
        const Vec2 at = LocalToScreen(button, button.Area.Center());
        Engine::Pointer& finger = game->Played.Device().Input;
        for (int32_t tap = 0; tap < 2; ++tap) {
            finger.Press(0, at), Wait(0.05);
            finger.Release(0, at), Wait(0.3);
        }
    }
    template<class Provider> void OpenPopup(const char* panel, const Ref<IIntent>& intent) {
        Ui().StackPanelManager->ActivatePanel(panel, UILayerId::LocalPopupLayer5, {{&TypeOf<Provider>(), intent}});
        Wait(1);
    }
    void OpenCasinoPopup() {
        const auto intent = New<CasinoUnlockIntent>();
        intent->UnlockedAdventurePoints = {London()};
        OpenPopup<CasinoUnlockDataProvider>("CasinoUnlockDialog", intent);
    }
    // Advances the game in large steps, as on a slow phone.
    void Wait(double seconds) {
        for (double left = seconds; left > 0.01; left -= 0.05) game->Frame(0.05);
    }
    void ExpectToReach(const std::string& page) {
        for (int32_t i = 0; i < 50 && CurrentPage(*game) != page; ++i) Wait(0.1);
        Wait(0.5);
        EXPECT_EQ(CurrentPage(*game), page);
    }
};

struct Step {
    const char* name;
    std::function<void()> go;
    const char* end; // what CurrentPage() returns afterwards
};

} // namespace

TEST_F(WaysTest, EveryPageLeadsToTheCasinosAndRooms) {
    Start().Play(4);
    Do(New<DEBUG_DisableFTUECmd>());
    Do(New<DEBUG_GainPlayerLevelCmd>(1));
    HideToasts();
    game->Play(4);
    Do(New<Sim::Meta::Commands::ClaimDailyRewardCmd>());
    Trigger("back_in_town"); // opens popups that would interfere later
    for (int32_t back = 0; back < 3 && CurrentPage(*game) != "Territory: "; ++back) game->Run("back"), Wait(1);
    for (const Ref<AdventurePoint>& casino : Sim()->AdventureManager()->GetAdventures()[0]->AllPoints())
        for (const auto& [proto, room] : casino->ActiveZidorRooms) { // keeps the paytables from opening
            const auto seen = New<Sim::Meta::Commands::SeenRoomUnlockCmd>();
            seen->ZidorRoom = proto;
            seen->AdventurePointRef = casino;
            seen->HasSeenCardSelectRoom = true;
            Do(seen);
        }
    const auto orchard = Sim()->ProtoResolver()->GetByID<ProtoZidorRoom>(ProtoIDGen::FromPath("zidor_rooms.orchard"));
    const auto event = [&] { Trigger("event_show_main_page", EventPopupParam{Harvest(), "roundel"}); };
    const auto cards = [&] {
        Trigger("drevask_strip_select_casino", CameraMoveParam{.Casino = London(), .ZidorRoom = orchard});
    };
    const Step places[] = {
        {"the city", [] {}, "Territory: "},
        {"the quests", [&] { TapTwice(PathInHUD("Foot/Quests/Button")); }, "Quests: "},
        {"the cards", cards, "Territory: PreZidorDialog "},
        {"the quests, from the cards", [&] { cards(), Trigger("enter_quest_state"); }, "Quests: "},
        {"the store", [&] { TapTwice("UI/HUDLayer/MetaHUD/Top/Chips/More"); }, "Territory: StoreDialog "},
        {"the minigames", [&] { TapTwice(PathInHUD("Side/Games")); }, "Territory: MinigameSelectDialog "},
        {"an event's page", event, "Territory: Events/Page "},
        {"a popup", [&] { OpenCasinoPopup(); }, "Territory: CasinoUnlockDialog "},
    };
    const auto expectPath = [&](const Step& place, const Step& goal) {
        SCOPED_TRACE(std::string(place.name) + " → " + goal.name);
        place.go(), ExpectToReach(place.end);
        goal.go(), ExpectToReach(goal.end);
        for (int32_t back = 0; back < 3 && CurrentPage(*game) != "Territory: "; ++back) game->Run("back"), Wait(1);
        EXPECT_EQ(CurrentPage(*game), "Territory: ");
        EXPECT_TRUE(game->Find(PathInHUD("Foot")).IsActive()) << "the lobby's buttons are visible again";
    };
    const auto paris = [&] { FollowLinkTwice(*game, "play_zidor?location=campaign_1_3"); };
    for (const Step& place : places) // a tip explains how to unlock the casino
        expectPath(place, {"a locked casino", paris, "Territory: TapTips/GenericTapTip "});
    Do(New<DEBUG_GainPlayerLevelCmd>(1));
    game->Play(4);
    const char *cCasino = "Territory: PreZidorRoomSelectDialog ", *cRoom = "Territory: PreZidorDialog ";
    const Step goals[] = {
        {"a casino", [&] { FollowLinkTwice(*game, "play_zidor?location=campaign_1_1"); }, cCasino},
        {"a casino with one room", paris, cRoom},
        {"a room", [&] { FollowLinkTwice(*game, "play_zidor?location=campaign_1_1&room=orchard"); }, cRoom},
        {"an event",
         [&] {
             // The dialog would cover the event's page.
             if (IsOpen("UI/LocalPopupLayer5/CasinoUnlockDialog")) game->Run("back"), Wait(1);
             event(), TapTwice(PathInHUD("Foot/Quests/Button"));
         },
         cRoom},
        {"a quest",
         [&] { Trigger("enter_quest_state"), TapTwice("UI/FullScreenOverlayLayer/Quests/List/Rows/Quest/Go"); }, cRoom},
        {"a new casino", [&] { OpenCasinoPopup(), TapTwice("UI/LocalPopupLayer5/CasinoUnlockDialog/Go"); }, cCasino},
        {"a new room",
         [&] {
             const auto intent = New<RoomUnlockIntent>();
             intent->AdventurePoint = London();
             intent->UnlockedZidorRoom = orchard;
             OpenPopup<RoomUnlockDataProvider>("RoomUnlockDialog", intent);
             TapTwice("UI/LocalPopupLayer5/RoomUnlockDialog/Go");
         },
         cCasino},
    };
    for (const Step& place : places)
        for (const Step& goal : goals) expectPath(place, goal);
}

TEST_F(WaysTest, APopupAboveTheQuestsLeadsIntoARound) {
    Start().Play(4);
    Trigger("enter_quest_state");
    Trigger("casino_unlock_dialog_done", London());
    game->Play(3.5);
    FollowLinkTwice(*game, "mail"); // the mailbox opens below the list of rooms, and opening the cards closes it
    game->Tap("UI/LocalPopupLayer3/PreZidorRoomSelectDialog/Rooms");
    game->Play(1);
    game->Tap(cCards);
    game->Play(5);
    EXPECT_EQ(Sim()->Resources()->Chips()->Current(), 4800);
    EXPECT_FALSE(IsOpen("UI/LocalPopupLayer2/MailboxPanel")) << "the mailbox has closed before the round";
}

// A choice takes effect only after the server has responded and all earlier presentations have ended.
TEST_F(WaysTest, AChoiceOfARoomIsIgnoredIfThePlayerHasLeftInTheMeantime) {
    Start().Play(4);
    Do(New<DEBUG_DisableFTUECmd>());
    const auto room = [this](const char* name) {
        return Sim()->ProtoResolver()->GetByID<ProtoZidorRoom>(ProtoIDGen::FromPath(name));
    };
    const auto leaveAfter = [&](const char* action, const Value& param) {
        const TaskCompletionSource<> shown;
        const auto sequencer = game->Played.Services().Resolve<DeferredClient::ISequencer>();
        DeferredClient::ForgetTask(sequencer->SequencePresentation([shown] { return shown.GetTask(); }));
        Trigger(action, param);
        Trigger("enter_quest_state");
        shown.SetResult();
        Wait(2);
        EXPECT_EQ(CurrentPage(*game), "Quests: ") << action;
    };
    leaveAfter("drevask_strip_select_casino",
               CameraMoveParam{.Casino = London(), .ZidorRoom = room("zidor_rooms.london")});
    const auto other = New<RoomSelectedCmd>();
    other->Room = room("zidor_rooms.orchard");
    Do(other);
    Trigger("drevask_strip_select_casino", London());
    ExpectToReach("Territory: PreZidorRoomSelectDialog ");
    leaveAfter("zidor_room_selected", 0);
}

// If the player stayed in the casino, the minigames would cover the next round there, or the lobby's buttons would
// cover the round.
TEST_F(WaysTest, OpeningTheMinigamesLeavesTheCasino) {
    Start().Play(4);
    Do(New<DEBUG_DisableFTUECmd>());
    Do(New<DEBUG_GainPlayerLevelCmd>(5));
    for (const double seconds : {0.2, 3.0}) // while the casino is opening, and after it has opened
        for (const std::string place : {"campaign_1_1", "campaign_1_1&room=london"}) {
            SCOPED_TRACE(Format("{0} after {1} s", place, seconds));
            game->Played.Services().Resolve<IDeepLinks>()->OpenLink("internal://intent/play_zidor?location=" + place,
                                                                    {});
            Wait(seconds);
            Trigger("enter_slots_select");
            ExpectToReach("Territory: MinigameSelectDialog ");
            game->Run("back");
            ExpectToReach("Territory: ");
            EXPECT_TRUE(game->Find(PathInHUD("Foot")).IsActive());
        }
}

TEST_F(WaysTest, NoStarIsCelebratedWhileThePlayerIsOutsideTheStreet) {
    const struct {
        const char* place;
        std::function<void()> leave;
        const char* end;
    } cases[] = {
        {"the minigames", [&] { game->Run("back"); }, "Territory: MinigameSelectDialog RoomUnlockDialog "},
        {"the way to a casino", [&] { FollowLinkTwice(*game, "play_zidor?location=campaign_1_3"); },
         "Territory: RoomUnlockDialog PreZidorDialog PaytableDialog "},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.place);
        Close();
        std::filesystem::remove_all(folder.path + "/player"); // resets the player, so that the star can be won again
        Start().Play(4);
        Do(New<DEBUG_DisableFTUECmd>());
        Do(New<DEBUG_GainPlayerLevelCmd>(5));
        if (each.place == std::string("the minigames")) Trigger("enter_slots_select");
        Trigger("enter_collection_state");
        WinStar();
        each.leave(), Wait(4);
        EXPECT_EQ(CurrentPage(*game), each.end);
        EXPECT_TRUE(game->Find("UI/HUDLayer/MetaHUD/Top").IsActive());
    }
}

TEST_F(WaysTest, ACelebrationDoesntTakeThePlayerBackFromAnotherPage) {
    Start().Play(4);
    Do(New<DEBUG_DisableFTUECmd>());
    const auto london = Sim()->ProtoResolver()->GetByID<ProtoZidorRoom>(ProtoIDGen::FromPath("zidor_rooms.london"));
    const auto leaveDuringCelebration = [&](const char* action, const Value& param, const char* end) {
        Trigger("drevask_strip_show_casino_rank_up", London());
        Trigger(action, param);
        Wait(3);
        EXPECT_EQ(CurrentPage(*game), end);
        EXPECT_TRUE(game->Find("UI/HUDLayer/MetaHUD/Top").IsActive());
        for (int32_t back = 0; back < 3 && CurrentPage(*game) != "Territory: "; ++back) game->Run("back"), Wait(1);
    };
    leaveDuringCelebration("drevask_strip_select_casino", CameraMoveParam{.Casino = London(), .ZidorRoom = london},
                           "Territory: PreZidorDialog ");
    leaveDuringCelebration("enter_slots_select", {}, "Territory: MinigameSelectDialog ");
    leaveDuringCelebration("enter_quest_state", {}, "Quests: ");
}

TEST_F(WaysTest, ACelebrationEndsInTheCasinoOfItsStar) {
    Start().Play(4);
    Do(New<DEBUG_DisableFTUECmd>());
    Do(New<DEBUG_GainPlayerLevelCmd>(5));
    FollowLinkTwice(*game, "play_zidor?location=campaign_1_3");
    Wait(2);
    for (int32_t back = 0; back < 3 && CurrentPage(*game) != "Territory: "; ++back) game->Run("back"), Wait(1);
    Trigger("drevask_strip_show_casino_rank_up", London());
    ExpectToReach("Territory: PreZidorRoomSelectDialog ");
    EXPECT_FALSE(game->Find(PathInHUD("Foot")).IsActive()) << "the lobby's buttons are hidden in the casino";
}

TEST_F(WaysTest, BackLeadsFromTheMinigamesThroughTheQuestsToTheCards) {
    Start().Play(4);
    Do(New<DEBUG_DisableFTUECmd>());
    Do(New<DEBUG_GainPlayerLevelCmd>(5));
    FollowLinkTwice(*game, "play_zidor?location=campaign_1_1&room=london");
    ExpectToReach("Territory: PreZidorDialog ");
    for (const char* action : {"enter_quest_state", "enter_slots_select"}) Trigger(action);
    ExpectToReach("Quests: MinigameSelectDialog ");
    for (const bool isPlaying : {false, true}) {
        SCOPED_TRACE(isPlaying);
        if (isPlaying) game->Tap("UI/LocalPopupLayer2/MinigameSelectDialog/Card/List/Options/Option/Play"), Wait(3);
        game->Played.Services().Resolve<IDeepLinks>()->OpenLink("mail", {}); // as the notice about a new letter does
        ExpectToReach("Quests: MailboxPanel ");
        game->Run("back");
        ExpectToReach("Quests: MinigameSelectDialog ");
        EXPECT_EQ(game->Played.Services().Resolve<QzAudioManager>()->CurrentMusic(), "music_slots_lobby");
    }
    game->Tap("UI/HUDLayer/MetaHUD/Top/Back");
    ExpectToReach("Quests: ");
    game->Run("back");
    ExpectToReach("Territory: PreZidorDialog ");
}

TEST_F(WaysTest, TheCityWorksAfterANoticeHasLedOutOfTheMinigames) {
    Start().Play(4);
    Do(New<DEBUG_DisableFTUECmd>());
    Do(New<DEBUG_GainPlayerLevelCmd>(5));
    const DeferredClient::Testing::LogWatch log(Core::LoggingLevel::Error);
    for (const bool isPlaying : {false, true}) {
        SCOPED_TRACE(isPlaying);
        Trigger("enter_slots_select");
        if (isPlaying) {
            game->Tap("UI/LocalPopupLayer2/MinigameSelectDialog/Card/List/Options/Option/Play");
            ExpectToReach("Territory: MinigameSelectDialog SlotsMinigameDialog ");
        }
        for (const char* action : {"enter_quest_state", "exit_quest_state"}) Trigger(action);
        game->Tap(std::string(cCity) + "/First");
        ExpectToReach("Territory: PreZidorRoomSelectDialog ");
        game->Run("back");
        ExpectToReach("Territory: ");
    }
    EXPECT_THAT(log.Messages(), testing::IsEmpty());
}

TEST_F(WaysTest, TheMinigamesCoverTheQuestsBehindThem) {
    Start().Play(4);
    Do(New<DEBUG_DisableFTUECmd>());
    for (const char* action : {"enter_quest_state", "enter_slots_select"}) Trigger(action);
    game->Tap("UI/FullScreenOverlayLayer/Quests/Achievement");
    const auto quests = Ui().DataProvidingService->GetDataProvider<QuestsDataProvider>();
    EXPECT_EQ(quests->QuestData->CurrentQuestCategory->Name->Value(), "Daily");
}

TEST_F(WaysTest, ALinkOpensAnotherTabOfTheQuests) {
    Start().Play(4);
    Trigger("enter_quest_state");
    FollowLinkTwice(*game, "task?tab=Achievement");
    const auto quests = Ui().DataProvidingService->GetDataProvider<QuestsDataProvider>();
    EXPECT_EQ(quests->QuestData->CurrentQuestCategory->Name->Value(), "Achievement");
}

TEST_F(WaysTest, PopupsOfTheStreetWaitUntilThePlayerReturns) {
    Start().Play(4);
    Do(New<DEBUG_DisableFTUECmd>());
    Do(New<DEBUG_GainPlayerLevelCmd>(1));
    Trigger("back_in_town");
    ExpectToReach("Territory: DailyRewardDialog ");
    FollowLinkTwice(*game, "task");
    ExpectToReach("Quests: ");
    WinStar();
    Trigger("check_for_room_unlock_popup"); // can open on any page
    ExpectToReach("Quests: RoomUnlockDialog ");
    for (const char* end : {"Quests: ", "Territory: PopupDialog ", "Territory: DailyRewardDialog "}) {
        game->Run("back");
        ExpectToReach(end);
    }
}

// An offer counts as closed when it starts to close, but any other popup only after it has closed.
TEST_F(WaysTest, NoFurtherPopupOpensIfAPopupLeadsToAnotherPage) {
    const struct {
        const char* popup;
        std::function<void()> leave;
        const char* end;
    } cases[] = {
        {"RollingOfferPopup", [&] { Trigger("enter_quest_state"); }, "Quests: "},
        {"RollingOfferPopup", [&] { Trigger("drevask_strip_select_casino", London()); },
         "Territory: PreZidorRoomSelectDialog "},
        {"PopupDialog",
         [&] { Trigger("drevask_strip_select_casino", CameraMoveParam{.Casino = London(), .Time = 0.5f}); },
         "Territory: PreZidorRoomSelectDialog "},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(Format("{0} to {1}", each.popup, each.end));
        Close();
        std::filesystem::remove_all(folder.path + "/player"); // resets the player, because the offer only opens once
        Start().Play(4);
        Do(New<DEBUG_DisableFTUECmd>());
        Do(New<DEBUG_GainPlayerLevelCmd>(5));
        Trigger("back_in_town");
        for (const std::string popup :
             {"DailyRewardDialog", "CasinoUnlockDialog", "SlotUnlockDialog", "PopupDialog", "RollingOfferPopup"}) {
            ExpectToReach("Territory: " + popup + " ");
            if (popup == each.popup) break;
            if (popup == "DailyRewardDialog") FollowLinkTwice(*game, "task"); // leaves without claiming the gift
            game->Run("back");
        }
        each.leave(), ExpectToReach(each.end);
    }
}

TEST_F(WaysTest, TappingACloseButtonTwiceOpensNothing) {
    Start().Play(4);
    Do(New<DEBUG_DisableFTUECmd>());
    const std::pair<const char*, const char*> dialogs[] = {
        {"enter_slots_select", "UI/HUDLayer/MetaHUD/Top/Back"},
        {"enter_collection_state", "UI/LocalPopupLayer4/StickerBookDialog/Card/Close"},
    };
    for (const auto& [opens, closeButton] : dialogs) {
        Trigger(opens);
        TapTwice(closeButton);
        ExpectToReach("Territory: ");
    }
    OpenCardDialog();
    // The second press comes while the cards are still closing.
    for (int32_t press = 0; press < 2; ++press) game->Run("back"), Wait(0.1);
    ExpectToReach("Territory: ");
}

TEST_F(WaysTest, TheBackButtonCollectsGifts) {
    Start().Play(4);
    Do(New<DEBUG_DisableFTUECmd>());
    const int32_t chips = Sim()->Resources()->Chips()->Current();
    OpenPopup<DailyRewardDataProvider>("DailyRewardDialog", New<DailyRewardIntent>());
    for (int32_t page = 0; page < 2; ++page) game->Run("back"), Wait(1);
    ExpectToReach("Territory: ");
    EXPECT_GT(Sim()->Resources()->Chips()->Current(), chips);
    OpenPopup<OutOfChipsDataProvider>("OutOfChipsDialog", nullptr);
    game->Run("back");
    ExpectToReach("Territory: ");
}

// Uses ClubsStage, because clubs need the services that it starts.
struct ClubWaysTest : ClubsStage {};

TEST_F(ClubWaysTest, LinksLeadFromTheClubsToRoomsAndMinigames) {
    const std::pair<const char*, const char*> targets[] = {
        {"play_zidor?location=campaign_1_1", "Territory: PreZidorRoomSelectDialog "},
        {"play_zidor?location=campaign_1_3", "Territory: PreZidorDialog "},
        {"play_zidor?location=campaign_1_1&room=orchard", "Territory: PreZidorDialog "},
        {"slots", "Territory: MinigameSelectDialog "},
    };
    for (const auto& [link, end] : targets) {
        Tap(cClubs);
        WaitUntil([&] { return CurrentPage(*game).starts_with("Guild: "); });
        FollowLinkTwice(*game, link);
        WaitUntil([&] { return CurrentPage(*game) == end; });
        for (int32_t back = 0; back < 3 && CurrentPage(*game) != "Territory: "; ++back) game->Run("back"), Play(1);
    }
}

} // namespace Brackwen::Client
