// What players find when they come back to the lobby, after a round and after a break.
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

    void BeginRound() { // with automatic daubs
        Start().Play(3);
        Do(New<DEBUG_GainPlayerLevelCmd>(1)); // the very first round is a different one
        const auto help = New<DEBUG_ActivateGlobalPowerupCmd>();
        help->Powerup =
            Sim()->ProtoResolver()->GetByID<ProtoGlobalPowerup>(HardCodedProtoIDs::GlobalPowerups::AutoDaub);
        help->Time = TimeSpan::FromHours(1);
        Do(help);
        OpenCards();
        game->Tap(cCards);
        game->Play(1);
        game->Tap("UI/LocalPopupLayer3/PowerupRollPanel/Card/Play");
        game->Play(12);
    }
    void LoseRound() { // the program ends in the middle of it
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
    bool IsThere(const std::string& button) {
        const SceneObject* found = game->Find("").Find(button);
        return found && found->IsActive();
    }
    Ref<QuestBase> DaubQuest() {
        for (const auto& [quest, state] : Sim()->QuestManager()->ActiveQuests())
            if (quest->Proto()->ProtoPath().starts_with("quests_daub.")) return quest;
        throw InvalidOperationException("There is no active quest for daubs.");
    }
    void FindChest() { // in the round that has just ended: a sticker and chips
        const auto report = New<Sim::RewardsReport>("", Sim()->EventDispatcher());
        const auto some = [&](const char* resource, int32_t amount) {
            const auto proto = Sim()->ProtoResolver()->GetByID<ProtoIdentifiable>(ProtoIDGen::FromPath(resource));
            return GeneratedLoot{.Type = LootType::Resource, .Proto = proto, .Amount = FixedPointNumber(amount)};
        };
        report->Awards.LootContainers = {{some("resources.sticker_tower", 1), some("resources.stamina", 50)}};
        Sim()->PendingLootContainers = report->Awards.LootContainers;
        Sim()->PendingLootContainers.push_back({some("resources.stamina", 500)}); // from an event that has ended
        game->Played.Services().Resolve<UIActionRegistry>()->TriggerAction("gameplay_state_updated_reward_report",
                                                                           report);
    }
    void Press(const std::string& button) {
        ASSERT_TRUE(IsThere(button)) << button;
        game->Tap(button);
        game->Play(2);
    }
};

} // namespace

TEST_F(ReturnTest, TheNextCardsAreTwoTapsAwayAndNewsWaitInTown) {
    BeginRound();
    Subscriber subscriber; // an earlier round is settled along with this one
    subscriber.SubscribeGlobal(Sim()->EventDispatcher(), [this](const RewardsReportGenerated&) {
        Sim()->Publish(RoundRefundedEvent{"earlier"});
    });
    ASSERT_TRUE(PlayUntil([&] { return IsThere(cNotice); }));
    game->Play(5);
    EXPECT_FALSE(IsOpen("UI/LocalPopupLayer/AwardsDialog"));
    Press(cNotice + "/Card/Buttons/One");
    ASSERT_TRUE(PlayUntil([&] { return IsThere("UI/LocalPopupLayer/AwardsDialog/Continue"); }));
    EXPECT_GT(DaubQuest()->Progress(), 0) << "a round counts for quests";
    game->Play(1);
    FindChest();
    Press("UI/LocalPopupLayer/AwardsDialog/Continue");
    const std::string album = "UI/LocalPopupLayer/PostGameStickerBookDialog/";
    game->Play(5); // the album opens by itself
    EXPECT_EQ(Text(album + "Found/AlsoFound/AwardsItem/Shown/Amount"), "550");
    Press(album + "Foot/Continue");
    game->Play(3);
    EXPECT_TRUE(IsThere(cCards));
    const std::string gift = "UI/LocalPopupLayer5/DailyRewardDialog/";
    const auto lookAt = [&](const char* action) { // before the camera is back in the street
        game->Play(0.2);
        game->Played.Services().Resolve<UIActionRegistry>()->TriggerAction(action);
        game->Play(3);
        EXPECT_FALSE(IsThere(gift)) << action;
    };
    game->Run("back"), game->Play(3); // back to the list of rooms
    game->Run("back"), lookAt("enter_quest_state");
    game->Run("back"), lookAt("show_mailbox");
    game->Run("back"), game->Play(3);
    for (const char* button : {"Box/Next", "Daily/Next", "Summary/Claim"}) Press(gift + button);
    game->Play(3);
    Press("UI/LocalPopupLayer5/PopupDialog/Okay");
}

