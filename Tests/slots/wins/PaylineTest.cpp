#include "slots/wins/PaylineStrategy.h"

#include "engine/device/Files.h"
#include "engine/testing/Pictures.h"
#include "slots/reels/ReelMachine.h"

namespace ZodaDerira2::Testing {
namespace {

TEST(PaylineTest, WinningLinesAreDrawn) {
    ReelMachine machine(R"({"MetaData": {"Paylines": {"Paylines": ["1,1,1", "0,0,0", "2,2,2", "0,1,2", "2,0,2"]}},
        "Strategies": {
            "Lines": {"Type": "PaylineStrategy", "Tags": {"PaylineObject": "Looks"},
                      "MetaData": {"EvalType": "Wait", "SymbolDimensions": "100,100,0", "PaylineSpreadFactor": 0}},
            "Wins": {"Type": "WinCyclerStrategy", "MetaData": {"ResolveSpeed": 0.6, "WaitTime": 0.9},
                     "Strategies": {"SubStrategies": "Lines", "SlotReelStrategies": ["Reel0", "Reel1", "Reel2"]}}},
        "States": {"Begin": {"EnterSequence": ["wait Reels Init", "wait Wins Init"]},
                   "Spin": {"EnterSequence": ["call Reels StartSpin", "wait Network Spin", "wait Reels StopSpin",
                            "call Wins Reset", "wait Wins FetchData", "wait Wins ShowOutcomes", "wait Lines Wait 1", "wait Wins HideOutcomes",
                            "call Wins CycleOutcomesOnce"]}}})");
    const auto pattern = New<SceneObject>();
    auto& looks = pattern->Add<Image>();
    looks._color = {1, 0.9f, 0.4f, 1}, looks._bottom = {1, 0.5f, 0.1f, 1};
    looks._edge = {0.4f, 0.1f, 0, 1}, looks._border = 2;
    machine.Host->Templates.Add("main/prefabs/ZodaDerira2/Payline/PaylinePattern", pattern);
    machine.Play(0.3);
    machine.Host->Replies["test/spin"] = R"({
        "ReelsBySymbolIndex": [[0, 1, 2], [0, 1, 2], [0, 1, 2]], "PLW": [3, 455, 7, 4, 40, 7],
        "SpinResultPaddingBefore": [[4], [4], [4]], "SpinResultPaddingAfter": [[3], [3], [3]]})";
    machine.Send("OnSpin");
    machine.Play(2.7);
    EXPECT_TRUE(LooksLike(InProject("Tests/pictures/paylines.png"), machine.Picture()));
    const auto shown = [&] {
        std::string lines;
        for (const auto* line : machine.Api.Owner().GetAllBelow<MeshLineRenderer>(Among::Active))
            lines += line->Owner().Name.back();
        return lines;
    };
    std::vector<std::string> seen{shown()};
    for (int32_t i = 0; i < 500; ++i) {
        machine.Play(0.01);
        if (shown() != seen.back()) seen.push_back(shown());
    }
    EXPECT_EQ(seen, (std::vector<std::string>{"34", "", "3", "", "4", ""}));
}

} // namespace
} // namespace ZodaDerira2::Testing
