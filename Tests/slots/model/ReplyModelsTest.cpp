#include "slots/model/CommonModel.h"
#include "slots/model/FreeSpinModels.h"
#include "slots/model/JackpotModels.h"
#include "slots/model/SymbolModels.h"
#include "slots/model/SymbolValueModels.h"
#include "slots/model/WagerController.h"
#include "slots/reels/ReelMachine.h"

namespace ZodaDerira2::Testing {
namespace {

using namespace ModelStrategies;

struct ReplyModelsTest : testing::Test {
    ReplyModelsTest() { machine.Play(0.3); }
    void Receive(const char* reply) {
        game.Models.Receive(JsonValue::Parse(reply).As<JsonObject>(), "spin", DateTime());
    }
    template<class T> T Get(const char* key) const { return game.Values.Get<T>(key, T()); }

    ReelMachine machine;
    SlotGame& game = machine.Game();
};

// The reply has the same format as the replies to the shipped machines.
TEST_F(ReplyModelsTest, RepliesToTheGamesMachinesAreRead) {
    game.Models.Configure(
        {.ModelStrategies = {"SpinModelStrategy", "PaylineModelStrategy", "SubsymbolSpinModelStrategy",
                             "CurrentMultiplierModelStrategy", "CommonModelStrategy",
                             "NTierProgressiveWinModelStrategy ReelSpinEvents"},
         .Overrides = {"SpinModelStrategy TotalPayout TotalWin"}});
    Receive(R"({"ReelIndex": [3, 0, 7], "ReelsBySymbolIndex": [[4, 8, 4], [2, 10, 4], [3, 10, 7]],
                "SubSymbols": [[-1, 0, -1], [2, -1, -1], [-1, -1, -1]], "PLW": [0, 500, 3],
                "ReelSpinEvents": [{"PossibleJackpotStrike": [{"Level": 2, "WinAmount": 5000, "SymbolTriggerValue": 9}]}],
                "WinThresholds": ["BIG"], "CurrentMultiplier": 2, "TotalWin": 5500, "DiamondWin": 0,
                "PossibleWildOverlay": [null],
                "Common": {"Balances": {"Credits": 100, "Premium": 5, "Deltas": [
                    {"Amount": -20, "CurrencyType": "Credits", "Reason": "ReelSpin"}]}}})");
    EXPECT_EQ(game.Models.Get<SpinModelStrategy>()->ReelsBySymbolIndex.at(1), (Numbers{2, 10, 4}));
    EXPECT_EQ(game.Models.Get<SubsymbolSpinModelStrategy>()->SubSymbols.at(1).at(0), 2);
    EXPECT_EQ(game.Models.Get<NTierProgressiveWinModelStrategy>()->WinAmount, 5000);
    EXPECT_EQ(Get<int32_t>("WinMultiplier"), 2);
    const auto balances = game.Models.Get<CommonModelStrategy>()->Common->Balances;
    EXPECT_EQ(balances->Credits, Decimal(100));
    EXPECT_EQ(balances->Deltas.at(0).CurrencyType, DeltaCurrencyType::Credits);
}

TEST_F(ReplyModelsTest, FreeSpinsAreCounted) {
    game.Models.Configure({.ModelStrategies = {"FreeSpinStateModelStrategy F", "BoostedFreeSpinStateModelStrategy B",
                                               "RespinModelStrategy R", "FreeSpinStageCountModelStrategy S"}});
    Receive(
        R"({"F": {"NumFreeSpins": 10}, "R": {"NumRespins": 3, "RequiredWager": 25}, "S": {"PerStageCounts": [5, 5]}})");
    EXPECT_EQ(Get<int32_t>("FreeSpinsAwarded"), 10);
    EXPECT_EQ(Get<int32_t>("RespinsAwarded"), 3);
    EXPECT_EQ(game.Service<WagerController>().GetTotalWager(), 20);
    Receive(R"({"F": {"NumRemainingFreeSpins": 9, "OriginalTotalFreeSpins": [10], "RequiredWager": 500,
                      "EffectiveSideWager": 50}, "S": {"LatestCount": [3], "PerStageCounts": [5, 5]}})");
    EXPECT_EQ(Get<int32_t>("FreeSpinsTotal"), 19);
    EXPECT_EQ(Get<int32_t>("FreeSpinsProcessed"), 1);
    EXPECT_EQ(Get<int64_t>("FreeSpinsRequiredWager"), 550);
    EXPECT_EQ(Get<int32_t>("RespinsAwarded"), 0);
    EXPECT_EQ(Get<int32_t>("AccumulatorTotalCount"), 13);
    Receive(R"({"B": {"NumRemainingFreeSpins": 12, "NumFreeSpinsFromStandard": 8, "NumFreeSpinsFromBoost": 4,
                      "BoostTier": 2}})");
    EXPECT_EQ(Get<int32_t>("FreeSpinsTotal"), 8);
    EXPECT_EQ(Get<BoostedFreeSpinsInfo>("BaseGameBoostedFreeSpins"), (BoostedFreeSpinsInfo{8, 4, 2}));
}

