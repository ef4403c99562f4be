#include "slots/network/Requests.h"
#include "engine/device/Files.h"
#include "runtime/io/Files.h"
#include "slots/model/SpinModels.h"
#include "slots/model/WagerController.h"
#include "slots/model/WinModels.h"
#include "slots/network/NetworkController.h"
#include "slots/reels/ReelMachine.h"

namespace ZodaDerira2::Testing {
namespace {

using namespace ModelStrategies;

struct RequestsTest : testing::Test {
    RequestsTest() { machine.Play(0.3); }
    std::string Send(const char* strategy, const char* request, const Words& words = {}) {
        machine.Host->Requests.clear();
        game.StartRoutine(game.Service<NetworkController>().ProcessRequest(strategy, request, words));
        machine.Play(0.05);
        if (machine.Host->Requests.empty()) return "nothing";
        return machine.Host->Requests[0].BasePath + " " + machine.Host->Requests[0].PostData;
    }

    ReelMachine machine;
    SlotGame& game = machine.Game();
};

TEST_F(RequestsTest, ContainTheBetAndTheFreeSpins) {
    game.Events->DispatchEvent(CoreEvents::CHANGE_WAGER, 50); // 5 chips on each of 10 lines
    EXPECT_EQ(Send("SpinNetworkStrategy", "SendSpinRequest"), R"(test/spin {"SO":[],"CLP":[50,10,5],"FSRT":[]})");
    game.Values.Set("FreeSpinsRemaining", 3);
    game.Values.Set("FreeSpinsTotal", 10);
    game.Values.Set("FreeSpinsRequiredWager", int64_t{500});
    EXPECT_EQ(Send("SpinNetworkStrategy", "SendFreeSpinRequest", {"spin"}),
              R"(test/spin {"SO":[2],"CLP":[500],"FSRT":[3,10]})");
    game.Configuration.GameData.ApplyChargeTiersToWagers = true;
    EXPECT_EQ(Send("SpinNetworkStrategy", "SendSpinRequest"), R"(test/spin {"FullWager":50,"FSRT":[]})");

    EXPECT_EQ(Send("GenericNetworkStrategy", "SendRequest", {"pick"}), "test/pick {}");
    EXPECT_EQ(Send("GenericNetworkStrategy", "SendRequest", {"pick", "{}", "Name", "GET"}), "test/pick ");
    EXPECT_EQ(Send("GenericNetworkStrategy", "SendRequest"), "nothing");
    EXPECT_TRUE(game.HasRequestFailed);
    EXPECT_EQ(Send("CheatNetworkStrategy", "SendCheatRequest", {"a b&c"}), "test/cheat?cheat=a%20b%26c ");
    EXPECT_EQ(Send("PickNetworkStrategy", "SendPickClaimOffPaidRequest"), "nothing");
    game.Service<NetworkController>().AddNetworkStrategy("PickNetworkStrategy");
    EXPECT_EQ(Send("PickNetworkStrategy", "SendPickClaimOffPaidRequest"), "test/PickClaimOffPaid {}");
}

TEST_F(RequestsTest, SpinResultEventsContainTheWin) {
    std::optional<SpinResultEventData> result;
    machine.Api.RegisterEvent(CoreEvents::SPIN_RESULT_RECEIVED,
                              [&](const Value& data) { result = data.As<SpinResultEventData>(); });
    machine.Host->Replies["test/spin"] = R"({"PLW": [3, 50, 7, 0, 25, 31]})";
    Send("SpinNetworkStrategy", "SendSpinRequest");
    ASSERT_TRUE(result);
    EXPECT_EQ(result->WinAmount, 75);
    EXPECT_EQ(result->WinLevel, 3); // with ten lines, wins from 49.9 to 99.9 have level 3
    machine.Host->Replies["test/spin"] = "nonsense";
    result.reset();
    Send("SpinNetworkStrategy", "SendSpinRequest");
    EXPECT_FALSE(result);
    EXPECT_TRUE(game.HasRequestFailed);
}

// Uses the models of the shipped machines. The replies to them contain the individual wins as well as the total.
TEST(ShippedRequestsTest, NoWinCountsTwice) {
    const JsonValue shared =
        JsonValue::Parse(ReadTextFile(InProject("Data/Bundles/_zidor/_common/zodaderira2/config/reels5x3.json")));
    const JsonObject configuration{
        {"Models", shared["Models"]},
        {"GameData", JsonObject{{"NumberOfPaylines", 5}, {"ShouldUseCostDescription", true}}},
        {"Stages", JsonValue::Parse(R"({"Entry": {"States": {"InitState": {}}}})")}};
    SlotStage stage(JsonValue(configuration).ToJson(), [](SlotStage& s) {
        s.Host->Balance = 350;
        s.Host->Replies["state"] = R"({"CostDescription": {"CostToPlay": 100}, "ValidPaylineWagers": [1, 2, 5],
            "WinCelebrationThresholds": {"Entries": [{"Max": 499, "Level": "SMALL"}, {"Max": 3999, "Level": "MEDIUM"},
                                                     {"Max": 9999999, "Level": "HUGE"}]}})";
        s.Host->Replies["spin"] = R"({"PLW": [0, 400, 7, 3, 100, 15], "TotalWin": 5500})";
    });
    stage.Play(0.3);
    EXPECT_EQ(stage.Game().Service<WagerController>().GetTotalWager(), 200);
    SpinResultEventData result;
    stage.Api.RegisterEvent(CoreEvents::SPIN_RESULT_RECEIVED,
                            [&](const Value& data) { result = data.As<SpinResultEventData>(); });
    stage.Api.StartRoutine(
        stage.Game().Service<NetworkController>().ProcessRequest("SpinNetworkStrategy", "SendSpinRequest"));
    stage.Play(0.1);
    EXPECT_EQ(result.WinAmount, 5500);
    EXPECT_EQ(result.WinLevel, 3);
}

