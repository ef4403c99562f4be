#include "slots/bonus/symbols/ExpandingSymbolBonusStrategy.h"
#include "slots/bonus/symbols/QuorrixBalls.h"
#include "slots/bonus/symbols/QuorrixEnding.h"
#include "slots/model/WagerController.h"
#include "slots/reels/ReelMachine.h"

// Tests features that cover the reels with other symbols.
namespace ZodaDerira2::Testing {
namespace {

// Returns a configuration with an overlay symbol for each row of the third reel. The overlay symbols use the cells of
// the first reel as their scene objects.
std::string ConfigurationWith(const std::string& strategies) {
    const auto symbol = [](const char* row) {
        return Format(R"("Over{0}": {{"Type": "SlotSymbolStrategy", "MetaData": {{"ReelIndex": 2, "RowIndex": {0}}},
            "Tags": {{"SlotSymbolObject": "Cell0{0}"}}, "Strategies": {{"ConfigurationData": "Symbols"}}}}, )",
                      row);
    };
    return R"({"Strategies": {"Over": {"Type": "OverlayControllerStrategy",
        "Strategies": {"ReelSet": "Reels", "OverlaySymbolStrategies": ["Over0", "Over1", "Over2"]}}, )" +
           symbol("0") + symbol("1") + symbol("2") + strategies + "}}";
}

struct OverlayMachine : ReelMachine {
    explicit OverlayMachine(const std::string& strategies, std::initializer_list<const char*> models)
        : ReelMachine(ConfigurationWith(strategies)) {
        Play(0.3);
        Call("Over Init");
        for (const char* model : models) Game().Models.AddModel(model);
    }
    void ReceiveReply(const char* json) {
        Game().Models.Receive(JsonValue::Parse(json).As<JsonObject>(), "test/spin", {});
    }
    std::string ShownSymbols() const {
        std::string all;
        for (int32_t row = 0; row < 3; ++row) {
            const auto& over = Get<Strategies::OverlayControllerStrategy>("Over");
            all += over.IsShown(2, row) ? over.GetOverlaySlotSymbol(2, row)->CurrentSymbolName : "-";
        }
        return all;
    }
    Strategies::SlotSymbolStrategy& OverlaySymbolInRow(int32_t row) const {
        return *Get<Strategies::OverlayControllerStrategy>("Over").GetOverlaySlotSymbol(2, row);
    }
};

TEST(OverlaySymbolsTest, StickySymbolsCoverTheRowsInTheReply) {
    OverlayMachine machine(
        R"("Overlays": {"Type": "StickySymbolBonusStrategy", "Strategies": {"OverlayController": "Over"},
        "MetaData": {"SymbolName": "B", "NumberOfReels": 3, "ActiveState": "Win", "IdleState": "Held"}},
        "Locks": {"Type": "StickySymbolStrategy", "Strategies": {"OverlayController": "Over"}, "MetaData": {"SymbolName": "C", "NumberOfReels": 3}})",
        {"OverlayModelStrategy", "SymbolLocksModelStrategy"});
    machine.Call("Overlays ShowBonusSymbol");
    EXPECT_EQ(machine.ShownSymbols(), "---");
    machine.ReceiveReply(R"({"CenterReelHorseLockRows": [0, 2], "PossibleSymbolLocks": [[], [0], [1]]})");
    machine.Call("Overlays ShowBonusSymbol");
    EXPECT_EQ(machine.ShownSymbols(), "B-B");
    EXPECT_EQ(machine.OverlaySymbolInRow(0).State, "Win");
    machine.Call("Locks ShowBonusSymbol");
    EXPECT_EQ(machine.ShownSymbols(), "BCB");
    machine.Call("Locks CleanUp");
    machine.Call("Locks ShowBonusSymbol");
    EXPECT_EQ(machine.ShownSymbols(), "---") << "locks mustn't be shown again after CleanUp";
}

