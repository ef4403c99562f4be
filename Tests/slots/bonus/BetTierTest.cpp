#include "slots/SlotStage.h"
#include "slots/bonus/boost/BetTierController.h"
#include "slots/bonus/boost/BetTierHelpers.h"

namespace ZodaDerira2::Testing {
namespace {

using namespace Strategies;

struct BetTierTest : testing::Test {
    static std::string Reply(const char* tiers) {
        return std::string(R"({"CostDescription": {"CostToPlay": 100}, "ValidPaylineWagers": [1, 2, 5, 10, 20, 50],
                               "BetBoostTierInfos": )") +
               tiers + "}";
    }
    static std::unique_ptr<SlotStage> Start(const std::string& reply) {
        return std::make_unique<SlotStage>(
            R"({"GameData": {"EndpointKey": "Test", "ShouldUseCostDescription": true}, "Models": {"ModelStrategies": [
                "CostDescriptionModelStrategy CostDescription", "SpinMetaDataModelStrategy", "BoostTierModelStrategy"]},
                "Stages": {"Entry": {"States": {"InitState": {}}, "Strategies": {
                    "Tier": {"Type": "BetTierWritableModelHelper"},
                    "Keep": {"Type": "BetTierExtractor", "Strategies": {"BetTierWritableModel": "Tier"}},
                    "Won": {"Type": "BoostedFreeSpinsWritableModelHelper"},
                    "WonTier": {"Type": "FreeSpinsBetTierWritableModelHelper",
                                "Strategies": {"BoostedFreeSpinsWritableModel": "Won"}}}}}})",
            [&](SlotStage& stage) {
                stage.Host->Replies.Add("test/state", reply);
                stage.Host->Balance = 2600;
            });
    }
    static std::vector<float> ProgressOf(const SlotStage& stage) {
        std::vector<float> all;
        for (const auto& bet : stage.Game().Service<BetTierController>().Progress()) all.push_back(bet._progress);
        return all;
    }
};

TEST_F(BetTierTest, TheTierFollowsTheBet) {
    const auto stage = Start(Reply(R"([{"Tier": 3, "MinTotalWager": 5000, "Description": "x_Gold"},
        {"Tier": 1, "MinTotalWager": 100, "Description": "None"}, {"Tier": 2, "MinTotalWager": 1400, "Description": "x_Wild"}])"));
    std::string events;
    stage->Api.RegisterEvent(CoreEvents::BETBOOSTER_ONCURRENTTIERCHANGED, [&](const Value& tier) {
        events += tier.IsEmpty() ? "none; " : "tier " + std::to_string(tier.As<BetTierInfo>()._tierId) + "; ";
    });
    stage->Api.RegisterEvent(CoreEvents::BETBOOSTER_ONCURRENTBETCHANGED,
                             [&](const Value& progress) { events += Format("{0}; ", progress.As<float>()); });
    stage->Play(0.3);
    const auto& tiers = stage->Game().Service<BetTierController>();
    EXPECT_TRUE(tiers.HasBetBoost());
    EXPECT_EQ(tiers.Tiers().at(1)._minBet, 1000); // 1400 isn't a valid bet, so the next lower one is used
    EXPECT_EQ(ProgressOf(*stage), (std::vector<float>{0, 1 / 3.0f, 2 / 3.0f, 1, 1.5f, 3}));
    EXPECT_EQ(stage->Get<BetTierWritableModelHelper>("Tier").GetBetTierId(), 1);
    // BetTierExtractor requests the tier before the first reply arrives, so the first event contains no tier.
    EXPECT_EQ(events, "none; tier 1; ");

    events.clear();
    for (const int64_t bet : {1000, 500, 5000}) stage->Api.DispatchEvent(CoreEvents::CHANGE_WAGER, bet);
    EXPECT_EQ(events, "1; tier 0; 0.6666667; tier 2; 3; ");

    stage->Game().Values.Set("BaseGameBoostedFreeSpins", BoostedFreeSpinsInfo{8, 4, 2});
    EXPECT_EQ(stage->Get<BetTierWritableModelHelper>("WonTier").GetBetTierId(), 1);
}

