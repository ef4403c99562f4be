#include "slots/animation/OutcomeAnimationControllers.h"

#include "slots/reels/ReelMachine.h"

namespace ZodaDerira2::Testing {
namespace {

// The reply reveals something in the second row of the first reel and in the third row of the last.
struct OutcomeAnimationTest : testing::Test {
    OutcomeAnimationTest() {
        const auto clip = [](std::vector<MotionCall> calls) {
            const auto made = New<Clip>();
            made->Length = 1;
            made->Content.calls = std::move(calls);
            return made;
        };
        const auto say = [](float at, const char* text, const char* how = "DispatchAnimatorStringEvent") {
            return MotionCall{at, how, {Value(std::string(text))}};
        };
        controller->States = {{"Rest"},
                              {"Fall", clip({say(0.2f, "_CuePoint1"), say(0.5f, "Fall_AnimationCompleted")})},
                              {"Silent", clip({})},
                              {"Glow"},
                              {"Shoot2", clip({say(0.3f, "Reel2_B_Glow_CuePoint", "DispatchStringEvent"),
                                               say(0.6f, "Shoot2_AnimationCompleted", "DispatchStringEvent")})}};
        for (const char* tag : {"ReelWild0", "ReelWild1", "ReelWild2", "Cannon"}) {
            const auto object = New<SceneObject>();
            object->SetActive(false);
            object->Add<TagComponent>().Tag = tag;
            object->Add<Animator>().SetController(controller);
            object->Add<AnimationEvents>();
            object->SetParent(&machine.Api.Owner());
            BeginArt(*object);
        }
        machine.Play(0.3);
        machine.Game().Models.Configure({.ModelStrategies = {"SpinModelStrategy", "RevealOutcomesModelStrategy"}});
        machine.Host->Replies["test/spin"] = R"({"ReelsBySymbolIndex": [[0, 1, 2], [0, 1, 2], [0, 1, 2]],
            "PossibleWildFeature": [{"PerReelRowIndicesForOverlay": [[1], [], [2]]}]})";
        machine.Send("OnSpin");
        machine.Play(3);
    }
    std::string Seen() const {
        std::string seen;
        for (const char* tag : {"ReelWild0", "ReelWild1", "ReelWild2"})
            seen += machine.Game().Tags.Get(tag)->IsActive() ? '1' : '0';
        return seen;
    }

    Ref<AnimatorController> controller = New<AnimatorController>();
    ReelMachine machine{R"({"Strategies": {
        "Wilds": {"Type": "SwapSymbolStrategy", "Strategies": {"ReelSet": "Reels"}, "MetaData": {"SwapSymbolName": "E"}},
        "Shine": {"Type": "AnimateSymbolSubStrategy"},
        "Cannon": {"Type": "OutcomeAnimationControllerStrategy", "Tags": {"AnimationObject": "Cannon"},
                   "Strategies": {"SwapSymbolStrategy": "Wilds", "ReelSet": "Reels", "AnimateSymbolSubStrategy": "Shine"}, "MetaData": {"CuePointTriggerNames": ["Reel2_B_Glow_CuePoint"]}},
        "Rain": {"Type": "MultiOutcomeAnimationControllerStrategy", "Strategies": {"SwapSymbolStrategy": "Wilds"},
                 "Tags": {"AnimationObjectList": ["ReelWild0", "ReelWild1", "ReelWild2"]}}}})"};
};

TEST_F(OutcomeAnimationTest, OneObjectForEachReelThatReveals) {
    EXPECT_EQ(machine.Window(), "ABC ABC ABC");
    machine.Call("Rain PlayAnimationsAtOutcomeReels Fall", 0);
    machine.Play(0.3);
    EXPECT_EQ(Seen(), "101");
    EXPECT_EQ(machine.Window(), "AEC ABC AEC") << "each clip says row 1";
    machine.Play(0.3);
    EXPECT_EQ(Seen(), "000");
    EXPECT_NEAR(machine.Call("Rain PlayAnimationsAtOutcomeReels Fall"), 0.5, 0.05);
    EXPECT_NEAR(machine.Call("Rain PlayAnimationsAtOutcomeReels Silent"), 1, 0.05) << "it never says that it is done";
    EXPECT_NEAR(machine.Call("Rain PlayAnimationsAtOutcomeReels"), 0, 0.05);
    EXPECT_EQ(Seen(), "101") << "without an animation they stay";
}

TEST_F(OutcomeAnimationTest, TheStateIsNamedByTheFirstRow) {
    machine.Game().Tags.Get("Cannon")->SetActive(true);
    machine.Call("Cannon Init");
    SceneObject& look = *machine.Reels().SlotReelStrategies[2]->GetSlotSymbol(1)->SymbolDictionary.At("B");
    auto& shine = look.Add<Animator>();
    shine.SetController(controller);
    EXPECT_NEAR(machine.Call("Cannon PlayAnimationAtOutcomeReelPosition Shoot"), 0.6, 0.05);
    EXPECT_EQ(machine.Window(), "ABC ABC ABE") << "what is revealed on the reel that the clip names";
    EXPECT_EQ(shine.State(), "Glow") << "the symbol that the clip names";
}

} // namespace
} // namespace ZodaDerira2::Testing
