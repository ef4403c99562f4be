// Players get from any page of the lobby to any other, even if they tap each button twice.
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

std::string Where(ScriptedGame& game) { // "Quests: ", and the dialogs that are open
    std::string where =
        TextOf(game.Played.Client().State().ActiveNavState().As<MetaGameState>()->CurrentSubstate()) + ": ";
    for (const auto* panel : game.Played.Services().Resolve<UIManager>()->StackPanelManager->DisplayedPanels())
        where += panel->PanelId + " ";
    return where;
}

void Follow(ScriptedGame& game, const std::string& link) {
    for (int32_t tap = 0; tap < 2; ++tap) {
        game.Played.Services().Resolve<IDeepLinks>()->OpenLink("internal://intent/" + link, {});
        game.Play(0.2);
    }
}

struct WaysTest : GameFixture {
    // The path of a button of the lobby. On an event's page, the page's own button covers the one for the quests.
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
    // If the button is gone after the first tap, whatever is below it gets the second.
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
    // In large steps, as on a slow phone.
    void Wait(double seconds) {
        for (double left = seconds; left > 0.01; left -= 0.05) game->Frame(0.05);
    }
    void ExpectToReach(const std::string& where) {
        for (int32_t i = 0; i < 50 && Where(*game) != where; ++i) Wait(0.1);
        Wait(0.5);
        EXPECT_EQ(Where(*game), where);
    }
};

struct Step {
    const char* name;
    std::function<void()> go;
    const char* end; // what Where() returns afterwards
};

} // namespace

