#include "slots/FaultLog.h"
#include "slots/bonus/FairMachine.h"
#include "slots/bonus/OverlayControllerStrategy.h"
#include "slots/controls/spin/AutoSpins.h"
#include "slots/symbols/SlotSymbolStrategy.h"
#include "slots/wins/MeshLineRenderer.h"

#include <cmath>

// Free spins and bonuses may share scene objects with the base game. When a stage starts, these objects must be in
// their original state, no matter how the previous stage has changed them.
namespace ZodaDerira2::Testing {
namespace {

struct SameArtTest : testing::Test {
    SameArtTest() {
        auto& stages = fair.Game().Configuration.Stages;
        StageConfig pooled = stages.At("Base");
        Words& begin = pooled.States.At("InitState").EnterSequence;
        begin.insert(begin.begin(), "call Pool Init");
        for (auto& [name, strategy] : pooled.Strategies)
            if (name.starts_with("Symbol") && strategy.Type == "SlotSymbolStrategy") {
                strategy.Type = "SlotSymbolPooledStrategy";
                strategy.Strategies.Set("SymbolsPoolMngr", "Pool");
            }
        pooled.Strategies["Pool"] = {.Type = "SlotSymbolsPoolManagerStrategy",
                                     .Tags = {{"SlotSymbolsTemplate", "Looks"}}};
        stages["Pooled"] = pooled;

        StageConfig covered = stages.At("Base");
        covered.Strategies["Over"] = {.Type = "OverlayControllerStrategy",
                                      .Strategies = {{"ReelSet", "Reels"}, {"OverlaySymbolStrategies", "Over0"}}};
        covered.Strategies["Over0"] = {.Type = "SlotSymbolStrategy",
                                       .Tags = {{"SlotSymbolObject", "Lines"}},
                                       .MetaData = {{"ReelIndex", 0}, {"RowIndex", 0}},
                                       .Strategies = {{"ConfigurationData", "Symbols"}}};
        stages["Covered"] = covered;
        StageConfig bonus;
        bonus.MetaData = covered.MetaData;
        bonus.States["InitState"];
        stages["Bonus"] = bonus;
        fair.Host->Balance = 100'000;
    }
    void EnterStage(const char* stage) {
        fair.Api.DispatchEvent(CoreEvents::CHANGE_STAGE, Words{stage});
        fair.Play(2);
    }
    void SpinAndWin() { // spins, and waits until the winning line is visible
        fair.SetSpinReply(R"("TotalWin": 500, "PLW": [3, 500, 31], "BonusAccumulatorOnUpdate": [12500])");
        fair.Player().Tap(FairMachine::cSpin);
        for (int32_t tenths = 0; tenths < 100 && VisibleLines() == 0; ++tenths) fair.Play(0.1);
        fair.Play(0.1);
        EXPECT_EQ(VisibleLines(), 1u);
    }
    size_t VisibleLines() { return fair.Api.Owner().GetAllBelow<MeshLineRenderer>(Among::Active).size(); }

    // Returns the first two letters of each visible symbol, reel by reel and from top to bottom.
    std::string VisibleSymbols() {
        std::string seen;
        for (int32_t reel = 0; reel < 5; ++reel) {
            std::vector<const SceneObject*> cells;
            for (int32_t cell = 0; cell < 5; ++cell)
                cells.push_back(fair.Game().Tags.Get("Cell" + std::to_string(reel) + std::to_string(cell)));
            std::ranges::sort(cells, std::greater(), [](const auto* cell) { return cell->Place.position.y; });
            for (const auto* cell : std::span(cells).subspan(1, 3))
                for (const auto& look : cell->Children())
                    if (look->IsActive()) seen += look->Name.substr(0, 2);
            seen += ' ';
        }
        return seen;
    }