// The line after a "call" doesn't wait for the reply, so it may change the stage before the reply arrives.
TEST(CalledRequestsTest, RepliesAreReadAfterAChangeOfStage) {
    SlotStage stage(R"({"Models": {"ModelStrategies": ["SpinModelStrategy"]}, "Stages": {
        "Entry": {"Strategies": {"Network": {"Type": "NetworkAdapter"}}, "States": {"InitState": {"EnterSequence": [
            "call Network Spin", "wait Network SendStageTransition Bonus"]}}},
        "Bonus": {"MetaData": {"EntryState": "Pick"}, "States": {"Pick": {}}}}})",
                    [](SlotStage& s) {
                        s.Host->Replies["spin"] = R"({"TotalPayout": 7})";
                        s.Host->Delay = 0.5;
                    });
    int64_t won = 0;
    stage.Api.RegisterEvent(CoreEvents::SPIN_RESULT_RECEIVED,
                            [&](const Value& data) { won = data.As<SpinResultEventData>().WinAmount; });
    stage.Play(0.4);
    EXPECT_EQ(stage.Game().CurrentState, "Pick");
    stage.Play(0.4);
    EXPECT_EQ(won, 7);
}

TEST_F(RequestsTest, WagersChangeWithinTheAvailableBets) {
    const WagerController& wagers = game.Service<WagerController>();
    std::string bets;
    machine.Api.RegisterEvent(CoreEvents::CHANGE_WAGER_COMPLETE, [&](const Value& data) {
        bets += std::to_string(data.As<BetResponse>()._totalBet) + " ";
    });
    const auto change = [&](const Value& by) { machine.Api.DispatchEvent(CoreEvents::CHANGE_WAGER, by); };
    ASSERT_EQ(wagers.GetAllBets().size(), 3u); // the bets are 10, 20 and 50
    change(25);
    change(eWagerType::eBetIncrease);
    change(eWagerType::eBetIncrease); // there is no higher bet
    change(eWagerType::eBetDecrease);
    change(int64_t{5});
    change(eWagerType::eBetDecrease);
    EXPECT_EQ(bets, "20 50 20 10 ");
    machine.Api.DispatchEvent(CoreEvents::CHANGE_WAGER_ATOMIC, 10);
    machine.Api.DispatchEvent(CoreEvents::CHANGE_WAGER_ATOMIC, 20);
    EXPECT_EQ(bets, "20 50 20 10 20 ");
    machine.Host->Balance = 49;
    change(eWagerType::eBetCurrentMax);
    EXPECT_EQ(wagers.GetTotalWager(), 20);
}

TEST_F(RequestsTest, WaysWinsAreReadFromReplies) {
    game.Models.Configure(
        {.ModelStrategies = {"WaysModelStrategy", "ZanbaraWaysModelStrategy Z", "IndependentReelsSpinModelStrategy"}});
    game.Models.Receive(JsonValue::Parse(R"({"Ways": [[[500], [0, 1], [0, 1], [1, 2], []], [[20], [2, 2]]],
                                             "Z": {"PLW": [100, 3, 2, 0, 1]}, "ReelsBySymbolIndex": [[1, 2], [4, 5]]})")
                            .As<JsonObject>(),
                        "spin", DateTime());
    const auto ways = game.Models.Get<WaysModelStrategy>();
    EXPECT_EQ(ways->ProcessedWays.at(0).ReelRowsContributing, (std::vector<std::vector<int32_t>>{{0, 1}, {1, 2}}));
    EXPECT_EQ(game.Models.Get<ZanbaraWaysModelStrategy>()->ProcessedWays.at(0).ReelRowsContributing,
              (std::vector<std::vector<int32_t>>{{0, 2}, {1, 0}, {2, 1}}));
    const auto spin = game.Models.Get<IndependentReelsSpinModelStrategy>();
    EXPECT_EQ(spin->TotalPayout, 520);
    EXPECT_EQ(spin->ReelsBySymbolIndex, (SymbolColumns{{1}, {4}, {2}, {5}}));

    machine.Host->Replies["test/spin"] = R"({"Z": {"PLW": [100, 3, 2]}})"; // the list is truncated
    Send("SpinNetworkStrategy", "SendSpinRequest");
    EXPECT_TRUE(game.HasRequestFailed);
}

TEST_F(RequestsTest, TheWinLevelHasTheLowestLimitAboveTheWin) {
    const std::pair<int64_t, int32_t> cCases[] = {{3, 1}, {4, 1}, {5, 2}, {30, 3}, {100, 4}, {500000, 1}};
    for (const auto& [won, level] : cCases) EXPECT_EQ(GetEntryForWin({}, won, 20).number, level) << won;
    EXPECT_EQ(GetEntryForWin({}, 98, 0).number, 1);
}

} // namespace
} // namespace ZodaDerira2::Testing