TEST(OverlaySymbolsTest, ExpandingSymbolsCoverAReelUntilTheLastMultiplier) {
    OverlayMachine machine(
        R"("Horse": {"Type": "ExpandingSymbolBonusStrategy", "Strategies": {"OverlayController": "Over"},
        "MetaData": {"SymbolName": "D", "NumberOfReels": 3, "ChildrenName": ["x2", "x3"], "AnimateState": "Run"}})",
        {"OverlayModelStrategy"});
    SceneObject& twice = machine.Add("x2", machine.OverlaySymbolInRow(1).SlotSymbolObject.Get());
    twice.SetActive(false);
    struct Case {
        const char *reply, *call, *shown;
        bool isTwice;
    };
    const Case cases[] = {
        {R"([[], [], [[1]]])", "ShowBonusSymbol", "DDD", true},
        {R"([[], [], [[2]]])", "ShowBonusSymbol", "DDD", false},
        {R"([[], [], [[2]]])", "OnSpin", "DDD", false},
        {R"([[], [], [[3]]])", "OnSpin", "---", false},
        // The multiplier 0 has no child object, but its symbol covers the reel, too.
        {R"([[], [], [[0]]])", "ShowBonusSymbol", "DDD", false},
        {R"([[], [], [[0]]])", "CheckAndClean", "DDD", false},
        {R"([[], [], []])", "CheckAndClean", "---", false},
    };
    for (const Case& each : cases) {
        machine.ReceiveReply(Format(R"({{"PerReelPossibleCoinLocksPossibleMultiplier": {0}}})", each.reply).c_str());
        machine.Call(std::string("Horse ") + each.call);
        EXPECT_EQ(machine.ShownSymbols(), each.shown) << each.reply << each.call;
        EXPECT_EQ(twice.IsActiveSelf(), each.isTwice) << each.reply << each.call;
    }
    machine.ReceiveReply(R"({"PerReelPossibleCoinLocksPossibleMultiplier": [[], [], [[1]]]})");
    machine.Call("Horse ShowBonusSymbol");
    EXPECT_TRUE(twice.IsActiveSelf());
    machine.Api.DispatchEvent(CoreEvents::UNLOAD_VIEW_ASSETS, false);
    EXPECT_FALSE(twice.IsActiveSelf()) << "the next stage uses the same objects, so they must be hidden";
}

TEST(OverlaySymbolsTest, RemappedSymbolsAreRevealedOnTheReels) {
    OverlayMachine machine(R"("Multipliers": {"Type": "SymbolMultiplierDataProvider"},
        "Reveal": {"Type": "RevealRemappedSymbolsStrategy", "MetaData": {"ShowOnReelsDelayTime": 0.5, "ShowOnOverlayDelayTime": 1},
                   "Strategies": {"ReelSet": "Reels", "OverlayController": "Over", "SymbolSpinOutcomeProvider": "Multipliers"}})",
                           {"SymbolMultiplierModelStrategy"});
    EXPECT_LT(machine.Call("Reveal ShowOnReels"), 0.1) << "there must be no delay without remapped symbols";
    machine.ReceiveReply(R"({"PossibleMultipliers": [[[3, 2, 1]]]})");
    EXPECT_NEAR(machine.Call("Reveal ShowOnOverlay"), 1, 0.05);
    EXPECT_EQ(machine.ShownSymbols(), "-D3-");
    machine.Call("Reveal TransferOverlaySymbolToReels");
    EXPECT_EQ(machine.ShownSymbols(), "---");
    EXPECT_LT(machine.Call("Reveal ShowOnReels"), 0.1) << "each symbol must be revealed only once";
    EXPECT_EQ(machine.Reels().SlotReelStrategies[2]->GetSlotSymbol(1)->CurrentSymbolName, "D3");
}

// A reply with four balls: a jackpot, a ball worth 12,000 chips that covers two by two cells, and two balls that aren't
// shown because their jackpot or their reel doesn't exist.
constexpr const char* cBalls =
    R"({"Entries": [[[2, 1], [1, 9000]], [[2, 0], [], [12000], [2, 2]], [[2, 2], [0], [5]], [[7, 0], [], [5]]],
    "OnEndWin": [{"ReelRowAndLevelWinBalancesOrDirectChips": [[[2, 0], [], [12000]], [[2, 1], [1, 9000]]]}], "RespinsAhead": 2})";

TEST(OverlaySymbolsTest, BallsStayAndPayAtTheEnd) {
    OverlayMachine machine(
        R"("Balls": {"Type": "QuorrixStickySymbolStrategy", "Strategies": {"OverlayController": "Over", "ReelSetStrategy": "Reels"},
            "MetaData": {"SymbolName": "A", "NumberOfReels": 3, "ActivationSoundName": "Ball"}},
        "Left": {"Type": "QuorrixRespinMessageStrategy"}, "End": {"Type": "EvaluateQuorrixEndStrategy"},
        "Pay": {"Type": "QuorrixAnimateEndingChoreographyStrategy", "Tags": {"EndingText": "Cell14"}, "MetaData": {"SymbolsToAnimate": ["A"]},
                "Strategies": {"OverlayControllerStrategy": "Over"}})",
        {"QuorrixSymbolValueModelStrategy", "QuorrixEndGameSymbolValueModelStrategy",
         "QuorrixRespinsStateModelStrategy"});
    std::string events;
    for (const char* event : {"ScaleTo_2x2", "ScaleTo_1x1", "CHANGE_STATE"})
        machine.Api.RegisterEvent(event, [&events, event](const Value&) { events += event + std::string(" "); });
    machine.Call("End EvaluateEndState Over");
    machine.ReceiveReply(cBalls);
    machine.TakeEvents();
    machine.Call("Balls ShowBonusSymbol");
    EXPECT_EQ(machine.ShownSymbols(), "AAGRAND-");
    EXPECT_EQ(machine.OverlaySymbolInRow(0).ShownObject()->GetBelow<Label>()->_text, "12K");
    EXPECT_EQ(machine.TakeEvents(), "soundBall ");
    EXPECT_EQ(events, "ScaleTo_2x2 ");

    auto& spinsLeft = machine.Get<Strategies::QuorrixRespinMessageStrategy>("Left");
    for (const char* text : {"1 Spin Remaining", "Last Spin"}) {
        machine.Call("Left DecrementAmount");
        EXPECT_EQ(spinsLeft.MessageText, text);
    }

    SceneObject& total = *machine.Api.Owner().Find("GameRoot/Art/Cell14");
    total.Add<Label>();
    machine.Call("Pay ShowEndingChoreography");
    for (const char* text : {"12,000", "21,000", "21,000"}) {
        machine.Call("Pay UpdateTotalText");
        EXPECT_EQ(total.Get<Label>()->_text, text);
    }
    events.clear();
    machine.Call("End EvaluateEndState Over");
    EXPECT_EQ(events, "CHANGE_STATE ");
    events.clear();
    machine.Call("Balls CleanUp");
    EXPECT_EQ(machine.ShownSymbols(), "---");
    EXPECT_EQ(events.size(), 15 * std::string("ScaleTo_1x1 ").size());
}