// Tiers without individual minimum bets start at the bets with the indexes 0, 3, 7 and 12. This machine has only six
// bets, so its last two tiers start at the highest bet.
TEST_F(BetTierTest, TiersWithoutBetsBeginAtFixedIndexes) {
    const auto stage =
        Start(Reply(R"([{"Tier": 1, "Description": "None"}, {"Tier": 2, "MinTotalWager": 100, "Description": "a"},
        {"Tier": 3, "MinTotalWager": 100, "Description": "b"}, {"Tier": 7, "MinTotalWager": 100, "Description": "c"}])"));
    stage->Play(0.3);
    std::vector<int64_t> minBets;
    for (const BetTierInfo& tier : stage->Game().Service<BetTierController>().Tiers()) minBets.push_back(tier._minBet);
    EXPECT_EQ(minBets, (std::vector<int64_t>{100, 1000, 5000, 5000}));
    EXPECT_EQ(ProgressOf(*stage), (std::vector<float>{0, 1 / 3.0f, 2 / 3.0f, 1, 1.5f, 7}));
}

TEST(BoostTierArtTest, ObjectsEventsAndMessagesDependOnTheTier) {
    SlotStage stage(
        R"({"Stages": {"Entry": {"States": {"InitState": {}}, "Strategies": {
        "Emblems": {"Type": "BoostTierToObjectToggleStrategy", "Tags": {"SceneObjects": ["Gold", "Gem"]}},
        "Steps": {"Type": "BetTierAnimationStrategy", "MetaData": {"AnimationNameList": ["Low", "", "High"]}},
        "Tier": {"Type": "BetTierWritableModelHelper"}, "Won": {"Type": "BoostedFreeSpinsWritableModelHelper"},
        "WonTier": {"Type": "FreeSpinsBetTierWritableModelHelper", "Strategies": {"BoostedFreeSpinsWritableModel": "Won"}},
        "Texts": {"Type": "SceneObjectListStrategy", "Tags": {"SceneObjects": "Text"}},
        "Rate": {"Type": "BoostedFreeSpinsBetTierMessage", "MetaData": {"ShowTime": 1}, "Strategies": {"FreeSpinsMessage": "Texts",
                 "BaseGameBetTierWritableModel": "Tier", "FreeSpinsBetTierWritableModel": "WonTier"}}}}}})",
        [](SlotStage& prepared) {
            for (const char* name : {"Gold", "Gem", "Text"})
                prepared
                    .ReadTemplate(
                        Format(R"({{"name": "{0}", "components": [{{"type": "TagComponent", "Tag": "{0}"}}]}})", name))
                    ->Instantiate(prepared.Host->Templates.At("_common/zodaderira2/Prefabs/GameRoot").Get());
        });
    stage.Play(0.3);
    const auto shown = [&] {
        std::string all;
        for (const char* name : {"Gold", "Gem", "Text"})
            if (stage.View().Owner().Find(name)->IsActive()) all += std::string(name) + " ";
        return all;
    };
    const std::pair<int32_t, const char*> cEmblems[] = {
        {1, "Gold Gem Text "}, {3, "Gem Text "}, {2, "Gold Text "}, {9, "Text "}};
    for (const auto& [tier, emblems] : cEmblems) {
        stage.Game().Values.Set("CurrentBoostTier", tier);
        stage.Call("Emblems ActivateBoostTierSceneObject");
        EXPECT_EQ(shown(), emblems) << tier;
    }
    std::string events;
    for (const std::string event : {"Low", "High"})
        stage.Api.RegisterEvent(event, [&, event](const Value&) { events += event; });
    for (const int32_t betIndex : {2, 1, 5, 0}) {
        BetResponse bet;
        bet._betIndex = betIndex;
        stage.Api.DispatchEvent(CoreEvents::CHANGE_WAGER_COMPLETE, bet);
    }
    EXPECT_EQ(events, "HighLow");
    EXPECT_LT(stage.Call("Rate Enable"), 0.1); // shows no message, because the free spins have the same tier as the bet
    EXPECT_EQ(shown(), "");
    stage.Game().Values.Set("BaseGameBoostedFreeSpins", BoostedFreeSpinsInfo{8, 4, 2});
    EXPECT_GT(stage.Call("Rate Enable"), 0.9);
}

} // namespace
} // namespace ZodaDerira2::Testing
