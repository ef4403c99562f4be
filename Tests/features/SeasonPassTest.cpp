// Tests the season pass from the first star on a card to the bonus bank.
#include "client/fixtures/GameFixture.h"
#include "content/compiler/ProtoIDGen.h"
#include "engine/device/Preferences.h"
#include "engine/testing/Pictures.h"
#include "features/pass/LastSeasonRewards.h"
#include "features/pass/ZidorPassMainScreenProvider.h"
#include "features/prebingo/PreZidorDataProvider.h"
#include "game/HardCodedProtoIDs.h"
#include "game/loot/LootCommands.h"
#include "game/pass/ZidorPassCommands.h"
#include "game/player/PlayerCommands.h"
#include "game/powerups/GlobalPowerups.h"
#include "game/resources/ResourceInventory.h"
#include "game/tutorial/TutorialCommands.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "session/offline/OfflineCalendar.h"

namespace Brackwen::Client {
namespace {

using enum PassRewardStatus;

constexpr const char* cRoundel = "UI/NavHUDLayer/NavigationHUD/Roundels/Column/Pass/PassRoundel";
constexpr const char* cPass = "UI/LocalPopupLayer4_5/SeasonPassDialog";
constexpr const char* cRows = "UI/LocalPopupLayer4_5/SeasonPassDialog/Body/List/Rows";

struct SeasonPassTest : GameFixture {
    void StartInLobby(int32_t level, int32_t points) {
        Start().Play(4);
        Do(New<DEBUG_GainPlayerLevelCmd>(level - 1));
        if (points > 0) Get("pass_point", points);
        game->Play(4);
    }
    void OpenPass() {
        game->Tap(std::string(cRoundel) + "/Disc/Open");
        game->Play(2);
    }
    void Tap(const std::string& path) {
        game->Tap(cRows + path);
        game->Play(2);
    }
    int32_t Chips() { return Sim()->Resources()->Chips()->Current(); }
    int32_t Diamonds() { return Sim()->Resources()->At(HardCodedProtoIDs::Resources::Diamonds)->Current(); }
    Ref<ZidorPassManager> Pass() { return game->Played.Services().Resolve<ZidorPassManager>(); }
};

} // namespace

TEST_F(SeasonPassTest, ItUnlocksAtLevel3) {
    StartInLobby(1, 0);
    EXPECT_FALSE(IsOpen(cRoundel));
    Do(New<DEBUG_GainPlayerLevelCmd>(1));
    game->Play(1);
    EXPECT_TRUE(game->Find(std::string(cRoundel) + "/Locked").IsActive());
    const auto panels = game->Played.Services().Resolve<BrackwenStackPanelManager>();
    game->Tap(std::string(cRoundel) + "/Locked");
    game->Play(1);
    EXPECT_TRUE(panels->IsTapTipActive());
    game->Play(8);
    EXPECT_FALSE(panels->HasAnyActivePanel()) << "the tip disappears automatically";
    Do(New<DEBUG_GainPlayerLevelCmd>(1));
    game->Play(1);
    EXPECT_FALSE(game->Find(std::string(cRoundel) + "/Locked").IsActive());
    EXPECT_TRUE(game->Find(std::string(cRoundel) + "/News").IsActive());
    game->Play(3);
    EXPECT_FALSE(game->Find(std::string(cRoundel) + "/News").IsActive());

    OpenCardDialog();
    const auto pointsOnTwoCards = [this] {
        const auto cards =
            game->Played.Services().Resolve<UIManager>()->DataProvidingService->GetDataProvider<PreZidorDataProvider>();
        return cards->CardSelection->CardSelectionOptions->At<CardSelectionOptionModel>(1)->PassPointAmount->Value();
    };
    EXPECT_EQ(pointsOnTwoCards(), 12);
    // The next season begins while the dialog is open.
    game->Clock.Advance(DateTime({2026, 1, 31, 23, 59}, DateTimeKind::Utc) - game->Clock.UtcNow());
    game->Play(5); // loyalty points arrive, and would also update the cards
    game->Clock.Advance(TimeSpan::FromMinutes(1));
    game->Play(1);
    EXPECT_EQ(pointsOnTwoCards(), 12);
}

// The level that unlocks the pass also unlocks Paris. The popup about Paris would cover the news.
TEST_F(SeasonPassTest, NewsWaitUntilPopupsAreClosed) {
    StartInLobby(2, 0);
    Do(New<DEBUG_DisableFTUECmd>());
    OpenCardDialog();
    Do(New<DEBUG_GainPlayerLevelCmd>(1));
    game->Played.Services().Resolve<UIActionRegistry>()->TriggerAction("back_in_town"); // triggered after a round
    game->Played.Services().Resolve<ToasterManager>()->QueueToaster({.title = "Quest done!"});
    for (int32_t page = 0; page < 2; ++page) game->Run("back"), game->Play(0.1);
    const auto isAnnounced = [&] { return game->Find(std::string(cRoundel) + "/News").IsActive(); };
    const auto hasNotice = [&] { return IsOpen("UI/Toasts/Toast"); };
    const auto panels = game->Played.Services().Resolve<BrackwenStackPanelManager>();
    for (int32_t i = 0; i < 50 && !IsOpen("UI/LocalPopupLayer5/CasinoUnlockDialog"); ++i) {
        ASSERT_FALSE(isAnnounced() || hasNotice()) << i;
        game->Play(0.1);
    }
    for (int32_t i = 0; i < 20 && panels->HasAnyActivePanel(); ++i) game->Run("back"), game->Play(1.5);
    EXPECT_TRUE(isAnnounced());
    EXPECT_TRUE(hasNotice());

    panels->ActivateComingSoonMessage();
    game->Play(1);
    EXPECT_FALSE(isAnnounced());
    EXPECT_FALSE(hasNotice()) << "notices wait until the dialog is closed";
    game->Run("back");
    game->Play(1);
    EXPECT_TRUE(isAnnounced()) << "the news reappears, because it wasn't visible for long enough";
    OpenPass();
    game->Run("back");
    game->Play(1);
    EXPECT_FALSE(isAnnounced()) << "the news disappears once the player has opened the pass";
}

TEST_F(SeasonPassTest, EachGiftIsGivenOnce) {
    StartInLobby(3, 30);
    HideToasts();
    EXPECT_TRUE(game->Find(std::string(cRoundel) + "/Pip").IsActive());
    OpenPass();
    EXPECT_TRUE(LooksLike(Engine::InProject("Tests/pictures/season-pass.png"), game->Picture()));
    const int32_t before = Chips();
    Tap("/MileStones/MileStone/Free/Shown/Ready/Now/Claim");
    EXPECT_EQ(Chips(), before + 2000);
    EXPECT_FALSE(Pass()->CheckIfHaveClaimableReward());

    Start().Play(4);
    EXPECT_EQ(Pass()->StatusOf(0, false), Claimed);
    const auto again = New<ClaimZidorPassMileStoneRewardCmd>();
    again->EventID = Pass()->EventId();
    Do(again);
    again->TierIndex = 1; // the player hasn't reached this tier yet
    Do(again);
    EXPECT_EQ(Chips(), before + 2000);

    // Testers can reset claimed rewards.
    const auto session = game->Played.Services().Resolve<MetaSessionProvider>()->Session();
    DeferredClient::ForgetTask(session->RequestCheatResetMileStone(Pass()->EventId(), 0));
    DeferredClient::ForgetTask(Pass()->FetchZidorUserProgressData());
    game->Play(1);
    EXPECT_EQ(Pass()->StatusOf(0, false), Claimable);
    again->TierIndex = 0;
    Do(again);
    EXPECT_EQ(Chips(), before + 4000);
}

// On a slow phone, a frame takes longer than the 0.1 s between two flying rewards.
TEST_F(SeasonPassTest, TheHUDCountsAllRewardsOnASlowPhone) {
    constexpr const char* cAmount = "UI/HUDLayer/MetaHUD/Top/Chips/Amount";
    StartInLobby(3, 30);
    OpenPass();
    game->Tap(std::string(cRows) + "/MileStones/MileStone/Free/Shown/Ready/Now/Claim");
    for (int32_t frame = 0; frame < 40; ++frame) game->Frame(0.15);
    EXPECT_EQ(Text(cAmount), Format("{0:N0}", Chips()));
}

// The player reaches three milestones, claims one of them, and returns in the next season.
TEST_F(SeasonPassTest, UnclaimedRewardsAreOfferedInTheNextSeason) {
    constexpr const char* cGifts = "UI/LocalPopupLayer6/LastSeason";
    StartInLobby(3, 30);
    OpenPass();
    Tap("/MileStones/MileStone/Free/Shown/Ready/Now/Claim");
    Get("pass_point", 100);
    Do(New<DEBUG_DisableFTUECmd>()); // the tutorial would postpone all popups
    for (const bool hasGifts : {true, false}) {
        Start().Clock.Advance(TimeSpan::FromDays(31));
        game->Play(5);
        EXPECT_EQ(Sim()->ZidorPass()->PassPoints(), 0);
        ASSERT_EQ(IsOpen(cGifts), hasGifts);
        if (!hasGifts) break;
        const auto preferences = game->Played.Services().Resolve<Engine::Preferences>();
        EXPECT_NE(preferences->GetText(EnginePrefsDrivenConfig::HasSeenNewSeasonTooltip), Pass()->EventId())
            << "the tooltip waits until the popups are closed";
        EXPECT_EQ(Text(std::string(cGifts) + "/Items/All/Item/Amount"), "2,000");
        game->Tap(std::string(cGifts) + "/Collect");
        game->Play(3);
        EXPECT_FALSE(IsOpen(cGifts));
    }
}

// The server responds to each claim separately. The player may be in a round when the last response arrives.
TEST_F(SeasonPassTest, UnclaimedRewardsDontInterruptARound) {
    StartInLobby(3, 30);
    Start().Clock.Advance(TimeSpan::FromDays(31));
    game->Play(5);
    const auto gifts = New<LastSeasonRewards>(MetaServices(game->Played.Services()), Pass());
    DeferredClient::ForgetTask(gifts->Check());
    game->Play(1);
    ASSERT_TRUE(gifts->HasRewards());
    bool isInRound = true;
    DeferredClient::ForgetTask(gifts->Show([&] { return isInRound; }));
    for (const bool isBack : {false, true}) {
        isInRound = !isBack;
        game->Play(2);
        EXPECT_EQ(IsOpen("UI/LocalPopupLayer6/LastSeason"), isBack);
    }
}

TEST_F(SeasonPassTest, TheGoldenPassAndTheBonusBankPayTheirRewards) {
    StartInLobby(3, 30);
    OpenPass();
    game->Tap(std::string(cPass) + "/Body/Golden");
    game->Play(1);
    EXPECT_TRUE(IsOpen("UI/GlobalPopupLayer/GenericMessageBox")) << "a message says that there is no store";
    game->Run("back");
    game->Play(1);

    const int32_t diamonds = Diamonds();
    const Placement& amount = game->Find(std::string(cRows) + "/MileStones/MileStone/Golden/Shown/Count").Place;
    EXPECT_EQ(amount.position.y, 0);
    Get("golden_pass", 1);
    EXPECT_GT(amount.position.y, 0) << "the amount makes room for the button";
    Tap("/MileStones/MileStone/Golden/Shown/Ready/Now/Claim");
    EXPECT_EQ(Diamonds(), diamonds + 10);

    // The bar fills up to the bank after the last milestone while the page is open.
    Get("pass_point", 5400);
    game->Play(12);
    const int32_t before = Chips();
    for (int32_t i = 0; i < 2; ++i) Tap("/Bank/Card/Claim");
    EXPECT_FALSE(game->Find(std::string(cRows) + "/Bank/Card/Claim").IsActive());
    EXPECT_EQ(Chips(), before + 5000 + 5500) << "the bank pays for 200 and 220 of the 430 points";
    EXPECT_EQ(Pass()->CurrentBonusTier().ToString(), "10/242");
    game->Tap(std::string(cPass) + "/Body/Close");
    game->Play(1);
    EXPECT_FALSE(IsOpen(cPass));

    OpenPass();
    const auto ui = game->Played.Services().Resolve<UIManager>();
    const auto screen = ui->DataProvidingService->GetDataProvider<ZidorPassMainScreenProvider>();
    const ArrayModel& cells = *screen->ZidorPassMainProgressCells;
    EXPECT_TRUE(cells.At<ZidorPassMainProgressCellModel>(cells.Count() - 1)->MilestoneCompleted->Value())
        << "the bar doesn't fill again when the pass is reopened";
}

TEST_F(SeasonPassTest, APrizeBoxOpensBeforeThePassCloses) {
    constexpr const char* cRewards = "UI/CelebrationLayer/SimpleRewardsDialog";
    StartInLobby(3, 330);
    OpenPass();
    const auto ui = game->Played.Services().Resolve<UIManager>();
    const auto screen = ui->DataProvidingService->GetDataProvider<ZidorPassMainScreenProvider>();
    const auto fifth = screen->ZidorPassMainProgressCells->At<ZidorPassMainProgressCellModel>(4);
    const Value gift = ActionParams{Value(Ref<ModelBase>(fifth->NormalReward))};
    ui->UIActionRegistry->TriggerAction("preview_zidor_pass_loot_normal",
                                        ActionParams{Value(Ref<ModelBase>(fifth->MileStoneIndex))});
    game->Play(1);
    EXPECT_TRUE(IsOpen("UI/LocalPopupLayer6/GenericLootPreviewDialog")) << "the prize box has a preview";
    game->Run("back");
    game->Play(1);

    ui->UIActionRegistry->TriggerAction("claim_normal_pass_reward", gift);
    game->Play(2);
    ASSERT_TRUE(IsOpen(cRewards));
    ui->UIActionRegistry->TriggerAction("close_zidor_pass");
    game->Tap(std::string(cRewards) + "/Collect");
    game->Play(3);
    EXPECT_TRUE(IsOpen(cPass));
    EXPECT_TRUE(fifth->NormalReward->Claimed->Value());
    ui->UIActionRegistry->TriggerAction("click_info_pass_button");
    game->Play(1);
    game->Run("back");
    game->Play(1);
    ui->UIActionRegistry->TriggerAction("on_golden_pass_purchase_complete");
    game->Play(1);
    game->Run("back");
    game->Play(1);
    ui->UIActionRegistry->TriggerAction("close_zidor_pass");
    game->Play(1);
    EXPECT_FALSE(IsOpen(cPass));
}

TEST_F(SeasonPassTest, RoundsEarnPassPoints) {
    StartInLobby(3, 0);
    const auto boost = New<DEBUG_ActivateGlobalPowerupCmd>(); // enables automatic daubs
    boost->Powerup = Sim()->ProtoResolver()->GetByID<ProtoGlobalPowerup>(HardCodedProtoIDs::GlobalPowerups::AutoDaub);
    boost->Time = TimeSpan::FromHours(1);
    Do(boost);
    OpenCardDialog();
    game->Tap(cCards);
    game->Play(1);
    game->Tap("UI/LocalPopupLayer3/PowerupRollPanel/Card/Play");
    game->Play(1);
    game->Tap("UI/GlobalPopupLayer/PowerupsReinforcementPopup/Card/Play"); // starts without drawing powerups
    for (int32_t i = 0; i < 300 && !IsOpen("UI/LocalPopupLayer/AwardsDialog"); ++i) game->Play(1);
    EXPECT_GT(Pass()->CurrentMileStone().Points, 0);
}

TEST(OfflineCalendarTest, SeasonsFollowEachOtherWithoutAGap) {
    const JsonValue times = OfflineCalendar(DateTime({2026, 12, 23, 5}, DateTimeKind::Utc))[0]["times"];
    const auto& seasons = times.As<JsonArray>();
    EXPECT_EQ(seasons[0]["id"], "season_2026_12");
    EXPECT_EQ(seasons[1]["id"], "season_2027_01");
    EXPECT_EQ(seasons[0]["end"], seasons[1]["start"]);
    EXPECT_EQ(seasons[1]["end"], DateTime({2027, 2}, DateTimeKind::Utc).ToUnixMilliseconds());
}

// If two events with reward bars ran at the same time, they would fill each other's bars.
TEST(OfflineCalendarTest, EventsWithABarOfRewardsNeverOverlap) {
    for (int32_t day = 0; const char* expected : {"", "tour", "tour", "tour", "fair", "fair", "fair"}) {
        // The first day is a Monday.
        const DateTime now = DateTime({2026, 1, 5, 3}, DateTimeKind::Utc) + TimeSpan::FromDays(day++);
        std::string active;
        for (const JsonValue& event : OfflineCalendar(now))
            for (const JsonValue& run : event["times"].As<JsonArray>()) {
                const std::string name = event["event"].As<std::string>();
                const bool hasBar = name.ends_with("_tour") || name.ends_with("_fair");
                const int64_t time = now.ToUnixMilliseconds();
                if (hasBar && run["start"].As<int64_t>() <= time && time < run["end"].As<int64_t>())
                    active += name.substr(name.size() - 4);
            }
        EXPECT_EQ(active, expected) << day;
    }
}

} // namespace Brackwen::Client
