#include "slots/bonus/JackpotMachine.h"
#include "slots/bonus/jackpots/ClassicProgressiveController.h"
#include "slots/bonus/jackpots/NTierProgressiveController.h"
#include "slots/bonus/jackpots/ProgressiveContainerControllerMulti.h"
#include "slots/bonus/jackpots/ProgressivePoolCounterView.h"
#include "slots/bonus/jackpots/ProgressiveTicker.h"

namespace ZodaDerira2::Testing {
namespace {

struct JackpotTest : testing::Test, JackpotMachine {};

TEST_F(JackpotTest, ClassicJackpotLevelsDependOnTheBet) {
    auto& jackpots = BuildPools<ClassicProgressiveController>();
    EXPECT_TRUE(jackpots.IsProgressiveActive());
    for (const auto& [bet, level] : std::map<int64_t, int32_t>{{99, 0}, {100, 1}, {999, 1}, {1000, 2}, {5000, 2}})
        EXPECT_EQ(jackpots.GetJackpotLevel(bet), level) << bet;
    EXPECT_TRUE(jackpots.GetProgressivePools().empty()); // the host has no pools yet
    SelectBet(0);
    EXPECT_EQ(jackpots.GetEligibleProgressiveIds(), (std::vector<std::string>{"Gold_1", "Gold_2"}));
    EXPECT_TRUE(jackpots.IsSymbolOnAtIndex(1, 2));
    for (const auto& [reel, row] : {std::pair(1, 0), {0, 0}, {5, 0}, {-1, 2}})
        EXPECT_FALSE(jackpots.IsSymbolOnAtIndex(reel, row));

    AddPools();
    BuildPools<ClassicProgressiveController>();
    EXPECT_EQ(jackpots.GetProgressivePoolsToLevel().At(2)->GetCurrentCreditsAmount(), 9000);
}

TEST_F(JackpotTest, AWinIsReportedOnlyForItsReply) {
    auto& jackpots = BuildPools<ClassicProgressiveController>();
    ASSERT_TRUE(jackpots.GetJackpotWonOnSpin());
    EXPECT_EQ(jackpots.GetJackpotWonOnSpin()->amount, 9000);
    EXPECT_EQ(jackpots.GetJackpotWonOnSpin()->display.WinContainerPath, "Large");
    jackpots.HandleProgressiveWin();
    stage.Game().Models.Receive(JsonObject(), "test/spin", {}); // a reply without jackpots
    EXPECT_FALSE(jackpots.GetJackpotWonOnSpin());
}

TEST_F(JackpotTest, PoolsFollowTheBet) {
    AddPools();
    auto& jackpots = BuildPools<NTierProgressiveController>();
    ASSERT_EQ(jackpots.GetProgressivePools().size(), 3u);
    EXPECT_EQ(jackpots.GetProgressivePools()[0]->GetCurrentCreditsAmount(), 20); // the balance listed last in the reply
    std::string events;
    for (const char* event : {"Low", "Mid", "High"})
        stage.Api.RegisterEvent(event, [&events, event](const Value&) { events += event + std::string(" "); });
    stage.Api.RegisterEvent("ProgressiveBetTierChanged", [&](const Value& data) {
        events += data.As<ProgressivePoolBetTierEventData>().ProgressivePoolId;
    });
    EXPECT_EQ(jackpots.GetEligibleProgressiveIds(), std::vector<std::string>{"Unknown"});
    for (const int32_t bet : {0, 3, 9, 2}) SelectBet(bet);
    EXPECT_EQ(events, "Low ABCHigh ABCABCMid ABC");
    EXPECT_EQ(jackpots.GetEligibleProgressiveIds(), (std::vector<std::string>{"A", "B"}));

    stage.Api.DispatchEvent("CollectJackpotWin");
    EXPECT_EQ(pools->pools.At("A")->GetCurrentCreditsAmount(1), 5);
    BuildPools<NTierProgressiveController>(); // the next stage builds the pools again
    EXPECT_EQ(pools->pools.At("A")->GetCurrentCreditsAmount(1), 5);
}

TEST_F(JackpotTest, ThePanelSendsTheActiveReelsOfEachLevel) {
    BuildPools<ClassicProgressiveController>();
    auto& panel =
        *stage
             .ReadTemplate(
                 R"({"name": "Panel", "components": [{"type": "Label"}, {"type": "ProgressiveContainerControllerMulti",
        "ProgressiveTextObjects": [{"Level": 1, "TextObject": ":Label"}],
        "ProgressiveLevelActiveReels": [3, 5], "ProgressiveLevelColors": ["#00ff00", "#ff0000"]}]})")
             ->Instantiate(&stage.Api.Owner())
             ->Get<ProgressiveContainerControllerMulti>();
    panel.Initialize();
    std::string events;
    stage.Api.RegisterEvent(CoreEvents::PROGRESSIVE_TIER_CHANGED, [&](const Value& data) {
        const auto& values = data.As<std::vector<Value>>();
        events += Format("{0}:{1}:{2} ", values[0].As<int32_t>(), values[1].As<int32_t>(), values[2].As<Color>().r);
    });
    for (const int64_t bet : {99, 100, 999, 1000, 5000, 99, 100}) panel.SetBetLevel(bet);
    EXPECT_EQ(events, "1:3:0 2:5:1 1:3:0 ");
    panel.Initialize(); // another stage initializes the panel again, so that its reels receive the level
    for (const int64_t bet : {100, 999}) panel.SetBetLevel(bet);
    EXPECT_EQ(events, "1:3:0 2:5:1 1:3:0 1:3:0 ");
}

