#include "slots/FaultLog.h"
#include "slots/reels/ReelMachine.h"
#include "slots/scene/SceneObjects.h"

// Tests for the effects of visible and highlighted symbols.
namespace ZodaDerira2::Testing {
namespace {

struct SymbolEffectsTest : testing::Test {
    static Strategies::SlotSymbolStrategy& TopLeft(const ReelMachine& machine) {
        return *machine.Reels().SlotReelStrategies[0]->GetSlotSymbol(0);
    }
    static float AlphaOf(const SceneObject* look) {
        const auto* group = look->Get<CanvasGroup>();
        return group ? group->Alpha : 1;
    }
};

TEST_F(SymbolEffectsTest, AHighlightedSymbolBlinksBouncesAndHasABox) {
    ReelMachine machine(R"({"Strategies": {
        "Blink": {"Type": "SymbolBlink", "MetaData": {"SymbolNames": ["A"], "BlinkCount": 2}},
        "Bounce": {"Type": "SymbolBounce", "MetaData": {"SymbolNames": ["All"], "BounceOffset": "0,10,-50", "BounceDuration": 1,
                   "HighlightSoundName": "Bounce"}},
        "Box": {"Type": "SymbolBox", "MetaData": {"SymbolNames": ["A", "B"], "PaylineBoxBundle": "test", "PaylineBoxAsset": "Box"}},
        "Symbols": {"Strategies": {"CommonSubStrategies": ["Blink", "Bounce", "Box"]}}}})");
    machine.Host->Templates.Add("test/Box", New<SceneObject>());
    machine.Play(0.3);
    machine.TakeEvents();
    auto& symbol = TopLeft(machine);
    auto& other = *machine.Reels().SlotReelStrategies[0]->GetSlotSymbol(1);
    const SceneObject& look = *symbol.ShownObject();
    const SceneObject& otherLook = *other.ShownObject();
    symbol.ShowHighlight();
    other.ShowHighlight();
    EXPECT_EQ(machine.TakeEvents(), "soundBounce "); // one sound for both symbols
    machine.Play(0.2);
    EXPECT_NEAR(AlphaOf(&look), 0.2, 0.05);
    EXPECT_EQ(AlphaOf(&otherLook), 1);
    EXPECT_NEAR(look.Place.scale.x, 1.5, 0.05);
    EXPECT_EQ(look.Place.depth, -50);
    EXPECT_TRUE(symbol.SlotSymbolObject->Find("SymbolBox")->IsActive());
    symbol.HideHighlight();
    EXPECT_EQ(AlphaOf(&look), 1);
    EXPECT_EQ(look.Place.scale.x, 1);
    EXPECT_EQ(look.Place.depth, 0);
    EXPECT_FALSE(symbol.SlotSymbolObject->Find("SymbolBox")->IsActive());
    machine.Play(0.5);
    EXPECT_EQ(AlphaOf(&look), 1); // the symbol has stopped blinking
    EXPECT_EQ(otherLook.Place.position.y, 10);
    machine.Play(1);
    EXPECT_EQ(otherLook.Place.position.y, 0);
    SetAlpha(*other.ShownObject(), 0.5f);
    other.HideHighlight();
    EXPECT_EQ(AlphaOf(&otherLook), 1); // HideHighlight() restores the alpha even if other code has changed it
    other.ShowHighlight();
    EXPECT_EQ(otherLook.Place.position.y, 10);
    machine.View().RemoveStrategy("Bounce");
    machine.Play(0.1);
    EXPECT_EQ(otherLook.Place.position.y, 0) << "removing Bounce resets the symbol's position";
}

TEST_F(SymbolEffectsTest, MissingAnimatorStatesAreLogged) {
    ReelMachine machine(R"({"Strategies": {
        "Glow": {"Type": "AnimateSymbolSubStrategy", "MetaData": {"TargetSymbol": "A", "AnimateState1": "Glwo"}},
        "Symbols": {"Strategies": {"CommonSubStrategies": "Glow"}}}})");
    machine.Play(0.3);
    TopLeft(machine).SlotSymbolObject->Find("A")->Add<Animator>();
    const FaultLog faults;
    TopLeft(machine).ShowHighlight();
    EXPECT_EQ(faults.All(), "A has no animator state Glwo.\n");
}

TEST_F(SymbolEffectsTest, DrumsStopAtTheMultiplierInTheReply) {
    ReelMachine machine(R"({"Strategies": {
        "Drums": {"Type": "SymbolSpinStrategy", "Strategies": {"SymbolSpinOutcomeProvider": "Multipliers"},
                  "MetaData": {"StripSymbolNames": ["B", "A", "A2", "A3"], "SpinDownTime": 1, "LoopingSpinDownSoundName": "Drum"}},
        "Multipliers": {"Type": "SymbolMultiplierDataProvider"},
        "Symbols": {"Strategies": {"CommonSubStrategies": ["Drums", "Multipliers"]}}},
        "States": {"Spin": {"EnterSequence": ["call Reels StartSpin", "wait Network Spin", "wait Reels StopSpin",
                                              "wait Drums WaitForSpinningSymbols"]}}})");
    machine.Play(0.3);
    for (const auto& reel : machine.Reels().SlotReelStrategies)
        for (const auto& symbol : reel->SlotSymbolStrategies) {
            SceneObject& shape = machine.Add("Shape", symbol->SlotSymbolObject->Find("A"));
            shape.Place.size = {50, 50};
            machine.Add("Strip", &shape);
        }
    machine.Game().Models.Configure({.ModelStrategies = {"SpinModelStrategy", "SymbolMultiplierModelStrategy"}});
    machine.Host->Replies["test/spin"] =
        R"({"ReelsBySymbolIndex": [[0, 1, 1], [0, 1, 1], [1, 1, 1]], "PossibleMultipliers": [[[3, 0, 0]]]})";
    machine.Send("OnSpin");
    machine.Play(4);
    const auto faceOn = [&](size_t reel) {
        const auto* symbol = machine.Reels().SlotReelStrategies[reel]->GetSlotSymbol(0);
        return symbol->ShownObject()->Find("Shape/Strip")->Place.position.y / 50;
    };
    EXPECT_EQ(faceOn(0), 3);
    EXPECT_EQ(faceOn(1), 1);
    const std::string heard = machine.TakeEvents();
    EXPECT_EQ(heard.find("soundDrum"), heard.rfind("soundDrum", heard.size() - 15)); // the sound starts once
    EXPECT_TRUE(heard.ends_with("soundDrum ")) << heard; // the sound stops after all drums have stopped

    machine.Send("OnSpin");
    machine.Play(1.5);
    ASSERT_NE(faceOn(0), 3);
    machine.View().RemoveStrategy("Drums"); // simulates a change of stage
    machine.Play(0.01);
    EXPECT_EQ(faceOn(0), 3);
}

} // namespace
} // namespace ZodaDerira2::Testing
