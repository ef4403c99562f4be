#include "slots/SlotStage.h"
#include "slots/bonus/jackpots/ClassicProgressiveController.h"
#include "slots/bonus/jackpots/NTierProgressiveController.h"
#include "slots/bonus/jackpots/ProgressiveAdapterStrategy.h"
#include "slots/bonus/jackpots/ProgressivePoolCounterView.h"
#include "slots/bonus/jackpots/ProgressiveTicker.h"
#include "slots/bonus/jackpots/ProgressiveWinCelebrationContainer.h"

namespace ZodaDerira2::Testing {
namespace {

struct Pool final : IProgressivePool {
    std::string ProgressivePoolId() const override { return id; }
    Decimal GetCurrentCreditsAmount() const override { return *state.Jackpot; }
    Decimal GetCurrentCreditsAmount(int32_t betTier) const override {
        return state.ResetBaseValueByBetTiers.At(betTier);
    }
    float OffsetMinTimeToUpdate() const override { return 0.13f; }
    std::string id;
    ProgressivePoolStateData state;
};
struct MetaModel final : IProgressivesMetaModel {
    void UpdateProgressiveState(const ProgressivesStateData& state, bool) override {
        for (const auto& [id, pool] : state) {
            if (!pools.Contains(id)) pools.Add(id, New<Pool>());
            pools.At(id)->id = id;
            pools.At(id)->state = pool;
        }
    }
    Ref<IProgressivePool> GetProgressivePoolModel(const std::string& id) const override { return pools.At(id); }
    Dictionary<std::string, Ref<Pool>> pools;
};
// The host of a stage, with jackpots.
struct JackpotHost final : Object, IGameApiContract {
    explicit JackpotHost(Ref<TestHost> host) : host(std::move(host)) {}
    Routine PerformRequest(RequestData request, TextCallback success, TextCallback failure) override {
        return host->PerformRequest(std::move(request), std::move(success), std::move(failure));
    }
    RoutineId GetAssetFromBundle(const Type& type, std::string bundle, std::string path, AssetCallback success,
                                 TextCallback failure) override {
        return host->GetAssetFromBundle(type, bundle, path, success, failure);
    }
    RoutineId GetStringFromFile(std::string bundle, std::string path, TextCallback success,
                                TextCallback failure) override {
        return host->GetStringFromFile(bundle, path, success, failure);
    }
    int64_t GetCurrencyBalance() const override { return host->GetCurrencyBalance(); }
    void ClaimCurrency(int64_t amount) override { host->ClaimCurrency(amount); }
    bool SpendCurrency(int64_t amount, bool canReduceBet) override { return host->SpendCurrency(amount, canReduceBet); }
    Ref<IProgressivesMetaModel> ProgressivesMetaModel() const override { return meta; }
    Ref<TestHost> host;
    Ref<MetaModel> meta = New<MetaModel>();
};

struct JackpotTest : testing::Test {
    JackpotTest()
        : stage(
              R"({"GameData": {"EndpointKey": "Test"}, "Stages": {"Entry": {"States": {"InitState": {"EnterSequence": ["wait Jackpots InitializationComplete"]}},
              "Strategies": {"Jackpots": {"Type": "ProgressiveAdapterStrategy"}}}},
              "Models": {"ModelStrategies": ["CommonModelStrategy", "ProgressiveModelStrategy",
                                             "NTierProgressiveModelStrategy"]}})",
              [](SlotStage& stage) {
                  const std::string common = "_common/zodaderira2/";
                  for (
                      const auto& [path, text] : Dictionary<std::string, std::string>{
                          {common + "Config/classicprogressivesdisplay.json",
                           R"({"ProgressiveGames": [{"ServerGameId": "TEST", "ProgressiveId": "Gold", "ProgressiveType": "Big"}]})"},
                          {common + "Config/bigprogressivestype.json",
                           R"({"LevelsToDisplay": [{"Level": 1, "WinContainerPath": "Small"}, {"Level": 2, "WinContainerPath": "Large"}]})"},
                          {"test/config/testprogressivesdisplay.json",
                           R"({"PoolToLevel": [{"Level": 1, "PoolId": "A"}, {"Level": 2, "PoolId": "B"}, {"Level": 3, "PoolId": "C"}],
                             "ChargeTiersToDisplay": [{"ChargeTier": 1, "BetAnimation": "Low"}, {"ChargeTier": 2, "BetAnimation": "Mid"},
                                                      {"ChargeTier": 3, "BetAnimation": "High"}]})"},
                      })
                      stage.Host->Files.Add(path, text);
                  stage.Host->Replies.Add("test/state", R"({
                        "Common": {"Jackpots3": {"JackpotIDToWinEvents": {"7": {"Balance": 500}, "8": {"Balance": 9000}},
                            "GameJackpots": [{"GameId": "gold", "CatsIfMLP": [[{"JackpotID": 7, "MinFullWager": 100, "Level": 1},
                                {"JackpotID": 8, "MinFullWager": 1000, "Level": 2}, {"JackpotID": 9, "Level": 3}]]}]}},
                        "Progressive": [{"Active": [{"PerReelRowNumbersContainingSymbols": [[], [2, 0]],
                            "OnWin2": [{"Conventional": [{"JackpotWinAmount": 9000, "PossibleWinLevel": [2]}]}]}]}],
                        "ChargeInfoDTO": {"ChargeTiers": [{"MinimumFullWager": 0, "ChargeTier": 1},
                            {"MinimumFullWager": 1000, "ChargeTier": 2}, {"MinimumFullWager": 5000, "ChargeTier": 3}]},
                        "JackpotInfo": {"TierToFullWager": {"0": 500, "1": 1000, "2": 4999, "3": 5000}, "LevelToPerLevel": {
                            "1": {"TierToPerJackpot": {"2": {"Balance": 30}, "0": {"Balance": 10}, "1": {"Balance": 20}}},
                            "2": {"TierToPerJackpot": {"0": {"Balance": 100}}}, "3": {}, "4": {}}},
                        "PossibleGameCentricRelevant": [{"Tier": 1, "LevelToBalanceSeen": {"1": 5, "9": 6}}]})");
              }) {
        stage.Play(0.3);
    }
    void AddHost() { stage.Game().Host = host = New<JackpotHost>(stage.Host); }
    template<class T> T& Build() {
        T& controller = stage.Game().Service<T>();
        stage.Api.StartRoutine(controller.BuildProgressivePools());
        stage.Play(0.3);
        return controller;
    }
    void Bet(int32_t index) {
        BetResponse bet;
        bet._betIndex = index;
        bet._totalBet = 1000;
        stage.Api.DispatchEvent(CoreEvents::CHANGE_WAGER_COMPLETE, bet);
    }
    SlotStage stage;
    Ref<JackpotHost> host;
};

