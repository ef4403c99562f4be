#include "slots/wins/PaylineStrategy.h"

#include "engine/device/Files.h"
#include "engine/testing/Pictures.h"
#include "runtime/text/Format.h"
#include "slots/effects/BoxMask.h"
#include "slots/reels/ReelMachine.h"

namespace ZodaDerira2::Testing {
namespace {

TEST(PaylineTest, WinningPaylinesAreDrawn) {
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
    for (const char* line : {"Wins Reset", "Wins CycleOutcomesOnce"}) machine.Call(line);
    machine.Play(0.1);
    for (const char* line : {"Lines CleanUp", "Wins Init", "Wins Reset", "Wins FetchData", "Wins ShowOutcomes"})
        machine.Call(line);
    EXPECT_EQ(shown(), "34"); // the lines were rebuilt while the first one was being drawn
    machine.Play(2);
}

// Paylines aren't drawn inside the boxes around winning symbols.
TEST(PaylineTest, BoxesOfWinningSymbolsCutPaylines) {
    const Polygon line{{0, -1}, {100, -1}, {100, 1}, {0, 1}};
    const auto areaOf = [](const std::vector<Polygon>& pieces) {
        float area = 0;
        for (const Polygon& piece : pieces)
            for (size_t i = 0; i < piece.size(); ++i) {
                const Vec2 a = piece[i], b = piece[(i + 1) % piece.size()];
                area += (a.x * b.y - a.y * b.x) / 2;
            }
        return area;
    };
    const struct {
        std::vector<Rect> masks;
        float remainingArea;
    } cases[] = {{{}, 200},
                 {{{{20, -9}, {30, 18}}}, 140},
                 {{{{20, -9}, {30, 18}}, {{40, -9}, {30, 18}}}, 100}, // the boxes overlap
                 {{{{20, 0}, {30, 18}}}, 170},
                 {{{{-9, -9}, {200, 18}}}, 0},
                 {{{{20, 5}, {30, 18}}}, 200}};
    for (const auto& [masks, remainingArea] : cases) EXPECT_NEAR(areaOf(OutsideOf(masks, line)), remainingArea, 0.01);
}

// Two playfields with one reel each, side by side. The first has two paylines, and the second has one.
TEST(PaylineTest, EachPlayfieldHasItsPaylines) {
    ReelMachine machine(R"({"Strategies": {
        "Objects": {"Type": "SceneObjectListStrategy", "Tags": {"SceneObjects": ["Cell00", "Cell10"]}},
        "Two": {"Type": "MultiSlotsPaylineContainerUtilityStrategy", "MetaData": {"Paylines": ["0", "1"]}},
        "One": {"Type": "MultiSlotsPaylineContainerUtilityStrategy", "MetaData": {"Paylines": ["2"]}},
        "Playfields": {"Type": "MultiSlotsReelSetUtilityStrategy",
                       "Strategies": {"SceneObjectContainerList": "Objects", "PaylineContainerUtility": ["Two", "One"]}},
        "Lines": {"Type": "MultiSlotsPaylineStrategy", "Strategies": {"MultiSlotsReelSetUtilityStrategy": "Playfields"},
                  "MetaData": {"SymbolDimensions": "100,100,0", "PaylineSpreadFactor": 0,
                               "LeftPlayfieldsForPaylineOffset": 1, "PaylineLeftEdgeOffset": "-20,0,0"}},
        "Wins": {"Type": "MultiSlotsWinCyclerStrategy", "Strategies": {"SubStrategies": "Lines",
                 "SlotReelStrategies": ["Reel0", "Reel1"], "MultiSlotsReelSetUtilityStrategy": "Playfields"}}},
        "States": {"Begin": {"EnterSequence": ["wait Reels Init", "wait Wins Init"]}}})");
    machine.Host->Templates.Add("main/prefabs/ZodaDerira2/Payline/PaylinePattern", New<SceneObject>());
    machine.Host->Templates.At("main/prefabs/ZodaDerira2/Payline/PaylinePattern")->Add<Image>();
    machine.Play(0.5);
    std::string lines;
    for (const auto* line : machine.Api.Owner().GetAllBelow<MeshLineRenderer>()) {
        lines += line->Owner().Name + ":";
        for (const Vec3 point : line->controlPoints) lines += Format(" {0},{1}", point.x, point.y);
        lines += "; ";
    }
    EXPECT_EQ(lines, "PayLineRenderer+Game-0-Line-0: -125,100 -100,100 -75,100; "
                     "PayLineRenderer+Game-0-Line-1: -125,0 -100,0 -75,0; "
                     "PayLineRenderer+Game-1-Line-0: -45,-100 0,-100 25,-100; ");
}

} // namespace
} // namespace ZodaDerira2::Testing