TEST_F(ReturnTest, BackClosesAMessageThatWasOpenWhenTheRoundBegan) {
    Start().Play(3);
    Do(New<DEBUG_DisableFTUECmd>());
    OpenCards();
    game->Tap(cCards);
    game->Played.Services().Resolve<UIManager>()->StackPanelManager->ActivateGenericMessageBox(
        UILayerId::GlobalPopupLayer, std::string("Network Error"), std::string(), true);
    ASSERT_TRUE(PlayUntil([&] { return IsThere("UI/FullScreenOverlayLayer/ZidorRoomDialog/Top/Exit"); }));
    game->Play(1);
    game->Run("back"), game->Play(1);
    EXPECT_FALSE(IsOpen(cNotice));
}

TEST_F(ReturnTest, APlayerWhoFollowsOnePopupHasTheOthersLater) {
    Start().Play(3);
    Do(New<DEBUG_DisableFTUECmd>());
    Do(New<DEBUG_GainPlayerLevelCmd>(5));
    Start().Play(4);
    Press("UI/LocalPopupLayer5/CasinoUnlockDialog/Go");
    game->Run("back"), game->Play(3); // closes the page about what the room pays
    game->Run("back"), game->Play(3);
    Press("UI/LocalPopupLayer5/SlotUnlockDialog/Go");
    const auto tutorial = game->Played.Services().Resolve<FTUEManager>();
    tutorial->SetExecutingEffect(true);
    Press("UI/HUDLayer/MetaHUD/Top/Back");
    EXPECT_FALSE(IsThere("UI/LocalPopupLayer5/DailyRewardDialog")) << "it would be in the way of a hint";
    tutorial->SetExecutingEffect(false);
    game->Play(3);
    EXPECT_TRUE(IsThere("UI/LocalPopupLayer5/DailyRewardDialog"));
}

// The game has stayed open since the day before.
TEST_F(ReturnTest, NewPlayersHaveTheGiftThatTheirPhonePromisedThem) {
    Start().Play(3);
    Do(New<DEBUG_DisableFTUECmd>());
    game->Clock.Advance(TimeSpan::FromDays(1));
    game->Play(3);
    EXPECT_TRUE(IsThere("UI/LocalPopupLayer5/DailyRewardDialog"));
}

// The store is over the powerups, and something in it leads to another casino.
TEST_F(ReturnTest, PowerupsGoWithTheCardsThatThePlayerLeft) {
    const std::string powerups = "UI/LocalPopupLayer3/PowerupRollPanel", store = "UI/LocalPopupLayer3/StoreDialog";
    Start().Play(3);
    Do(New<DEBUG_GainPlayerLevelCmd>(1));
    OpenCards();
    game->Tap(cCards);
    game->Play(1);
    ASSERT_TRUE(IsOpen(powerups));
    const auto actions = game->Played.Services().Resolve<UIActionRegistry>();
    const auto trigger = [&](const char* action) { actions->TriggerAction(action), game->Play(4); };
    for (const char* roll : {"roll_standard_powerups_bundle", "roll_premium_powerups_bundle"}) trigger(roll);
    trigger("enter_store_state_to_chips");
    game->Run("back"), game->Play(2);
    EXPECT_EQ(Text(powerups + "/Card/Count"), "2 / 2") << "the player has paid for these, and would lose them";
    trigger("enter_store_state_to_chips");
    ASSERT_TRUE(IsOpen(store));
    actions->TriggerAction("close_pre_zidor_room_quickly");
    game->Run("back");
    game->Play(2);
    EXPECT_FALSE(IsOpen(store));
    EXPECT_FALSE(IsOpen(powerups));
}

TEST_F(ReturnTest, APlayerWhoTurnsAwayOnTheWayToARoundPaysNothing) {
    Start().Play(3);
    Do(New<DEBUG_GainPlayerLevelCmd>(1));
    OpenCards();
    game->Tap(cCards);
    game->Play(1);
    const int32_t chips = Sim()->Resources()->Chips()->Current();
    game->Tap("UI/LocalPopupLayer3/PowerupRollPanel/Card/Standard");
    game->Play(2);
    for (const auto& [action, page] : {std::pair("enter_store_state_to_chips", "UI/LocalPopupLayer3/StoreDialog"),
                                       {"enter_quest_state", "UI/FullScreenOverlayLayer/Quests"}}) {
        game->Tap("UI/LocalPopupLayer3/PowerupRollPanel/Card/Play");
        game->Play(0.6); // the powerups are nearly collected
        game->Played.Services().Resolve<UIActionRegistry>()->TriggerAction(action);
        game->Play(5);
        EXPECT_TRUE(IsThere(page));
        EXPECT_EQ(Sim()->Resources()->Chips()->Current(), chips);
        game->Run("back");
        game->Play(1);
    }
}