// Balls show possible values while they spin, and their actual value after they have landed.
TEST(OverlaySymbolsTest, BallsShowTheirValues) {
    ReelMachine machine(R"({"Strategies": {"Values": {"Type": "QuorrixSlotSymbolValueStrategy",
        "MetaData": {"QuorrixSymbols": ["B"], "StripSymbolValues": ["MINOR"], "RemapSymbolPositionToDependent": true, "NumReels": 2}}}})");
    machine.Play(0.3);
    machine.Game().Models.AddModel("QuorrixSymbolValueModelStrategy");
    machine.Game().Models.Receive(JsonValue::Parse(R"({"Entries": [[[0, 1], [], [2500]]]})").As<JsonObject>(),
                                  "test/spin", {});
    auto& values = machine.Get<Strategies::QuorrixSlotSymbolValueStrategy>("Values");
    auto& symbol = *machine.Reels().SlotReelStrategies[0]->GetSlotSymbol(0);
    const auto textAt = [&](const char* name, int32_t reel, int32_t row) {
        symbol.DisplaySymbol(name, reel, row, false);
        values.ShowSymbolOverlay(symbol);
        return symbol.ShownObject()->GetBelow<Label>()->_text;
    };
    EXPECT_EQ(textAt("B", 2, 0), "2.5K"); // with two reels, position 2 is row 1 of reel 0
    EXPECT_EQ(textAt("B", -1, -1), "MINOR");
    EXPECT_EQ(textAt("C", 2, 0), "C");
    values.StripSymbolValues = {"0.5"};
    machine.Api.DispatchEvent(CoreEvents::CHANGE_WAGER, eWagerType::eBetMax);
    EXPECT_EQ(textAt("B", -1, -1), std::to_string(machine.Game().Service<WagerController>().GetTotalWager() / 2));
}

TEST(OverlaySymbolsTest, AnIntroIsShownBeforeTheBetTierChanges) {
    ReelMachine machine(
        R"({"Strategies": {"Intro": {"Type": "TansoliChoreographyEventStrategy", "Tags": {"IntroObject": "Cell11"},
            "MetaData": {"ExitDelay": 1}},
        "Scenes": {"Type": "DA2ChoreographyEventHandlerStrategy", "Strategies": {"ChoreographyEventStrategies": ["Intro"]},
                   "MetaData": {"EventToStrategyMapping": ["BonusBet:TansoliChoreographyEventStrategy"]}}}})");
    machine.Play(0.3);
    std::string events;
    for (const char* event : {"LockBetsicle", "UnlockBetsicle", "BetTier01", "BetTier02", "BetTier03"})
        machine.Api.RegisterEvent(event, [&events, event](const Value&) { events += event + std::string(" "); });
    SceneObject& logo = *machine.Api.Owner().Find("GameRoot/Art/Cell11");
    logo.SetActive(false);
    machine.Api.DispatchEvent("BonusBet", machine.Game().Service<WagerController>().GetAllBets()[1]._totalBet);
    machine.Play(0.5);
    EXPECT_TRUE(logo.IsActive());
    EXPECT_EQ(events, "LockBetsicle ");
    machine.Play(1);
    EXPECT_FALSE(logo.IsActive());
    EXPECT_EQ(events, "LockBetsicle BetTier02 UnlockBetsicle ");
    machine.Api.DispatchEvent("BonusBet", int64_t{1});
    machine.Play(0.5);
    EXPECT_TRUE(logo.IsActive());
    machine.View().RemoveStrategy("Intro");
    machine.Play(0.1);
    EXPECT_FALSE(logo.IsActive());
}

} // namespace
} // namespace ZodaDerira2::Testing
