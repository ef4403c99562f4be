#include "slots/reels/IndependentReels.h"
#include "slots/reels/ReelMachine.h"
#include "slots/scripts/LuaGameScriptsManager.h"
#include "slots/wins/SlotSymbolHighlight.h"

// Tests symbols that cover the reels or are held on them.
namespace ZodaDerira2::Testing {
namespace {

// A configuration with an overlay symbol for each row of the second reel. The overlay symbols use the cells of the
// third reel as their scene objects.
constexpr const char* cOver =
    R"({"LuaConfig": {"Scripts": ["main"]}, "MetaData": {"Paylines": {"Paylines": ["1,1,1"]}}, "Strategies": {
    "Over": {"Type": "OverlayControllerStrategy", "Strategies": {"ReelSet": "Reels", "OverlaySymbolStrategies": ["Over2", "Over0", "Over1"]}},
    "Over0": {"Type": "SlotSymbolStrategy", "MetaData": {"ReelIndex": 1, "RowIndex": 0},
              "Tags": {"SlotSymbolObject": "Cell20"}, "Strategies": {"ConfigurationData": "Symbols"}},
    "Over1": {"Type": "SlotSymbolStrategy", "MetaData": {"ReelIndex": 1, "RowIndex": 1},
              "Tags": {"SlotSymbolObject": "Cell21"}, "Strategies": {"ConfigurationData": "Symbols"}},
    "Over2": {"Type": "SlotSymbolStrategy", "MetaData": {"ReelIndex": 1, "RowIndex": 2},
              "Tags": {"SlotSymbolObject": "Cell22"}, "Strategies": {"ConfigurationData": "Symbols"}},
    "Light": {"Type": "SlotSymbolHighlightOverlay", "Strategies": {"OverlayController": "Over"}},
    "Bounce": {"Type": "SymbolBounce", "MetaData": {"SymbolNames": ["All"], "HighlightSoundName": "Bounce"},
               "Strategies": {"OverlayController": "Over"}},
    "Symbols": {"Strategies": {"CommonSubStrategies": "Bounce"}}}})";

TEST(OverlayControllerTest, ShowsAndHighlightsSymbolsOverTheReels) {
    ReelMachine machine(cOver);
    machine.Host->Files.Add("test/main.lua", "function IsShown(row) return Over.SymbolEnabled[1][row] end");
    machine.Play(0.3);
    machine.Api.DispatchEvent(CoreEvents::INIT_COMPLETE);
    machine.Call("Over Init");
    auto& over = machine.Get<Strategies::OverlayControllerStrategy>("Over");
    const auto shown = [&] {
        std::string all;
        for (int32_t row = 0; row < 3; ++row)
            all += over.IsShown(1, row) ? over.GetOverlaySlotSymbol(1, row)->CurrentSymbolName : "-";
        return all;
    };
    EXPECT_EQ(over.ActivateSymbol(0, 0, "A", true), nullptr);
    over.ActivateSymbol(1, 0, "A", true);
    EXPECT_EQ(over.ActivateSymbols(1, "B", std::vector{0, 2}, true).size(), 3u);
    EXPECT_EQ(shown(), "A-B"); // row 0 keeps its symbol
    over.ActivateSymbols(1, "C", {}, true);
    EXPECT_EQ(shown(), "CCC");
    over.ActivateSymbols(1, "", std::vector{1}, false);
    EXPECT_EQ(shown(), "C-C");
    const auto script = machine.Game().Service<LuaGameScriptsManager>().GetScript("gamescript");
    for (const int32_t row : {0, 1, 2}) EXPECT_EQ(script->Call("IsShown", {row}).As<bool>(), row != 1);

    // Only the overlay symbols are highlighted. The covered symbols don't move.
    machine.TakeEvents();
    auto& light = machine.Get<Strategies::SlotSymbolHighlightOverlay>("Light");
    light.StartRoutine(light.Init(machine.Reels().SlotReelStrategies, 0, 0.5f));
    light.StartRoutine(light.CyclePaylineOutcome({.line = 0, .reels = 7}));
    machine.Frame();
    EXPECT_EQ(machine.TakeEvents(), "");
    machine.Reels().SlotReelStrategies[1]->GetSlotSymbol(0)->ShowHighlight();
    EXPECT_EQ(machine.TakeEvents(), "");
    machine.Call("Over SetAllSymbolsTo D true");
    EXPECT_EQ(shown(), "DDD");
    light.StartRoutine(light.CyclePaylineOutcome({.line = 0, .reels = 7}));
    EXPECT_EQ(machine.TakeEvents(), "soundBounce ");
    light.StartRoutine(light.EndCycleOutcomes());
    machine.Call("Over SetAllSymbolsTo D false");
    EXPECT_EQ(shown(), "---");
}

// A slot machine with one column of three rows. Each cell is an independent reel.
TEST(OverlayControllerTest, ACellIsHeldWhileTheOthersSpin) {
    ReelMachine machine(R"({"Strategies": {
        "Reel1": {"Type": "IndependentSlotReelStrategy", "Tags": {"SlotReelObject": "Cell12"}},
        "Locks": {"Type": "IndependentReelLockStrategy", "MetaData": {"NumReels": 1, "NumRows": 3}, "Strategies": {"ReelSet": "Reels"}}}})");
    machine.Play(0.3);
    auto& locks = machine.Get<Strategies::IndependentReelLockStrategy>("Locks");
    EXPECT_EQ(locks.ActivateSymbols(0, "E", std::vector{2, 1}, true).front()->ReelIndex, 2);
    locks.ActivateSymbol(0, 2, "E", false);
    EXPECT_EQ(machine.Window(), "ABC ECD EDE");
    machine.Host->Replies["test/spin"] = R"({"ReelsBySymbolIndex": [[0, 0, 0], [0, 0, 0], [0, 0, 0]]})";
    machine.Send("OnSpin");
    machine.Play(3);
    EXPECT_EQ(machine.Window(), "AAA ECD AAA");
}

} // namespace
} // namespace ZodaDerira2::Testing