TEST_F(ReplyModelsTest, SymbolRemapsLocksAndMultipliersAreRead) {
    game.Models.Configure({.ModelStrategies = {"SpinMetaDataModelStrategy", "SymbolRemapsToWildModelStrategy",
                                               "OverlayModelStrategy", "MultipliersStruckModelStrategy",
                                               "ReelColumnLockModelStrategy", "SymbolMultiplierModelStrategy"}});
    game.Values.Set("SymbolRemaps", "of another type");
    Receive(R"({"SymbolsAtIndexPosition": ["A", "Wild", "B"], "SymbolIDAsWild": 2, "CurrentSymbolsAsWild": [5],
                "PerReelPossibleCoinLocksPossibleMultiplier": [[], [[3]], [[]], null], "CenterReelHorseLockRows": [0, 2],
                "MultipliersStruck": [2], "PossibleColumnLocks": [[], [4], [], [2, 7]],
                "PossibleMultipliers": [[[3, 1, 2], [5]]]})");
    EXPECT_EQ((Get<Dictionary<int32_t, int32_t>>("SymbolRemaps")), (Dictionary<int32_t, int32_t>{{2, 1}, {5, 1}}));
    const auto overlay = game.Models.Get<OverlayModelStrategy>()->processedOverlay;
    ASSERT_EQ(overlay.ExpandingSymbolOverlay.size(), 2u);
    EXPECT_EQ(overlay.ExpandingSymbolOverlay[0].mulitplier, 3);
    EXPECT_EQ(overlay.ExpandingSymbolOverlay[1].reel, 2);
    EXPECT_EQ(overlay.ExpandingSymbolReelsEnabled.ToString(), "110");
    EXPECT_EQ(overlay.StickySymbolOverlay.at(0).lockRows, (Numbers{0, 2}));
    EXPECT_EQ(Get<int32_t>("WinMultiplier"), 3);
    const auto locks = game.Models.Get<ReelColumnLockModelStrategy>();
    EXPECT_EQ(locks->GetOverlayReels(), (Numbers{1, 3}));
    EXPECT_EQ(locks->GetOverlayReels(Numbers{0, 3}), (Numbers{3}));
    EXPECT_EQ(locks->GetOverlayReelIndexMultiplier(3, 1), 7);
    EXPECT_EQ(locks->GetOverlayReelIndexMultiplier(7, 0), 0);
    const auto multipliers = game.Models.Get<SymbolMultiplierModelStrategy>()->processedMultipliers;
    EXPECT_EQ(multipliers.at(0).RowIndex, 2);
    EXPECT_FALSE(multipliers.at(1).Multiplier);
}

