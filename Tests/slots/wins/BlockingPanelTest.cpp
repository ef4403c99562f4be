#include "slots/wins/BlockingPanelStrategy.h"

#include "slots/reels/ReelMachine.h"

namespace ZodaDerira2::Testing {
namespace {

using namespace Strategies;

struct BlockingPanelTest : testing::Test {
    BlockingPanelTest() {
        machine.Player().Play(0.3);
        panel = &machine.Get<BlockingPanelStrategy>("Dim");
        machine.Api.StartRoutine(panel->Init(machine.Reels().SlotReelStrategies, 0.3f, 0.5f));
        machine.Play(0.1);
    }
    // Returns the reel and the row of each symbol in front of the panel.
    std::string Raised() const {
        std::string places;
        for (const auto& reel : machine.Reels().SlotReelStrategies)
            for (const SlotSymbolStrategy* symbol : reel->VisibleSymbols())
                if (symbol->SlotSymbolObject->Place.depth == -20)
                    places += std::to_string(symbol->ReelIndex) + std::to_string(symbol->RowIndex) + " ";
        return places;
    }
    bool IsShown() const { return machine.View().Owner().Find("BlockingPanel")->IsActive(); }

    ReelMachine machine{R"({"MetaData": {"Paylines": {"Paylines": ["1,1,1", "0,1,2"]}}, "Strategies": {
        "Dim": {"Type": "BlockingPanelStrategy", "MetaData": {"BlockingPanelZ": -10, "HighlightingSymbolZ": -20}}}})"};
    BlockingPanelStrategy* panel = nullptr;
};

TEST_F(BlockingPanelTest, SymbolsOfAPaylineComeForwardOneByOne) {
    EXPECT_FALSE(IsShown());
    machine.Api.StartRoutine(panel->CyclePaylineOutcome({.line = 1, .chips = 50, .reels = 0b101}));
    machine.Play(0.05);
    EXPECT_EQ(Raised(), "00 ");
    machine.Play(0.3);
    EXPECT_EQ(Raised(), "00 22 ");
    EXPECT_TRUE(IsShown());
    machine.Play(0.6);
    EXPECT_EQ(Raised(), "");

    machine.Api.StartRoutine(panel->CyclePaylineOutcome({.line = 7, .reels = 7})); // payline 7 doesn't exist
    machine.Api.StartRoutine(panel->HighlightSymbols({{1, 0}, {9, 9}, {2, 1}}));
    EXPECT_EQ(Raised(), "10 21 ");
    machine.Api.StartRoutine(panel->EndCycleOutcomes());
    EXPECT_EQ(Raised(), "");
    EXPECT_FALSE(IsShown());

    machine.Api.StartRoutine(panel->CyclePaylineOutcome({.line = 1, .reels = 7}));
    machine.Api.StartRoutine(panel->Init(machine.Reels().SlotReelStrategies, 0.3f, 0.5f)); // replaces the paylines
    machine.Play(1);
}

// A win may be shown while all winning symbols or all bonus symbols are highlighted.
TEST_F(BlockingPanelTest, SymbolsReturnAfterTheirLastHighlight) {
    machine.Api.StartRoutine(panel->HighlightSymbols({{0, 0}, {1, 1}, {2, 2}}));
    machine.Play(0.5);
    machine.Api.StartRoutine(panel->CyclePaylineOutcome({.line = 1, .reels = 0b101}));
    machine.Play(0.4);
    EXPECT_EQ(Raised(), "00 22 ");
    machine.Play(0.5);
    EXPECT_EQ(Raised(), "");

    panel->BonusSymbolName = "B";
    machine.Api.StartRoutine(panel->ShowBonusHighlight());
    machine.Api.StartRoutine(panel->HighlightSymbols({{0, 1}}));
    machine.Play(1);
    EXPECT_EQ(Raised(), "01 10 ");
    machine.Api.StartRoutine(panel->HideBonusHighlight());
    EXPECT_EQ(Raised(), "");
}

// Three playfields with one reel and two paylines each.
TEST(PlayfieldPanelsTest, EachPlayfieldHasAPanel) {
    ReelMachine machine(R"({"MetaData": {"Paylines": {"Paylines": ["1", "0"]}}, "Strategies": {
        "Objects": {"Type": "SceneObjectListStrategy", "Tags": {"SceneObjects": ["Cell02", "Cell12", "Cell22"]}},
        "Playfields": {"Type": "MultiSlotsReelSetUtilityStrategy", "Strategies": {"SceneObjectContainerList": "Objects"}},
        "Dim": {"Type": "MultiSlotsBlockingPanelStrategy", "Strategies": {"MultiSlotsReelSetUtilityStrategy": "Playfields"},
                "MetaData": {"BlockingPanelBundle": "_common/zodaderira2", "HighlightingSymbolZ": -20,
                             "BonusSymbolNames": ["B", "C"]}}}})");
    machine.Play(0.3);
    auto& panels = machine.Get<MultiSlotsBlockingPanelStrategy>("Dim");
    machine.Api.StartRoutine(panels.Init(machine.Reels().SlotReelStrategies, 0.1f, 0.1f));
    machine.Play(0.2);
    const auto depth = [&](size_t reel, int32_t row) {
        return machine.Reels().SlotReelStrategies[reel]->GetSlotSymbol(row)->SlotSymbolObject->Place.depth;
    };
    machine.Api.StartRoutine(panels.CyclePaylineOutcome({.line = 3, .reels = 1})); // the second playfield's second line
    EXPECT_EQ(depth(1, 0), -20);
    EXPECT_EQ(depth(0, 0), 0);
    const auto isShown = [&](const char* cell) {
        return machine.Game().Tags.Get(cell)->Find("BlockingPanel")->IsActive();
    };
    EXPECT_TRUE(isShown("Cell02") && isShown("Cell12") && isShown("Cell22"));
    panels.HideBlockingPanel(); // only hides the panel of the playfield whose payline was shown last
    EXPECT_TRUE(isShown("Cell02") && !isShown("Cell12") && isShown("Cell22"));
    machine.Api.StartRoutine(panels.EndCycleOutcomes());

    machine.Api.StartRoutine(panels.ShowBonusHighlight()); // highlights the five bonus symbols in ABC BCD CDE
    EXPECT_EQ(depth(2, 0), -20);
    EXPECT_EQ(depth(2, 1), 0);
}

} // namespace
} // namespace ZodaDerira2::Testing