TEST_F(WaysTest, PlayersAreLedFromAnywhereToWhereTheyCanPlay) {
    Start().Play(4);
    Do(New<DEBUG_DisableFTUECmd>());
    Do(New<DEBUG_GainPlayerLevelCmd>(1));
    HideNews();
    game->Play(4);
    Do(New<Sim::Meta::Commands::ClaimDailyRewardCmd>());
    Trigger("back_in_town"); // opens the popups that would get in the way later
    for (int32_t back = 0; back < 3 && Where(*game) != "Territory: "; ++back) game->Run("back"), Wait(1);
    for (const Ref<AdventurePoint>& casino : Sim()->AdventureManager()->GetAdventures()[0]->AllPoints())
        for (const auto& [proto, room] : casino->ActiveZidorRooms) { // the player knows what each pays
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
    const auto lead = [&](const Step& place, const Step& goal) {
        SCOPED_TRACE(std::string(place.name) + " → " + goal.name);
        place.go(), ExpectToReach(place.end);
        goal.go(), ExpectToReach(goal.end);
        for (int32_t back = 0; back < 3 && Where(*game) != "Territory: "; ++back) game->Run("back"), Wait(1);
        EXPECT_EQ(Where(*game), "Territory: ");
        EXPECT_TRUE(game->Find(PathInHUD("Foot")).IsActive()) << "the player can go on from there";
    };
    const auto paris = [&] { Follow(*game, "play_zidor?location=campaign_1_3"); };
    for (const Step& place : places) // the player is told what is missing
        lead(place, {"a locked casino", paris, "Territory: TapTips/GenericTapTip "});
    Do(New<DEBUG_GainPlayerLevelCmd>(1));
    game->Play(4);
    const char *cCasino = "Territory: PreZidorRoomSelectDialog ", *cRoom = "Territory: PreZidorDialog ";
    const Step goals[] = {
        {"a casino", [&] { Follow(*game, "play_zidor?location=campaign_1_1"); }, cCasino},
        {"a casino with one room", paris, cRoom},
        {"a room", [&] { Follow(*game, "play_zidor?location=campaign_1_1&room=orchard"); }, cRoom},
        {"an event",
         [&] {
             if (IsOpen("UI/LocalPopupLayer5/CasinoUnlockDialog")) game->Run("back"), Wait(1); // it covers the page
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
        for (const Step& goal : goals) lead(place, goal);
}

TEST_F(WaysTest, FromTheQuestsAPopupLeadsIntoARound) {
    Start().Play(4);
    Trigger("enter_quest_state");
    Trigger("casino_unlock_dialog_done", London());
    game->Play(3.5);
    Follow(*game, "mail"); // the mailbox opens below the rooms, and the cards close it
    game->Tap("UI/LocalPopupLayer3/PreZidorRoomSelectDialog/Rooms");
    game->Play(1);
    game->Tap(cCards);
    game->Play(5);
    EXPECT_EQ(Sim()->Resources()->Chips()->Current(), 4800);
    EXPECT_FALSE(IsOpen("UI/LocalPopupLayer2/MailboxPanel")) << "it would cover the round";
}

// A choice takes effect only when the server has answered, and everything else has been shown.
TEST_F(WaysTest, APlayerWhoHasGoneOnIsntTakenToARoom) {
    Start().Play(4);
    Do(New<DEBUG_DisableFTUECmd>());
    const auto room = [this](const char* name) {
        return Sim()->ProtoResolver()->GetByID<ProtoZidorRoom>(ProtoIDGen::FromPath(name));
    };
    const auto goOn = [&](const char* action, const Value& param) {
        const TaskCompletionSource<> shown;
        const auto sequencer = game->Played.Services().Resolve<DeferredClient::ISequencer>();
        DeferredClient::ForgetTask(sequencer->SequencePresentation([shown] { return shown.GetTask(); }));
        Trigger(action, param);
        Trigger("enter_quest_state");
        shown.SetResult();
        Wait(2);
        EXPECT_EQ(Where(*game), "Quests: ") << action;
    };
    goOn("drevask_strip_select_casino", CameraMoveParam{.Casino = London(), .ZidorRoom = room("zidor_rooms.london")});
    const auto other = New<RoomSelectedCmd>();
    other->Room = room("zidor_rooms.orchard");
    Do(other);
    Trigger("drevask_strip_select_casino", London());
    ExpectToReach("Territory: PreZidorRoomSelectDialog ");
    goOn("zidor_room_selected", 0);
}

// If the player stayed in the casino, the minigames would cover the next round there, or leave the lobby's buttons over
// it.
TEST_F(WaysTest, TheMinigamesLeadOutOfACasino) {
    Start().Play(4);
    Do(New<DEBUG_DisableFTUECmd>());
    Do(New<DEBUG_GainPlayerLevelCmd>(5));
    for (const double seconds : {0.2, 3.0}) // on the way, and there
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

TEST_F(WaysTest, AStarIsntCelebratedInAStreetThatThePlayerDoesntSee) {
    const struct {
        const char* place;
        std::function<void()> leave;
        const char* end;
    } ways[] = {
        {"the minigames", [&] { game->Run("back"); }, "Territory: MinigameSelectDialog RoomUnlockDialog "},
        {"the way to a casino", [&] { Follow(*game, "play_zidor?location=campaign_1_3"); },
         "Territory: RoomUnlockDialog PreZidorDialog PaytableDialog "},
    };
    for (const auto& way : ways) {
        SCOPED_TRACE(way.place);
        Close();
        std::filesystem::remove_all(folder.path + "/player"); // the star is won again
        Start().Play(4);
        Do(New<DEBUG_DisableFTUECmd>());
        Do(New<DEBUG_GainPlayerLevelCmd>(5));
        if (way.place == std::string("the minigames")) Trigger("enter_slots_select");
        Trigger("enter_collection_state");
        WinStar();
        way.leave(), Wait(4);
        EXPECT_EQ(Where(*game), way.end);
        EXPECT_TRUE(game->Find("UI/HUDLayer/MetaHUD/Top").IsActive());
    }
}

TEST_F(WaysTest, APlayerWhoHasGoneOnIsntTakenBackByACelebration) {
    Start().Play(4);
    Do(New<DEBUG_DisableFTUECmd>());
    const auto london = Sim()->ProtoResolver()->GetByID<ProtoZidorRoom>(ProtoIDGen::FromPath("zidor_rooms.london"));
    const auto goOn = [&](const char* action, const Value& param, const char* end) {
        Trigger("drevask_strip_show_casino_rank_up", London());
        Trigger(action, param);
        Wait(3);
        EXPECT_EQ(Where(*game), end);
        EXPECT_TRUE(game->Find("UI/HUDLayer/MetaHUD/Top").IsActive());
        for (int32_t back = 0; back < 3 && Where(*game) != "Territory: "; ++back) game->Run("back"), Wait(1);
    };
    goOn("drevask_strip_select_casino", CameraMoveParam{.Casino = London(), .ZidorRoom = london},
         "Territory: PreZidorDialog ");
    goOn("enter_slots_select", {}, "Territory: MinigameSelectDialog ");
    goOn("enter_quest_state", {}, "Quests: ");
}

TEST_F(WaysTest, ACelebrationEndsInTheCasinoOfItsStar) {
    Start().Play(4);
    Do(New<DEBUG_DisableFTUECmd>());
    Do(New<DEBUG_GainPlayerLevelCmd>(5));
    Follow(*game, "play_zidor?location=campaign_1_3");
    Wait(2);
    for (int32_t back = 0; back < 3 && Where(*game) != "Territory: "; ++back) game->Run("back"), Wait(1);
    Trigger("drevask_strip_show_casino_rank_up", London());
    ExpectToReach("Territory: PreZidorRoomSelectDialog ");
    EXPECT_FALSE(game->Find(PathInHUD("Foot")).IsActive()) << "it would stay over the next round";
}

TEST_F(WaysTest, FromTheMinigamesTheWayLeadsBackToTheCards) {
    Start().Play(4);
    Do(New<DEBUG_DisableFTUECmd>());
    Do(New<DEBUG_GainPlayerLevelCmd>(5));
    Follow(*game, "play_zidor?location=campaign_1_1&room=london");
    ExpectToReach("Territory: PreZidorDialog ");
    for (const char* action : {"enter_quest_state", "enter_slots_select"}) Trigger(action);
    ExpectToReach("Quests: MinigameSelectDialog ");
    for (const bool isPlaying : {false, true}) {
        SCOPED_TRACE(isPlaying);
        if (isPlaying) game->Tap("UI/LocalPopupLayer2/MinigameSelectDialog/Card/List/Options/Option/Play"), Wait(3);
        game->Played.Services().Resolve<IDeepLinks>()->OpenLink("mail", {}); // as the notice of a new letter does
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

TEST_F(WaysTest, APlayerWhoFollowsANoticeFromTheMinigamesFindsTheCityAgain) {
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

TEST_F(WaysTest, ALinkTurnsToAnotherPageOfTheQuests) {
    Start().Play(4);
    Trigger("enter_quest_state");
    Follow(*game, "task?tab=Achievement");
    const auto quests = Ui().DataProvidingService->GetDataProvider<QuestsDataProvider>();
    EXPECT_EQ(quests->QuestData->CurrentQuestCategory->Name->Value(), "Achievement");
}

TEST_F(WaysTest, PopupsOfTheStreetWaitThereForAPlayerWhoFollowsALink) {
    Start().Play(4);
    Do(New<DEBUG_DisableFTUECmd>());
    Do(New<DEBUG_GainPlayerLevelCmd>(1));
    Trigger("back_in_town");
    ExpectToReach("Territory: DailyRewardDialog ");
    Follow(*game, "task");
    ExpectToReach("Quests: ");
    WinStar();
    Trigger("check_for_room_unlock_popup"); // this popup belongs to no page
    ExpectToReach("Quests: RoomUnlockDialog ");
    for (const char* end : {"Quests: ", "Territory: PopupDialog ", "Territory: DailyRewardDialog "}) {
        game->Run("back");
        ExpectToReach(end);
    }
}

// An offer counts as closed as soon as it begins to close, any other popup only when it has closed.
TEST_F(WaysTest, NoPopupFollowsAnotherToANewPlace) {
    const struct {
        const char* popup;
        std::function<void()> leave;
        const char* end;
    } ways[] = {
        {"RollingOfferPopup", [&] { Trigger("enter_quest_state"); }, "Quests: "},
        {"RollingOfferPopup", [&] { Trigger("drevask_strip_select_casino", London()); },
         "Territory: PreZidorRoomSelectDialog "},
        {"PopupDialog",
         [&] { Trigger("drevask_strip_select_casino", CameraMoveParam{.Casino = London(), .Time = 0.5f}); },
         "Territory: PreZidorRoomSelectDialog "},
    };
    for (const auto& way : ways) {
        SCOPED_TRACE(Format("{0} to {1}", way.popup, way.end));
        Close();
        std::filesystem::remove_all(folder.path + "/player"); // the offer only opens once
        Start().Play(4);
        Do(New<DEBUG_DisableFTUECmd>());
        Do(New<DEBUG_GainPlayerLevelCmd>(5));
        Trigger("back_in_town");
        for (const std::string popup :
             {"CasinoUnlockDialog", "SlotUnlockDialog", "DailyRewardDialog", "PopupDialog", "RollingOfferPopup"}) {
            ExpectToReach("Territory: " + popup + " ");
            if (popup == way.popup) break;
            if (popup == "DailyRewardDialog") Follow(*game, "task"); // the gift can still be taken later
            game->Run("back");
        }
        way.leave(), ExpectToReach(way.end);
    }
}

TEST_F(WaysTest, AWayOutThatIsTappedTwiceOpensNothing) {
    Start().Play(4);
    Do(New<DEBUG_DisableFTUECmd>());
    const std::pair<const char*, const char*> dialogs[] = {
        {"enter_slots_select", "UI/HUDLayer/MetaHUD/Top/Back"},
        {"enter_collection_state", "UI/LocalPopupLayer4/StickerBookDialog/Card/Close"},
    };
    for (const auto& [opens, wayOut] : dialogs) {
        Trigger(opens);
        TapTwice(wayOut);
        ExpectToReach("Territory: ");
    }
    OpenCards();
    for (int32_t press = 0; press < 2; ++press) game->Run("back"), Wait(0.1); // the cards are still closing
    ExpectToReach("Territory: ");
}

TEST_F(WaysTest, TheBackButtonTakesGifts) {
    Start().Play(4);
    Do(New<DEBUG_DisableFTUECmd>());
    const int32_t chips = Sim()->Resources()->Chips()->Current();
    OpenPopup<DailyRewardDataProvider>("DailyRewardDialog", New<DailyRewardIntent>());
    for (int32_t page = 0; page < 3; ++page) game->Run("back"), Wait(1);
    ExpectToReach("Territory: ");
    EXPECT_GT(Sim()->Resources()->Chips()->Current(), chips);
    OpenPopup<OutOfChipsDataProvider>("OutOfChipsDialog", nullptr);
    game->Run("back");
    ExpectToReach("Territory: ");
}

// Clubs need the services, which ClubsStage starts.
struct ClubWaysTest : ClubsStage {};

TEST_F(ClubWaysTest, PlayersAreLedFromTheClubsToWhereTheyCanPlay) {
    const std::pair<const char*, const char*> ways[] = {
        {"play_zidor?location=campaign_1_1", "Territory: PreZidorRoomSelectDialog "},
        {"play_zidor?location=campaign_1_3", "Territory: PreZidorDialog "},
        {"play_zidor?location=campaign_1_1&room=orchard", "Territory: PreZidorDialog "},
        {"slots", "Territory: MinigameSelectDialog "},
    };
    for (const auto& [link, end] : ways) {
        Tap(cClubs);
        Reach([&] { return Where(*game).starts_with("Guild: "); });
        Follow(*game, link);
        Reach([&] { return Where(*game) == end; });
        for (int32_t back = 0; back < 3 && Where(*game) != "Territory: "; ++back) game->Run("back"), Play(1);
    }
}

} // namespace Brackwen::Client
