// Tests the dialogs and notices that appear when players return to the lobby after a round or a break.
#include "client/fixtures/GameFixture.h"
#include "content/compiler/ProtoIDGen.h"
#include "engine/testing/Pictures.h"
#include "features/tutorial/FTUEManager.h"
#include "game/HardCodedProtoIDs.h"
#include "game/loot/RewardsReport.h"
#include "game/player/PlayerCommands.h"
#include "game/powerups/GlobalPowerups.h"
#include "game/quests/QuestCommands.h"
#include "game/quests/QuestManager.h"
#include "game/resources/ResourceInventory.h"
#include "game/tutorial/TutorialCommands.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "screens/ui/toasts/Toaster.h"
#include "session/Scoreboards.h"
#include "session/offline/OfflineMessages.h"

#include <set>

namespace Brackwen::Client {

namespace {

struct ReturnTest : GameFixture {
    const std::string cNotice = "UI/GlobalPopupLayer/GenericMessageBox";

    void BeginRound() { // starts a round with automatic daubs
        Start().Play(3);
        Do(New<DEBUG_GainPlayerLevelCmd>(1)); // the first round at level 1 is scripted
        const auto help = New<DEBUG_ActivateGlobalPowerupCmd>();
        help->Powerup =
            Sim()->ProtoResolver()->GetByID<ProtoGlobalPowerup>(HardCodedProtoIDs::GlobalPowerups::AutoDaub);
        help->Time = TimeSpan::FromHours(1);
        Do(help);
        OpenCardDialog();
        game->Tap(cCards);
        game->Play(1);
        game->Tap("UI/LocalPopupLayer3/PowerupRollPanel/Card/Play");
        game->Play(12);
    }
    void InterruptRound() { // closes the game during a round, and expects the bet back after the restart
        BeginRound();
        const int32_t chips = Sim()->Resources()->Chips()->Current();
        Start().Play(4);
        EXPECT_EQ(Text(cNotice + "/Card/Title/Text"), "Your bet is back");
        EXPECT_EQ(Sim()->Resources()->Chips()->Current(), chips + 200);
    }
    bool PlayUntil(const std::function<bool()>& isDone) {
        for (int32_t frames = 0; frames < 300 * 60 && !isDone(); ++frames) game->Frame();
        return isDone();
    }
    bool IsShown(const std::string& button) {
        const SceneObject* found = game->Find("").Find(button);
        return found && found->IsActive();
    }
    Ref<QuestBase> DaubQuest() {
        for (const auto& [quest, state] : Sim()->QuestManager()->ActiveQuests())
            if (quest->Proto()->ProtoPath().starts_with("quests_daub.")) return quest;
        throw InvalidOperationException("There is no active quest for daubs.");
    }
    void AddChest() { // adds a chest with a sticker and chips to the last round's rewards
        const auto report = New<Sim::RewardsReport>("", Sim()->EventDispatcher());
        const auto loot = [&](const char* resource, int32_t amount) {
            const auto proto = Sim()->ProtoResolver()->GetByID<ProtoIdentifiable>(ProtoIDGen::FromPath(resource));
            return GeneratedLoot{.Type = LootType::Resource, .Proto = proto, .Amount = FixedPointNumber(amount)};
        };
        report->Awards.LootContainers = {{loot("resources.sticker_tower", 1), loot("resources.stamina", 50)}};
        Sim()->PendingLootContainers = report->Awards.LootContainers;
        Sim()->PendingLootContainers.push_back({loot("resources.stamina", 500)}); // from an event that has ended
        game->Played.Services().Resolve<UIActionRegistry>()->TriggerAction("gameplay_state_updated_reward_report",
                                                                           report);
    }
    void Press(const std::string& button) {
        ASSERT_TRUE(IsShown(button)) << button;
        game->Tap(button);
        game->Play(2);
    }
};

} // namespace

TEST_F(ReturnTest, AfterARoundTheCardsOpenAgainAndNewsWaitInTown) {
    BeginRound();
    Subscriber subscriber; // simulates an earlier round that is settled along with this round
    subscriber.SubscribeGlobal(Sim()->EventDispatcher(), [this](const RewardsReportGenerated&) {
        Sim()->Publish(RoundRefundedEvent{"earlier"});
    });
    ASSERT_TRUE(PlayUntil([&] { return IsShown(cNotice); }));
    game->Play(5);
    EXPECT_FALSE(IsOpen("UI/LocalPopupLayer/AwardsDialog"));
    Press(cNotice + "/Card/Buttons/One");
    ASSERT_TRUE(PlayUntil([&] { return IsShown("UI/LocalPopupLayer/AwardsDialog/Continue"); }));
    EXPECT_GT(DaubQuest()->Progress(), 0) << "the round counts towards quests";
    game->Play(1);
    AddChest();
    Press("UI/LocalPopupLayer/AwardsDialog/Continue");
    const std::string album = "UI/LocalPopupLayer/PostGameStickerBookDialog/";
    game->Play(5); // the sticker book opens automatically
    EXPECT_EQ(Text(album + "Found/AlsoFound/AwardsItem/Shown/Amount"), "550");
    WinStar(); // unlocks a room
    Press(album + "Foot/Continue");
    game->Play(3);
    const std::string powerups = "UI/LocalPopupLayer5/PopupDialog";
    Press(powerups + "/Okay"); // comes first, because the new room's popup can lead to the next draw of powerups
    game->Play(3);
    EXPECT_TRUE(IsOpen("UI/LocalPopupLayer5/RoomUnlockDialog"));
    game->Run("back"), game->Play(3);
    EXPECT_TRUE(IsShown(cCards));
    const std::string gift = "UI/LocalPopupLayer5/DailyRewardDialog/";
    const auto openPage = [&](const char* action) { // opens a page before the camera has returned to the street
        game->Play(0.2);
        game->Played.Services().Resolve<UIActionRegistry>()->TriggerAction(action);
        game->Play(3);
        EXPECT_FALSE(IsShown(gift)) << action;
    };
    game->Run("back"), game->Play(3); // returns to the list of rooms
    game->Run("back"), openPage("enter_quest_state");
    game->Run("back"), openPage("show_mailbox");
    game->Run("back"), game->Play(3);
    for (const char* button : {"Box/Next", "Summary/Claim"}) Press(gift + button);
    game->Play(3);
    EXPECT_FALSE(IsOpen(powerups));
}

TEST_F(ReturnTest, BackClosesAMessageThatWasOpenWhenTheRoundBegan) {
    Start().Play(3);
    Do(New<DEBUG_DisableFTUECmd>());
    OpenCardDialog();
    game->Tap(cCards);
    game->Played.Services().Resolve<UIManager>()->StackPanelManager->ActivateGenericMessageBox(
        UILayerId::GlobalPopupLayer, std::string("Network Error"), std::string(), true);
    ASSERT_TRUE(PlayUntil([&] { return IsShown("UI/FullScreenOverlayLayer/ZidorRoomDialog/Top/Exit"); }));
    game->Play(1);
    game->Run("back"), game->Play(1);
    EXPECT_FALSE(IsOpen(cNotice));
}

TEST_F(ReturnTest, FollowingAPopupPostponesTheOthers) {
    Start().Play(3);
    Do(New<DEBUG_DisableFTUECmd>());
    Do(New<DEBUG_GainPlayerLevelCmd>(5));
    Start().Play(4);
    for (const char* button : {"Box/Next", "Summary/Claim"})
        Press(std::string("UI/LocalPopupLayer5/DailyRewardDialog/") + button);
    Press("UI/LocalPopupLayer5/CasinoUnlockDialog/Go");
    game->Run("back"), game->Play(3); // closes the room's paytable
    game->Run("back"), game->Play(3);
    Press("UI/LocalPopupLayer5/SlotUnlockDialog/Go");
    const auto tutorial = game->Played.Services().Resolve<FTUEManager>();
    tutorial->SetExecutingEffect(true);
    Press("UI/HUDLayer/MetaHUD/Top/Back");
    EXPECT_FALSE(IsShown("UI/LocalPopupLayer5/PopupDialog")) << "the popup waits until the tutorial's hint has ended";
    tutorial->SetExecutingEffect(false);
    game->Play(3);
    EXPECT_TRUE(IsShown("UI/LocalPopupLayer5/PopupDialog"));
}

// The game stays open overnight.
TEST_F(ReturnTest, NewPlayersAreShownTheDailyRewardAtMidnight) {
    Start().Play(3);
    Do(New<DEBUG_DisableFTUECmd>());
    game->Clock.Advance(TimeSpan::FromDays(1));
    game->Play(3);
    EXPECT_TRUE(IsShown("UI/LocalPopupLayer5/DailyRewardDialog"));
}

// On Friday, the fair begins at midnight. Its popup can lead to a round, after which players may close the game.
TEST_F(ReturnTest, TheDailyRewardComesBeforeANewEvent) {
    Start().Play(3);
    Do(New<DEBUG_DisableFTUECmd>());
    Do(New<DEBUG_GainPlayerLevelCmd>(1));
    game->Clock.Advance(TimeSpan::FromDays(4));
    game->Play(3);
    EXPECT_TRUE(IsShown("UI/LocalPopupLayer5/DailyRewardDialog"));
}

// The store covers the powerups when one of its links leads to another casino.
TEST_F(ReturnTest, ThePowerupsCloseWithTheCards) {
    const std::string powerups = "UI/LocalPopupLayer3/PowerupRollPanel", store = "UI/LocalPopupLayer3/StoreDialog";
    Start().Play(3);
    Do(New<DEBUG_GainPlayerLevelCmd>(1));
    OpenCardDialog();
    game->Tap(cCards);
    game->Play(1);
    ASSERT_TRUE(IsOpen(powerups));
    const auto actions = game->Played.Services().Resolve<UIActionRegistry>();
    const auto trigger = [&](const char* action) { actions->TriggerAction(action), game->Play(4); };
    for (const char* roll : {"roll_standard_powerups_bundle", "roll_premium_powerups_bundle"}) trigger(roll);
    trigger("enter_store_state_to_chips");
    game->Run("back"), game->Play(2);
    EXPECT_EQ(Text(powerups + "/Card/Count"), "2 / 2") << "the paid powerups are still there";
    trigger("enter_store_state_to_chips");
    ASSERT_TRUE(IsOpen(store));
    actions->TriggerAction("close_pre_zidor_room_quickly");
    game->Run("back");
    game->Play(2);
    EXPECT_FALSE(IsOpen(store));
    EXPECT_FALSE(IsOpen(powerups));
}

TEST_F(ReturnTest, OpeningAnotherPageBeforeARoundCancelsTheBet) {
    Start().Play(3);
    Do(New<DEBUG_GainPlayerLevelCmd>(1));
    OpenCardDialog();
    game->Tap(cCards);
    game->Play(1);
    const int32_t chips = Sim()->Resources()->Chips()->Current();
    game->Tap("UI/LocalPopupLayer3/PowerupRollPanel/Card/Standard");
    game->Play(2);
    for (const auto& [action, page] : {std::pair("enter_store_state_to_chips", "UI/LocalPopupLayer3/StoreDialog"),
                                       {"enter_quest_state", "UI/FullScreenOverlayLayer/Quests"}}) {
        game->Tap("UI/LocalPopupLayer3/PowerupRollPanel/Card/Play");
        game->Play(0.6); // the animation that collects the powerups has almost ended
        game->Played.Services().Resolve<UIActionRegistry>()->TriggerAction(action);
        game->Play(5);
        EXPECT_TRUE(IsShown(page));
        EXPECT_EQ(Sim()->Resources()->Chips()->Current(), chips);
        game->Run("back");
        game->Play(1);
    }
}

// The fairground room closes at midnight.
TEST_F(ReturnTest, IfTheRoomHasClosedThePlayerReturnsToTheListOfRooms) {
    Start().Play(3);
    Do(New<DEBUG_DisableFTUECmd>());
    Do(New<DEBUG_GainPlayerLevelCmd>(1));
    const std::string store = "enter_store_state_to_chips", quests = "enter_quest_state";
    // `action` opens the page that the player is viewing at midnight. If `action` is empty, the player stays at the
    // cards.
    for (const auto& [day, action] : {std::pair(6, std::string()), {13, quests}, {20, store}}) {
        Start();
        game->Clock.Advance(TimeSpan::FromDays(day));
        game->Play(4);
        game->Played.Services().Resolve<IDeepLinks>()->OpenLink(
            "internal://intent/play_zidor?location=campaign_1_1&room=fairground", {});
        game->Play(3);
        ASSERT_TRUE(IsShown(cCards));
        if (!action.empty()) game->Played.Services().Resolve<UIActionRegistry>()->TriggerAction(action);
        game->Play(1);
        game->Clock.Advance(TimeSpan::FromDays(1));
        game->Play(2);
        if (action == quests) Press("UI/FullScreenOverlayLayer/Quests/Back");
        if (action == store) {
            ASSERT_TRUE(IsShown("UI/LocalPopupLayer3/StoreDialog"));
            game->Run("back"), game->Play(2);
            Press(cCards);
            Press("UI/LocalPopupLayer3/PowerupRollPanel/Card/Play");
            EXPECT_TRUE(IsShown(cNotice));
        }
        EXPECT_TRUE(IsShown("UI/LocalPopupLayer3/PreZidorRoomSelectDialog")) << action;
        EXPECT_FALSE(IsShown(cCards)) << action;
    }
}

TEST_F(ReturnTest, AFinishedQuestIsAnnounced) {
    Start().Play(3);
    Do(New<DEBUG_DisableFTUECmd>()); // notices are postponed until the tutorial has ended
    game->Play(5);                   // the notice about the mail comes first
    Do(New<DEBUG_IncrementQuestProgressCmd>(DaubQuest(), 1000));
    game->Play(1);
    EXPECT_EQ(Text("UI/Toasts/Toast/Card/Message"), "Daub 30 spaces in London");
}

// Unlocks, gifts, events and news are shown one after another, and each dialog can be closed. The end of an event is
// announced once, and only if the player knew about the event. Events that started and ended while the player was away
// aren't announced.
TEST_F(ReturnTest, DialogsAndNoticesAppearOneAfterAnother) {
    static constexpr const char* cClosingButtons[] = {"Box/Next", "Summary/Claim", "Later",
                                                      "Okay",     "Close",         "Card/Close"};
    Start().Play(3);
    Do(New<DEBUG_DisableFTUECmd>());
    Do(New<DEBUG_GainPlayerLevelCmd>(5));
    std::vector<std::string> seen;
    for (const int32_t days : {1, 31}) {
        Start();
        game->Clock.Advance(TimeSpan::FromDays(days));
        game->Play(3);
        const auto panels = game->Played.Services().Resolve<UIManager>()->StackPanelManager;
        while (panels->HasAnyActivePanel()) {
            const auto shown = panels->DisplayedPanels();
            ASSERT_EQ(shown.size(), 1u) << shown.front()->PanelId << " and " << shown.back()->PanelId;
            seen.push_back(shown.front()->PanelId);
            const SceneObject& dialog = shown.front()->Owner();
            const auto closingButton = std::ranges::find_if(cClosingButtons, [&](const char* path) {
                const SceneObject* button = dialog.Find(path);
                return button && button->IsActive();
            });
            ASSERT_NE(closingButton, std::end(cClosingButtons)) << seen.back();
            game->Tap(Format("UI/{0}/{1}/{2}", dialog.Parent()->Name, dialog.Name, *closingButton));
            game->Play(1.5);
        }
    }
    EXPECT_THAT(seen, testing::IsSupersetOf({"CasinoUnlockDialog", "DailyRewardDialog", "MOTDDialog"}));

    std::vector<std::string> notices;
    for (int32_t seconds = 0; seconds < 15; ++seconds) {
        for (const Toaster* toast : game->Find("UI/Toasts").GetAllBelow<Toaster>())
            if (notices.empty() || notices.back() != toast->_titleLabel->_text)
                notices.push_back(toast->_titleLabel->_text);
        game->Play(1);
    }
    EXPECT_EQ(std::set<std::string>(notices.begin(), notices.end()).size(), notices.size())
        << testing::PrintToString(notices);
}

TEST_F(ReturnTest, TheBetOfAnInterruptedRoundIsReturned) {
    Start().Play(3);
    Do(New<DEBUG_DisableFTUECmd>()); // the tutorial would postpone all other dialogs
    InterruptRound();
    const auto panels = game->Played.Services().Resolve<UIManager>()->StackPanelManager;
    EXPECT_EQ(panels->DisplayedPanels().size(), 1u) << "other dialogs wait until the player has read the message";
    Press(cNotice + "/Card/Buttons/One");
    EXPECT_TRUE(panels->HasAnyActivePanel());
}

// The message must appear even during the tutorial, although the tutorial postpones all popups.
TEST_F(ReturnTest, NewPlayersGetTheBetOfAnInterruptedRoundBackToo) { InterruptRound(); }

// The game is closed after the round has ended, but before the player has been paid.
TEST_F(ReturnTest, AnUnpaidRoundIsPaidAtTheNextStart) {
    BeginRound();
    const OfflineMessages messages = OfflineMessages::Of(folder.path + "/player");
    ASSERT_TRUE(PlayUntil([&] { return messages.Count("zidor_game_results:42") > 0; }));
    const int32_t before = Sim()->Resources()->Chips()->Current();
    Start();
    while (!IsInLobby()) game->Frame();
    // The dialog with the winnings waits until the mailbox is closed.
    game->Played.Services().Resolve<UIActionRegistry>()->TriggerAction("show_mailbox");
    game->Play(4);
    EXPECT_GT(Sim()->Resources()->Chips()->Current(), before);
    game->Run("back"), game->Play(2);
    Press("UI/LocalPopupLayer3/ReconnectDialog/Held/Collect");
    EXPECT_FALSE(IsOpen("UI/LocalPopupLayer3/ReconnectDialog"));

    const int32_t won = Sim()->Resources()->Chips()->Current() - before;
    Start().Play(3);
    const auto board = game->Played.Services().Resolve<ScoreboardsClient>()->GetIndividualScoreboard(
        {.ScoreboardName = Sim()->LastSelectedRoom->GetTodayScoreboardName(*Sim()), .AlwaysIncludeEntryId = "42"});
    game->Play(1);
    const std::vector<ScoreboardEntry> rows = board.Result();
    const auto own = std::ranges::find(rows, 42, &ScoreboardEntry::Qzid);
    ASSERT_NE(own, rows.end());
    EXPECT_GT(own->Score, 0);
    EXPECT_LE(own->Score, won);
}

TEST_F(ReturnTest, WinningsWaitUntilTheyCanBeStored) {
    BeginRound();
    const std::string results = "/player/offline_messages/zidor_game_results";
    folder.Write(results, ""); // this file prevents the creation of a folder with the same name
    ASSERT_TRUE(PlayUntil([&] { return IsShown(cNotice); }));
    EXPECT_EQ(failures->Take().size(), 1u);
    std::filesystem::remove(folder.path + results);
    game->Play(1);
    Press(cNotice + "/Card/Buttons/One");
    EXPECT_TRUE(PlayUntil([&] { return IsShown("UI/LocalPopupLayer/AwardsDialog/Continue"); }));
}

// The message must appear soon, because everything that the player does until then is lost.
TEST_F(ReturnTest, ThePlayerIsToldSoonIfTheGameCantBeStored) {
    Start().Play(3);
    const std::string state = folder.path + "/player/offline_files/offline_game_state.txt", kept = state + "_";
    std::filesystem::rename(state, kept);
    std::filesystem::create_directory(state); // this folder prevents the creation of a file with the same name
    Get("gold", 5);
    game->Play(5);
    EXPECT_TRUE(IsOpen(cNotice));
    EXPECT_EQ(failures->Take().size(), 1u);
    std::filesystem::remove(state);
    std::filesystem::rename(kept, state);
    game->Tap(cNotice + "/Card/Buttons/One");
    game->Play(5);
    EXPECT_TRUE(IsInLobby());
}

} // namespace Brackwen::Client