TEST_F(JackpotTest, ClassicLevelsOpenWithTheBet) {
    auto& jackpots = Build<ClassicProgressiveController>();
    EXPECT_TRUE(jackpots.IsProgressiveActive());
    for (const auto& [bet, level] : std::map<int64_t, int32_t>{{99, 0}, {100, 1}, {999, 1}, {1000, 2}, {5000, 2}})
        EXPECT_EQ(jackpots.GetJackpotLevel(bet), level) << bet;
    EXPECT_TRUE(jackpots.GetProgressivePools().empty()); // this host has no jackpots of its own
    Bet(0);
    EXPECT_EQ(jackpots.GetEligibleProgressiveIds(), (std::vector<std::string>{"Gold_1", "Gold_2"}));
    EXPECT_TRUE(jackpots.IsSymbolOnAtIndex(1, 2));
    for (const auto& [reel, row] : {std::pair(1, 0), {0, 0}, {5, 0}, {-1, 2}})
        EXPECT_FALSE(jackpots.IsSymbolOnAtIndex(reel, row));

    AddHost();
    Build<ClassicProgressiveController>();
    EXPECT_EQ(jackpots.GetProgressivePoolsToLevel().At(2)->GetCurrentCreditsAmount(), 9000);
}

TEST_F(JackpotTest, AWinIsToldOnceForEachReply) {
    auto& jackpots = Build<ClassicProgressiveController>();
    ASSERT_TRUE(jackpots.GetJackpotWonOnSpin());
    EXPECT_EQ(jackpots.GetJackpotWonOnSpin()->amount, 9000);
    EXPECT_EQ(jackpots.GetJackpotWonOnSpin()->display.WinContainerPath, "Large");
    jackpots.HandleProgressiveWin();
    stage.Game().Models.Receive(JsonObject(), "test/spin", {}); // says nothing of jackpots
    EXPECT_FALSE(jackpots.GetJackpotWonOnSpin());
}