TEST_F(JackpotTest, AllStagesShareThePanel) {
    stage.Host->Files["_common/zodaderira2/Config/BigProgressivesType.json"] =
        R"({"Assets": {"ProgressiveContainerPath": "Panel"}})";
    stage.Host->Templates.Add("_tolvanex/_feature/classicprogressives/Panel", stage.ReadTemplate(R"({"name": "Panel",
        "components": [{"type": "ProgressiveContainerControllerMulti"}]})"));
    stage.Call("Jackpots Init");
    for (int32_t i = 0; i < 2; ++i) {
        stage.Call("Jackpots LoadAssets");
        EXPECT_EQ(stage.Api.Owner().GetAllBelow<ProgressiveContainerControllerMulti>().size(), 1u);
    }
}

TEST_F(JackpotTest, CountersShowTheAmountInAPool) {
    SceneObject& object = *stage
                               .ReadTemplate(R"({"name": "Counter", "components": [{"type": "Label"},
        {"type": "ProgressivePoolCounterView"}]})")
                               ->Instantiate(&stage.Api.Owner());
    auto& counter = *object.Get<ProgressivePoolCounterView>();
    const std::string& text = object.Get<Label>()->_text;
    const auto pool = New<Pool>();
    pool->state = {.Jackpot = Decimal(1234), .ResetBaseValueByBetTiers = {{2, Decimal(70000)}}};
    counter.SetPool(pool);
    EXPECT_EQ(text, "1,234");
    counter.BetTier = 2;
    stage.Play(0.15);
    EXPECT_EQ(text, "1,234"); // the counter is updated only every 0.2 seconds
    stage.Play(0.1);
    EXPECT_EQ(text, "70,000");
    counter.Disable(Decimal::Parse("1234567.6"));
    EXPECT_EQ(text, "1,234,568");
    counter.Disable();
    EXPECT_EQ(text, "");
    counter.Enable();
    EXPECT_EQ(text, "70,000");
}

TEST_F(JackpotTest, ATickerRisesSlowlyTowardsItsValue) {
    SceneObject& object = *stage
                               .ReadTemplate(R"({"name": "Ticker", "components": [{"type": "Label"},
        {"type": "ProgressiveTicker", "rollUpTimeOnUpdate": 0.5}]})")
                               ->Instantiate(&stage.Api.Owner());
    auto& ticker = *object.Get<ProgressiveTicker>();
    const auto shown = [&] { return std::stoll(Replace(object.Get<Label>()->_text, ",", "")); };
    ticker.Initialize(1000000, false);
    stage.Play(10);
    EXPECT_NEAR(static_cast<double>(shown()), 951300, 150);
    stage.Api.StartRoutine(ticker.UpdateToNewJackpotValue(2000000));
    stage.Play(0.25);
    EXPECT_NEAR(static_cast<double>(shown()), 1425000, 30000);
    stage.Play(0.5);
    EXPECT_NEAR(static_cast<double>(shown()), 1900000, 200);
    stage.Api.StartRoutine(ticker.UpdateToNewJackpotValue(3000000));
    stage.Play(0.25);
    stage.Api.StartRoutine(ticker.UpdateToNewJackpotValue(2000000)); // replaces the previous target value
    stage.Play(0.5);
    EXPECT_NEAR(static_cast<double>(shown()), 1900000, 200);
    stage.Api.StartRoutine(PendingRoutine::OwnedBy(ticker, ticker.UpdateToNewJackpotValue(4000000))->Take());
    stage.Play(0.25);
    for (const bool isSeen : {false, true}) object.SetActive(isSeen);
    stage.Play(0.5);
    EXPECT_NEAR(static_cast<double>(shown()), 3800000, 400);

    stage.Player(); // adds a screen
    object.Place.position.x = 5000;
    stage.Play(0.2);
    const int64_t before = shown();
    stage.Play(1);
    EXPECT_EQ(shown(), before) << "a ticker mustn't be updated while it is outside the screen";
    object.Place.position.x = 0;
    stage.Play(0.2);
    EXPECT_GT(shown(), before + 200);
}

} // namespace
} // namespace ZodaDerira2::Testing
