#include "slots/wins/SlotSymbolHighlight.h"

#include "runtime/text/Format.h"
#include "slots/reels/ReelMachine.h"

namespace ZodaDerira2::Testing {
namespace {

// A machine that shows the wins of each spin once. Highlighted symbols have a box.
class LitMachine : public ReelMachine {
public:
    explicit LitMachine(
        const std::string& light = R"({"Type": "SlotSymbolHighlight", "MetaData": {"EvalType": "Wait"}})",
        const std::string& more = "")
        : ReelMachine(
              R"({"MetaData": {"Paylines": {"Paylines": ["1,1,1", "0,0,0", "2,2,2", "0,1,2"]}}, "Strategies": {)" +
              more + R"(
                "Box": {"Type": "SymbolBox", "MetaData": {"SymbolNames": ["All"], "PaylineBoxBundle": "test", "PaylineBoxAsset": "Box"}},
                "Symbols": {"Strategies": {"CommonSubStrategies": "Box"}},
                "Light": )" +
              light + R"(,
                "Wins": {"Type": "WinCyclerStrategy", "MetaData": {"ResolveSpeed": 0.6, "WaitTime": 0.9},
                         "Strategies": {"SubStrategies": "Light", "SlotReelStrategies": ["Reel0", "Reel1", "Reel2"]}}},
            "States": {"Begin": {"EnterSequence": ["wait Reels Init", "wait Wins Init"]},
                       "Spin": {"EnterSequence": ["call Reels StartSpin", "wait Network Spin", "wait Reels StopSpin",
                                "call Wins Reset", "wait Wins FetchData", "wait Wins ShowOutcomes",
                                "call Wins CycleOutcomesOnce"]}}})") {
        Host->Templates.Add("test/Box", New<SceneObject>());
        Play(0.3);
    }
    std::string Lit() const {
        std::string lit;
        for (const auto& reel : Reels().SlotReelStrategies)
            for (const auto* symbol : reel->VisibleSymbols())
                if (const auto* box = symbol->SlotSymbolObject->Find("SymbolBox"); box && box->IsActive())
                    lit += Format("{0}{1} ", symbol->ReelIndex, symbol->RowIndex);
        return lit;
    }
    void Spin(const char* reply) {
        Host->Replies["test/spin"] = reply;
        Send("OnSpin");
        for (int32_t i = 0; i < 400 && Lit().empty(); ++i) Frame();
    }
};

constexpr const char* cTwoLines = R"({"ReelsBySymbolIndex": [[0, 1, 2], [0, 1, 2], [0, 1, 2]],
                                      "PLW": [1, 455, 7, 3, 40, 5]})";

TEST(SymbolHighlightTest, SymbolsOfAPaylineLightUpOneByOneAndGoOutTogether) {
    LitMachine machine;
    std::string announced;
    double time = 0;
    const auto listen = [&](ArtEvent event, const char* sign) {
        machine.Api.RegisterEvent(event, [&, sign](const Value& place) {
            const auto at = place.As<std::vector<int32_t>>();
            announced += Format("{0}{1}{2} ", sign, at[0], at[1]);
        });
    };
    listen(ArtEvent::SYMBOL_PAYLINE_ACTIVE, "+");
    listen(ArtEvent::SYMBOL_PAYLINE_INACTIVE, "-");
    machine.Spin(cTwoLines);
    const auto playUntil = [&](double end) {
        machine.Play(end - time);
        time = end;
        return std::exchange(announced, {}) + machine.Lit();
    };
    EXPECT_EQ(playUntil(0.1), "+00 00 ");
    EXPECT_EQ(playUntil(0.3), "+10 00 10 ");
    EXPECT_EQ(playUntil(0.5), "+20 00 10 20 ");
    EXPECT_EQ(playUntil(1.4), "00 10 20 ");
    EXPECT_EQ(playUntil(1.58), "-00 -10 -20 ");
    EXPECT_EQ(playUntil(1.75), "+00 00 ");
    machine.Call("Wins SetWaitTime 0.4");
    EXPECT_EQ(playUntil(2.5), "+22 00 22 ");
    EXPECT_EQ(playUntil(2.75), "-00 -22 ");
}