TEST_F(ReplyModelsTest, JackpotWinsSendEventsAndUpdateBalances) {
    std::string wins;
    machine.Api.RegisterEvent("NTierJackpotWin", [&](const Value& data) {
        for (const int64_t part : data.As<std::vector<int64_t>>()) wins += std::to_string(part) + " ";
        // The event may start a state whose strategies add models while the reply is still being read.
        for (int i = 0; i < 9; ++i) game.Models.AddModel("ProgressiveModelStrategy", "", wins + std::to_string(i));
    });
    game.Models.Configure({.ModelStrategies = {"NTierProgressiveModelStrategy N", "NTierProgressiveWinModelStrategy",
                                               "GameCentricProgressiveJackpotModelStrategy J",
                                               "GameCentricPossibleProgressiveWinModelStrategy",
                                               "QuorrixEndGameSymbolValueModelStrategy _ SymbolValueModelStrategy"}});
    Receive(R"({"N": {"TierThresholds": [1, 2], "BetLevelsToProgressiveTiers": [[1]]},
                "PossibleJackpotStrike": [{"Level": 2, "WinAmount": 5000}, {"Level": 3, "WinAmount": 900}],
                "J": {"TierToPerJackpot": {"1": {"Balance": 70.5}, "2": {"Balance": 10}}}})");
    Receive(R"({"N": {"JackpotInfo": {"TierToFullWager": {"1": 200}}},
                "PossibleProgressive": [{"Tier": 2, "WinAmount": 1234.9, "BalanceAfter": 5}],
                "OnEndWin": [{"WinBalanceTotal": 12500.75, "ReelRowAndLevelWinBalancesOrDirectChips":
                              [[[2, 1], [1, 100000], []], [[0, 0], [], [500]]]}]})");
    EXPECT_EQ(wins, "2 5000 1 100000 ");
    const auto progressive = game.Models.Get<NTierProgressiveModelStrategy>("NTierProgressiveModelStrategy");
    EXPECT_EQ(progressive->TierThresholds, (std::vector<int32_t>{1, 2}));
    EXPECT_TRUE(progressive->BetLevelsToProgressiveTiers.empty());
    EXPECT_EQ((Get<Dictionary<int32_t, Decimal>>("GameCentricProgressiveBalances").At(2)), Decimal(5));
    EXPECT_EQ(Get<int64_t>("ProgressiveWinAmount"), 1234);
    EXPECT_EQ(Get<int64_t>("TotalPayout"), 12500);
    const auto values = game.Models.Get<SymbolValueModelStrategy>();
    ASSERT_TRUE(values->Find(0, 0));
    EXPECT_EQ(values->Find(0, 0)->PotentialChips, (std::vector<int64_t>{500}));
}

TEST_F(ReplyModelsTest, BetsAreDerivedFromCostsAndTiers) {
    std::vector<BetTierInfo> tiers;
    machine.Api.RegisterEvent(CoreEvents::BETBOOSTER_SETTIERS,
                              [&](const Value& data) { tiers = data.As<std::vector<BetTierInfo>>(); });
    game.Models.Configure({.ModelStrategies = {"CostDescriptionModelStrategy CostDescription", "BoostTierModelStrategy",
                                               "ChargeTierModelStrategy"}});
    Receive(R"({"CostDescription": {"CostToPlay": 30, "PaylineCount": 30}, "ChargeInfoDTO": {"AvailableFullWagers": [
                {"FullWager": 100}, {"FullWager": 200}]}, "BetBoostTierInfos": [{"Tier": 1, "MinTotalWager": 50,
                "Description": "KEY_More wilds"}]})");
    auto& wagers = game.Service<WagerController>();
    game.Configuration.GameData.ShouldUseCostDescription = true;
    wagers.ResetAllBets();
    EXPECT_EQ(wagers.GetMaxBet()._totalBet, 150);
    game.Configuration.GameData.ApplyChargeTiersToWagers = true;
    wagers.ResetAllBets();
    EXPECT_EQ(wagers.GetMaxBet()._totalBet, 200);
    ASSERT_EQ(tiers.size(), 1u);
    EXPECT_EQ(tiers[0]._minBet, 50);
    EXPECT_EQ(Get<Words>("TierDescriptions"), (Words{"More wilds"}));
}

} // namespace
} // namespace ZodaDerira2::Testing
