#include "engine/testing/Pictures.h"
#include "engine/ui/Label.h"
#include "slots/FaultLog.h"
#include "slots/bonus/RespinMachine.h"

namespace ZodaDerira2::Testing {
namespace {

void SetReply(SlotStage& stage, const char* request, int32_t won, const std::string& hold) {
    stage.Host->Replies[request] = RespinMachine::Reply(won, hold);
}

TEST(RespinTest, BallsStayUntilTheLastSpinAndThenPay) {
    FaultLog faults;
    RespinMachine stage;
    const auto waitForState = [&](const std::string& state) {
        for (int32_t tenths = 0; tenths < 200 && stage.Game().CurrentState != state; ++tenths) stage.Play(0.1);
        return stage.Game().CurrentState == state;
    };
    const auto text = [&](const char* path) {
        return stage.Player().Find(std::string("Panel/GameRoot/Machine/") + path).Get<Label>()->_text;
    };

    SetReply(stage, "respins/spin", 0, R"("Entries": [[[0, 0], [], [500]], [[3, 2], [3, 2000]]], "RespinsAhead": 2)");
    SetReply(stage, "RespinAdvanceGreedy", 0,
             R"("Entries": [[[0, 0], [], [500]], [[2, 1], [-1], [1500]], [[3, 2], [3, 2000]]], "RespinsAhead": 1)");
    stage.Player().Tap("Panel/GameRoot/StrategyNode/SpinButton");
    ASSERT_TRUE(waitForState("Hold"));
    stage.Play(0.2);
    EXPECT_EQ(text("Left/Text"), "2 Spins Remaining");
    EXPECT_EQ(faults.Take(), "");

    // The connection is lost. The failed spin doesn't count, and the player repeats it.
    const std::string reply = stage.Host->Replies.At("RespinAdvanceGreedy");
    stage.Host->Replies.Remove("RespinAdvanceGreedy");
    while (faults.All().empty()) stage.Play(0.1);
    stage.Play(3);
    EXPECT_EQ(text("Left/Text"), "2 Spins Remaining");
    stage.Host->Replies["RespinAdvanceGreedy"] = reply;
    stage.Player().Tap("Panel/GameRoot/StrategyNode/SpinButton");
    while (stage.Host->Requests.size() < 4) stage.Play(0.1);
    faults.Take();
    stage.Play(0.1);
    SetReply(stage, "RespinAdvanceGreedy", 4000,
             R"("Entries": [[[0, 0], [], [500]], [[2, 1], [-1], [1500]], [[3, 2], [3, 2000]]],
        "OnEndWin": [{"WinBalanceTotal": 4000, "ReelRowAndLevelWinBalancesOrDirectChips": [[[0, 0], [], [500]], [[2, 1], [], [1500]], [[3, 2], [3, 2000]]]}])");
    while (stage.Host->Requests.size() < 5) stage.Play(0.1);
    EXPECT_EQ(text("Left/Text"), "Last Spin");
    ASSERT_TRUE(waitForState("Ending"));
    for (const char* total : {"500", "2,000", "4,000"}) {
        for (int32_t tenths = 0; tenths < 50 && text("TotalSign/Total") != total; ++tenths) stage.Play(0.1);
        EXPECT_EQ(text("TotalSign/Total"), total);
    }
    EXPECT_TRUE(LooksLike(InProject("Tests/pictures/slot-respins.png"), stage.Picture()));
    ASSERT_TRUE(waitForState("Idle"));
    EXPECT_EQ(stage.Host->Claimed, 4000);
    EXPECT_EQ(faults.All(), "");
}

} // namespace
} // namespace ZodaDerira2::Testing