TEST(SymbolHighlightTest, TheNextSpinHidesAllHighlights) {
    LitMachine machine;
    machine.Spin(cTwoLines);
    machine.Play(0.3);
    EXPECT_EQ(machine.Lit(), "00 10 ");
    machine.Send("OnSpin");
    EXPECT_EQ(machine.Lit(), "");
    machine.Play(1);
    EXPECT_EQ(machine.Lit(), "");
}

TEST(SymbolHighlightTest, OverlaysDontHideOtherHighlights) {
    LitMachine machine(R"({"Type": "SlotSymbolHighlightOverlay"})");
    machine.Reels().SlotReelStrategies[0]->GetSlotSymbol(1)->ShowHighlight(); // as a script or another cycler would
    machine.Call("Wins EndCycleOutcomes");
    EXPECT_EQ(machine.Lit(), "01 ");
}

TEST(SymbolHighlightTest, BonusSymbolsAreHighlightedOnTheirTriggerReels) {
    const auto lit = [](const std::string& order) {
        LitMachine machine(R"({"Type": "SlotSymbolHighlight", "MetaData": {"BonusSymbolName": "B")" + order + "}}");
        machine.Spin(R"({"ReelsBySymbolIndex": [[1, 1, 2], [0, 1, 2], [0, 0, 1]]})");
        auto& highlight = machine.Get<Strategies::SlotSymbolHighlight>("Light");
        highlight.StartRoutine(highlight.ShowBonusHighlight());
        return machine.Lit();
    };
    EXPECT_EQ(lit(""), "00 01 11 22 ");
    EXPECT_EQ(lit(R"(, "BonusTriggerReelIndexOrder": [0, 2])"), "00 22 ");
}

TEST(SymbolHighlightTest, SymbolsPlayASoundWhenTheirHighlightEnds) {
    ReelMachine machine(R"({"MetaData": {"SoundList": {"Ring": [], "Ding": []}}, "Strategies": {
        "Bell": {"Type": "SymbolSoundSubStrategy",
                 "MetaData": {"TargetSymbol": "A", "AnimateSound1": "Ring", "AnimateSound2": "Ding"}},
        "Symbols": {"Strategies": {"CommonSubStrategies": "Bell"}}}})");
    machine.Play(0.3);
    machine.TakeEvents();
    machine.Reels().SlotReelStrategies[0]->GetSlotSymbol(0)->ShowHighlight();
    EXPECT_EQ(machine.TakeEvents(), "soundRing ");
    for (const auto& reel : machine.Reels().SlotReelStrategies) // simulates the end of the win cycle
        for (const auto& symbol : reel->SlotSymbolStrategies) symbol->HideHighlight();
    EXPECT_EQ(machine.TakeEvents(), "soundRing soundDing "); // the first event stops Ring
}

TEST(SymbolHighlightTest, PaylinesHighlightSymbolsOfTheirPlayfield) {
    LitMachine machine(R"({"Type": "MultiSlotsSlotSymbolHighlight",
                           "Strategies": {"MultiSlotsReelSetUtilityStrategy": "Playfields"}})",
                       R"(
        "Objects": {"Type": "SceneObjectListStrategy", "Tags": {"SceneObjects": ["Cell02", "Cell12", "Cell22"]}},
        "Playfields": {"Type": "MultiSlotsReelSetUtilityStrategy", "Strategies": {"SceneObjectContainerList": "Objects"}},)");
    machine.Spin(R"({"ReelsBySymbolIndex": [[0, 1, 2], [0, 1, 2], [0, 1, 2]], "PLW": [6, 10, 1]})");
    EXPECT_EQ(machine.Lit(), "12 "); // payline 6 is the third one of the second playfield, whose only reel is reel 1
}

} // namespace
} // namespace ZodaDerira2::Testing