// The room at the fair closes at midnight.
TEST_F(ReturnTest, APlayerWhoseRoomHasClosedChoosesAnother) {
    Start().Play(3);
    Do(New<DEBUG_DisableFTUECmd>());
    Do(New<DEBUG_GainPlayerLevelCmd>(1));
    const std::string store = "enter_store_state_to_chips", quests = "enter_quest_state";
    // `way` leads to the page on which the player is at midnight.
    for (const auto& [day, way] : {std::pair(6, std::string()), {13, quests}, {20, store}}) {
        Start();
        game->Clock.Advance(TimeSpan::FromDays(day));
        game->Play(4);
        game->Played.Services().Resolve<IDeepLinks>()->OpenLink(
            "internal://intent/play_zidor?location=campaign_1_1&room=fairground", {});
        game->Play(3);
        ASSERT_TRUE(IsThere(cCards));
        if (!way.empty()) game->Played.Services().Resolve<UIActionRegistry>()->TriggerAction(way);
        game->Play(1);
        game->Clock.Advance(TimeSpan::FromDays(1));
        game->Play(2);
        if (way == quests) Press("UI/FullScreenOverlayLayer/Quests/Back");
        if (way == store) {
            ASSERT_TRUE(IsThere("UI/LocalPopupLayer3/StoreDialog"));
            game->Run("back"), game->Play(2);
            Press(cCards);
            Press("UI/LocalPopupLayer3/PowerupRollPanel/Card/Play");
            EXPECT_TRUE(IsThere(cNotice));
        }
        EXPECT_TRUE(IsThere("UI/LocalPopupLayer3/PreZidorRoomSelectDialog")) << way;
        EXPECT_FALSE(IsThere(cCards)) << way;
    }
}

TEST_F(ReturnTest, AQuestThatIsDoneIsToldOf) {
    Start().Play(3);
    Do(New<DEBUG_DisableFTUECmd>()); // news waits until the tutorial is over
    game->Play(5);                   // first, there is a notice about the mail
    Do(New<DEBUG_IncrementQuestProgressCmd>(DaubQuest(), 1000));
    game->Play(1);
    EXPECT_EQ(Text("UI/Toasts/Toast/Card/Message"), "Daub 30 spaces in London");
}

// Unlocks, gifts, events and news come one after another, and each can be closed. The player is told once that an event
// is over, if they knew of it. Events that came and went while the player was away aren't news.
TEST_F(ReturnTest, OneThingComesAfterTheOther) {
    static constexpr const char* cWaysOut[] = {"Box/Next", "Daily/Next", "Streak/Next", "Summary/Claim",
                                               "Later",    "Okay",       "Close",       "Card/Close"};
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
            const auto way = std::ranges::find_if(cWaysOut, [&](const char* path) {
                const SceneObject* button = dialog.Find(path);
                return button && button->IsActive();
            });
            ASSERT_NE(way, std::end(cWaysOut)) << seen.back();
            game->Tap(Format("UI/{0}/{1}/{2}", dialog.Parent()->Name, dialog.Name, *way));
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

TEST_F(ReturnTest, APlayerWhoLosesARoundHasTheBetBack) {
    Start().Play(3);
    Do(New<DEBUG_DisableFTUECmd>()); // the tutorial would hold back everything else
    LoseRound();
    const auto panels = game->Played.Services().Resolve<UIManager>()->StackPanelManager;
    EXPECT_EQ(panels->DisplayedPanels().size(), 1u) << "news waits until the player has read it";
    Press(cNotice + "/Card/Buttons/One");
    EXPECT_TRUE(panels->HasAnyActivePanel());
}

// The tutorial leads new players, and popups would be in its way.
TEST_F(ReturnTest, ANewPlayerHasTheBetBackImmediately) { LoseRound(); }

// The program ends when the round is over, and before the player has been paid.
TEST_F(ReturnTest, ARoundThatBrokeOffIsPaidAtTheNextStart) {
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
    folder.Write(results, ""); // a file, so that no folder can be created there
    ASSERT_TRUE(PlayUntil([&] { return IsThere(cNotice); }));
    EXPECT_EQ(failures->Take().size(), 1u);
    std::filesystem::remove(folder.path + results);
    game->Play(1);
    Press(cNotice + "/Card/Buttons/One");
    EXPECT_TRUE(PlayUntil([&] { return IsThere("UI/LocalPopupLayer/AwardsDialog/Continue"); }));
}

// Everything that the player does before the message appears is lost.
TEST_F(ReturnTest, APlayerHearsSoonThatNothingCanBeStored) {
    Start().Play(3);
    const std::string state = folder.path + "/player/offline_files/offline_game_state.txt", kept = state + "_";
    std::filesystem::rename(state, kept);
    std::filesystem::create_directory(state); // a folder, so that no file can be written there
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
