#include "slots/FaultLog.h"
#include "slots/bonus/FairMachine.h"
#include "slots/bonus/OverlayControllerStrategy.h"
#include "slots/controls/spin/AutoSpins.h"
#include "slots/symbols/SlotSymbolStrategy.h"
#include "slots/wins/MeshLineRenderer.h"

#include <cmath>

// Free spins and bonuses may use the same scene objects as the base game. Each stage must find these as they were at
// first, whatever the last stage did to them.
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
    void Enter(const char* stage) {
        fair.Api.DispatchEvent(CoreEvents::CHANGE_STAGE, Words{stage});
        fair.Play(2);
    }
    void Win() { // plays until the winning line is lit
        fair.Answer(R"("TotalWin": 500, "PLW": [3, 500, 31], "BonusAccumulatorOnUpdate": [12500])");
        fair.Player().Tap(FairMachine::cSpin);
        for (int32_t tenths = 0; tenths < 100 && Lines() == 0; ++tenths) fair.Play(0.1);
        fair.Play(0.1);
        EXPECT_EQ(Lines(), 1u);
    }
    size_t Lines() { return fair.Api.Owner().GetAllBelow<MeshLineRenderer>(Among::Active).size(); }

    // The reels as the player sees them, from top to bottom.
    std::string Seen() {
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

TEST_F(SameArtTest, EachStageFindsItAsTheFirstOneDid) {
    static constexpr const char* cSeen = "chlepl leplbe plbech bechle chlepl ";
    const FaultLog faults;
    EXPECT_EQ(Seen(), cSeen);
    std::vector<double> parts;
    for (const char* stage : {"Pooled", "Base", "Pooled", "Base"}) {
        Win();
        Enter(stage);
        EXPECT_EQ(Lines(), 0u);
        EXPECT_EQ(Seen(), cSeen);
        EXPECT_TRUE(fair.Game().Tags.Get("Cell00")->Get<Strategies::SymbolOfArt>()->Symbol);
        EXPECT_EQ(fair.TextAt("Pot/Amount"), "12,500");
        parts.push_back(static_cast<double>(fair.Api.Owner().GetAllBelow<Component>().size()));
    }
    EXPECT_NEAR(parts[0], parts[2], 20); // the pool of symbols may have grown
    EXPECT_EQ(parts[1], parts[3]);
    fair.Call("Reels Fade 0.4 1 0");
    fair.Call("Reels DisplayOutcome");
    fair.Play(0.1);
    EXPECT_EQ(Seen(), cSeen);
    EXPECT_EQ(faults.All(), "");
}

TEST_F(SameArtTest, APlaqueHasItsPartsInTheirPlaces) {
    const auto& part = fair.Game().Tags.Get("PlaqueSpins")->Place.position;
    const Vec2 place = part;
    fair.Call("Picker ShowAwardPlaque"); // moves its parts to the middle
    EXPECT_NE(part.y, place.y);
    Enter("Base");
    EXPECT_EQ(part.y, place.y);
}

TEST_F(SameArtTest, ABonusWithoutReelsHasThemBehindIt) {
    Enter("Covered");
    auto& over = fair.Get<Strategies::OverlayControllerStrategy>("Over");
    over.Init();
    const Handle<SceneObject> wild = over.ActivateSymbol(0, 0, "clover", true)->ShownObject();
    EXPECT_TRUE(wild->IsActive());
    const auto* cell = fair.Game().Tags.Get("Cell42");
    const auto hangs = [&] { return std::fmod(cell->Place.position.y, 142.0f) != 0; };
    fair.Call("Reels StartSpin");
    fair.Call("Reels StopSpin", 2); // the last reel still swings
    ASSERT_TRUE(hangs());
    const std::string seen = Seen();
    Enter("Bonus");
    EXPECT_FALSE(hangs());
    EXPECT_EQ(Seen(), seen);
    EXPECT_FALSE(wild && wild->IsActive());

    // The next stage copies the looks of its symbols from the template again.
    fair.Game().Tags.Get("Looks")->Place.scale = {2, 2};
    Enter("Base");
    EXPECT_EQ(cell->Find("cherry")->Place.scale.x, 2);
    fair.Call("Reels PlayOutro", 0.9); // the last reel is on its way
    ASSERT_TRUE(hangs());
    Enter("Bonus");
    EXPECT_FALSE(hangs());

    Enter("Base");
    fair.Call("Reels StartSpin", 0.5);
    Enter("Bonus");
    EXPECT_FALSE(fair.Game().AreReelsTurning); // otherwise, the bonus would hide some of its effects
    EXPECT_FALSE(hangs());
}

TEST_F(SameArtTest, WinsEndWhenTheReelsTurn) {
    Win();
    for (const char* call : {"Wins EndCycleOutcomes", "Wins Reset", "Wins CycleOutcomes"}) fair.Call(call);
    fair.Play(0.3);
    EXPECT_EQ(Lines(), 1u);
    fair.Player().Tap(FairMachine::cSpin); // this skips only what ShowOutcomes has begun
    fair.Play(1);
    EXPECT_EQ(Lines(), 0u);
}

TEST_F(SameArtTest, ASpinWithoutAnAnswerLocksNobodyOut) {
    fair.Host->Replies.Remove("fair/spin");
    fair.Player().Tap(FairMachine::cSpin);
    fair.Call("Bet Lock");
    fair.Play(6);
    fair.Answer(R"("TotalWin": 0)");
    const size_t sent = fair.Host->Requests.size();
    fair.Player().Tap(FairMachine::cSpin);
    fair.Play(1);
    EXPECT_GT(fair.Host->Requests.size(), sent);

    // Nor does a lost answer keep the player from choosing a smaller bet, if the old one has become too expensive.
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

TEST_F(SameArtTest, OnlyHoldingSpinBeginsAutoSpins) {
    const auto hold = [&] {
        fair.Player().Press(FairMachine::cSpin);
        fair.Play(0.8);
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
    fair.Api.DispatchEvent(CoreEvents::DO_SPIN); // as the button for the highest bet does
    fair.Play(15);
    EXPECT_EQ(fair.Host->Requests.size(), sent + 1);

    fair.Player().Tap(FairMachine::cSpin);
    fair.Play(0.3);
    fair.Player().Press(FairMachine::cSpin); // it says STOP, but the reels stop first
    fair.Call("Button SetSpinButtonState spin");
    fair.Play(0.6);
    fair.Player().Release();
    fair.Play(5);
    EXPECT_EQ(fair.Host->Requests.size(), sent + 2);
    holdStop();
    hold();
    EXPECT_TRUE(IsAutoSpinning(fair.Game()));
}

TEST_F(SameArtTest, WithoutChipsAutoSpinsEnd) {
    fair.Player().Press(FairMachine::cSpin);
    fair.Play(1);
    fair.Player().Release();
    EXPECT_TRUE(IsAutoSpinning(fair.Game()));
    fair.Host->Balance = 0;
    EXPECT_TRUE(fair.Reaches("Idle"));
    EXPECT_FALSE(IsAutoSpinning(fair.Game()));
}

} // namespace
} // namespace ZodaDerira2::Testing