// A jackpot is the player's once, whatever becomes of its show.
TEST_F(JackpotTest, AWinIsPaidOnce) {
    const std::string bundle = "_tolvanex/_feature/classicprogressives/";
    stage.Call("Jackpots Init");
    stage.Call("Jackpots LoadAssets");
    stage.Call("Jackpots ProcessSpinEnd"); // there is no template for its show
    EXPECT_EQ(stage.Host->Claimed, 9000);
    stage.Call("Jackpots ProcessSpinEnd");
    EXPECT_EQ(stage.Host->Claimed, 9000);

    stage.Host->Templates.Add(
        bundle + "Large",
        stage.Read(
            R"({"name": "Won", "children": [{"name": "Amount", "components": [{"type": "Label"}]}], "components": [
        {"type": "ProgressiveWinCelebrationContainer", "totalCountUpTime": 2}]})"));
    const auto begin = [&] {
        auto& jackpots = stage.Get<Strategies::ProgressiveAdapterStrategy>("Jackpots");
        stage.Game().Models.Receive(JsonValue::Parse(R"({"Progressive": [{"Active": [{"OnWin2": [{"Conventional": [
            {"JackpotWinAmount": 500, "PossibleWinLevel": [2]}]}]}]}]})")
                                        .As<JsonObject>(),
                                    "test/spin", {});
        jackpots.StartRoutine(jackpots.ProcessSpinEnd());
        stage.Play(0.2);
    };
    begin();
    auto* shown = stage.Api.Owner().GetBelow<ProgressiveWinCelebrationContainer>();
    ASSERT_TRUE(shown);
    shown->StartCountup();
    stage.Play(1);
    EXPECT_EQ(stage.Host->Claimed, 9000);
    stage.Play(1.2);
    EXPECT_EQ(stage.Host->Claimed, 9500);
    shown->AnimationEnded();
    stage.Play(0.1);
    EXPECT_FALSE(stage.Api.Owner().GetBelow<ProgressiveWinCelebrationContainer>());
    EXPECT_EQ(stage.Host->Claimed, 9500);

    begin();
    stage.world.Destroy(stage.Api.Owner().GetBelow<ProgressiveWinCelebrationContainer>()->Owner()); // cut short
    stage.Play(0.1);
    EXPECT_EQ(stage.Host->Claimed, 10000);

    stage.Game().Values.Set("ProgressiveWinAmount", int64_t{70}); // how other models tell of one
    for (int32_t times = 0; times < 2; ++times) stage.Call("Jackpots ShowProgressiveWinCelebration");
    EXPECT_EQ(stage.Host->Claimed, 10070);
}

TEST_F(JackpotTest, PoolsFollowTheBet) {
    AddHost();
    auto& jackpots = Build<NTierProgressiveController>();
    ASSERT_EQ(jackpots.GetProgressivePools().size(), 3u);
    EXPECT_EQ(jackpots.GetProgressivePools()[0]->GetCurrentCreditsAmount(), 20); // the last that the reply lists
    std::string heard;
    for (const char* event : {"Low", "Mid", "High"})
        stage.Api.RegisterEvent(event, [&heard, event](const Value&) { heard += event + std::string(" "); });
    stage.Api.RegisterEvent("ProgressiveBetTierChanged", [&](const Value& data) {
        heard += data.As<ProgressivePoolBetTierEventData>().ProgressivePoolId;
    });
    EXPECT_EQ(jackpots.GetEligibleProgressiveIds(), std::vector<std::string>{"Unknown"});
    for (const int32_t bet : {0, 3, 9, 2}) Bet(bet);
    EXPECT_EQ(heard, "Low ABCHigh ABCABCMid ABC");
    EXPECT_EQ(jackpots.GetEligibleProgressiveIds(), (std::vector<std::string>{"A", "B"}));

    stage.Api.DispatchEvent("CollectJackpotWin");
    EXPECT_EQ(host->meta->pools.At("A")->GetCurrentCreditsAmount(1), 5);
}

TEST_F(JackpotTest, CountersShowWhatIsInAPool) {
    SceneObject& object = *stage
                               .Read(R"({"name": "Counter", "components": [{"type": "Label"},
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
    EXPECT_EQ(text, "1,234"); // a look each 0.2 seconds
    stage.Play(0.1);
    EXPECT_EQ(text, "70,000");
    counter.Disable(Decimal::Parse("1234567.6"));
    EXPECT_EQ(text, "1,234,568");
    counter.Disable();
    EXPECT_EQ(text, "");
    counter.Enable();
    EXPECT_EQ(text, "70,000");
}

TEST_F(JackpotTest, ATickerCreepsTowardsItsValue) {
    SceneObject& object = *stage
                               .Read(R"({"name": "Ticker", "components": [{"type": "Label"},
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
}

} // namespace
} // namespace ZodaDerira2::Testing