    FairMachine fair;
};

TEST_F(SameArtTest, EachStageResetsTheSharedObjects) {
    static constexpr const char* cSymbols = "chlepl leplbe plbech bechle chlepl ";
    const FaultLog faults;
    EXPECT_EQ(VisibleSymbols(), cSymbols);
    std::vector<double> componentCounts;
    for (const char* stage : {"Pooled", "Base", "Pooled", "Base"}) {
        SpinAndWin();
        EnterStage(stage);
        EXPECT_EQ(VisibleLines(), 0u);
        EXPECT_EQ(VisibleSymbols(), cSymbols);
        EXPECT_TRUE(fair.Game().Tags.Get("Cell00")->Get<Strategies::SymbolOfArt>()->Symbol);
        EXPECT_EQ(fair.TextAt("Pot/Amount"), "12,500");
        componentCounts.push_back(static_cast<double>(fair.Api.Owner().GetAllBelow<Component>().size()));
    }
    EXPECT_NEAR(componentCounts[0], componentCounts[2], 20); // the symbol pool may have grown
    EXPECT_EQ(componentCounts[1], componentCounts[3]);
    fair.Call("Reels Fade 0.4 1 0");
    fair.Call("Reels DisplayOutcome");
    fair.Play(0.1);
    EXPECT_EQ(VisibleSymbols(), cSymbols);
    EXPECT_EQ(faults.All(), "");
}

TEST_F(SameArtTest, PartsOfThePlaqueReturnToTheirPlaces) {
    const auto& part = fair.Game().Tags.Get("PlaqueSpins")->Place.position;
    const Vec2 place = part;
    fair.Call("Picker ShowAwardPlaque"); // moves the plaque's parts to the centre
    EXPECT_NE(part.y, place.y);
    EnterStage("Base");
    EXPECT_EQ(part.y, place.y);
}

TEST_F(SameArtTest, ReelsAreAlignedBehindABonusWithoutReels) {
    EnterStage("Covered");
    auto& over = fair.Get<Strategies::OverlayControllerStrategy>("Over");
    over.Init();
    const Handle<SceneObject> wild = over.ActivateSymbol(0, 0, "clover", true)->ShownObject();
    EXPECT_TRUE(wild->IsActive());
    const auto* cell = fair.Game().Tags.Get("Cell42");
    const auto isBetweenRows = [&] { return std::fmod(cell->Place.position.y, 142.0f) != 0; };
    fair.Call("Reels StartSpin");
    fair.Call("Reels StopSpin", 2); // the last reel hasn't come to rest yet
    ASSERT_TRUE(isBetweenRows());
    const std::string seen = VisibleSymbols();
    EnterStage("Bonus");
    EXPECT_FALSE(isBetweenRows());
    EXPECT_EQ(VisibleSymbols(), seen);
    EXPECT_FALSE(wild && wild->IsActive());

    // The next stage copies the appearance of its symbols from the template again.
    fair.Game().Tags.Get("Looks")->Place.scale = {2, 2};
    EnterStage("Base");
    EXPECT_EQ(cell->Find("cherry")->Place.scale.x, 2);
    fair.Call("Reels PlayOutro", 0.9); // the last reel is still moving
    ASSERT_TRUE(isBetweenRows());
    EnterStage("Bonus");
    EXPECT_FALSE(isBetweenRows());

    EnterStage("Base");
    fair.Call("Reels StartSpin", 0.5);
    EnterStage("Bonus");
    EXPECT_FALSE(fair.Game().AreReelsTurning); // otherwise, the bonus would hide some of its effects
    EXPECT_FALSE(isBetweenRows());
}

TEST_F(SameArtTest, WinningLinesDisappearWhenTheReelsTurn) {
    SpinAndWin();
    for (const char* call : {"Wins EndCycleOutcomes", "Wins Reset", "Wins CycleOutcomes"}) fair.Call(call);
    fair.Play(0.3);
    EXPECT_EQ(VisibleLines(), 1u);
    fair.Player().Tap(FairMachine::cSpin); // without ShowOutcomes, the tap itself doesn't hide the line
    fair.Play(1);
    EXPECT_EQ(VisibleLines(), 0u);
}

TEST_F(SameArtTest, ThePlayerCanSpinAgainAfterALostAnswer) {
    fair.Host->Replies.Remove("fair/spin");
    fair.Player().Tap(FairMachine::cSpin);
    fair.Call("Bet Lock");
    fair.Play(6);
    fair.SetSpinReply(R"("TotalWin": 0)");
    const size_t sent = fair.Host->Requests.size();
    fair.Player().Tap(FairMachine::cSpin);
    fair.Play(1);
    EXPECT_GT(fair.Host->Requests.size(), sent);

    // After a lost reply, the player can also lower a bet that has become too expensive.
    fair.Play(5);
    fair.Host->Replies.Remove("fair/spin");
    fair.Player().Tap(FairMachine::cSpin);
    fair.Call("Bet Lock");
    fair.Play(6);
    fair.Host->Balance = 150;
    const std::string bet = fair.Bet();
    fair.Player().Tap(FairMachine::cSpin);
    fair.Play(1);
    fair.Tap(FairMachine::cBet + std::string("/Minus"));
    EXPECT_NE(fair.Bet(), bet);
}

TEST_F(SameArtTest, OnlyHoldingTheSpinButtonStartsAutoSpins) {
    const auto hold = [&] {
        fair.Player().Press(FairMachine::cSpin);
        fair.Play(1.1);
        fair.Player().Release();
    };
    const auto holdStop = [&] {
        fair.Player().Tap(FairMachine::cSpin);
        fair.Play(0.3);
        hold();
        fair.Play(4);
    };
    holdStop();
    EXPECT_FALSE(IsAutoSpinning(fair.Game()));
    const size_t sent = fair.Host->Requests.size();
    fair.Api.DispatchEvent(CoreEvents::DO_SPIN); // the button for the highest bet sends this event, too
    fair.Play(15);
    EXPECT_EQ(fair.Host->Requests.size(), sent + 1);

    fair.Player().Tap(FairMachine::cSpin);
    fair.Play(0.3);
    fair.Player().Press(FairMachine::cSpin); // the button shows STOP, but the reels stop while it is held
    fair.Call("Button SetSpinButtonState spin");
    fair.Play(1.1);
    fair.Player().Release();
    fair.Play(5);
    EXPECT_EQ(fair.Host->Requests.size(), sent + 2);
    holdStop();
    hold();
    EXPECT_TRUE(IsAutoSpinning(fair.Game()));
}

TEST_F(SameArtTest, AutoSpinsEndWithoutChips) {
    fair.Player().Press(FairMachine::cSpin);
    fair.Play(1.1);
    fair.Player().Release();
    EXPECT_TRUE(IsAutoSpinning(fair.Game()));
    fair.Host->Balance = 0;
    EXPECT_TRUE(fair.WaitForState("Idle"));
    EXPECT_FALSE(IsAutoSpinning(fair.Game()));
}

} // namespace
} // namespace ZodaDerira2::Testing
