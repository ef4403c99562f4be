#pragma once
// A slot machine with classic and N-tier jackpots. Its host has no jackpot pools until the test adds them.
//
//     struct MyTest : testing::Test, JackpotMachine {};
//     stage.Call("Jackpots ProcessSpinEnd");               // the machine's first reply reports a win of 9000
//     AddPools();                                          // adds the jackpot pools to the host
//     auto& jackpots = BuildPools<NTierProgressiveController>();
#include "slots/SlotStage.h"
#include "slots/bonus/jackpots/IProgressivesMetaModel.h"
#include "slots/model/WagerController.h"

#include <gtest/gtest.h>

namespace ZodaDerira2::Testing {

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

struct JackpotMachine {
    JackpotMachine()
        : stage(
              R"({"GameData": {"EndpointKey": "Test"}, "Stages": {"Entry": {"States": {"InitState": {"EnterSequence": ["wait Jackpots InitializationComplete"]}},
              "Strategies": {"Jackpots": {"Type": "ProgressiveAdapterStrategy"}}}},
              "Models": {"ModelStrategies": ["CommonModelStrategy", "ProgressiveModelStrategy",
                                             "NTierProgressiveModelStrategy"]}})",
              [](SlotStage& prepared) {
                  const std::string common = "_common/zodaderira2/";
                  for (
                      const auto& [path, text] : Dictionary<std::string, std::string>{
                          {common + "Config/ClassicProgressivesDisplay.json",
                           R"({"ProgressiveGames": [{"ServerGameId": "TEST", "ProgressiveId": "Gold", "ProgressiveType": "Big"}]})"},
                          {common + "Config/BigProgressivesType.json",
                           R"({"LevelsToDisplay": [{"Level": 1, "WinContainerPath": "Small"}, {"Level": 2, "WinContainerPath": "Large"}]})"},
                          {"test/Config/testProgressivesDisplay.json",
                           R"({"PoolToLevel": [{"Level": 1, "PoolId": "A"}, {"Level": 2, "PoolId": "B"}, {"Level": 3, "PoolId": "C"}],
                             "ChargeTiersToDisplay": [{"ChargeTier": 1, "BetAnimation": "Low"}, {"ChargeTier": 2, "BetAnimation": "Mid"},
                                                      {"ChargeTier": 3, "BetAnimation": "High"}]})"},
                      })
                      prepared.Host->Files.Add(path, text);
                  prepared.Host->Replies.Add("test/state", R"({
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
    void AddPools() { stage.Host->Jackpots = pools = New<MetaModel>(); }
    template<class T> T& BuildPools() {
        T& controller = stage.Game().Service<T>();
        stage.Api.StartRoutine(controller.BuildProgressivePools());
        stage.Play(0.3);
        return controller;
    }
    void SelectBet(int32_t index) {
        BetResponse bet;
        bet._betIndex = index;
        bet._totalBet = 1000;
        stage.Api.DispatchEvent(CoreEvents::CHANGE_WAGER_COMPLETE, bet);
    }
    SlotStage stage;
    Ref<MetaModel> pools;
};

} // namespace ZodaDerira2::Testing
