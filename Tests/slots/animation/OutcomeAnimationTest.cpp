#include "slots/animation/OutcomeAnimationControllers.h"

#include "slots/reels/ReelMachine.h"

namespace ZodaDerira2::Testing {
namespace {

// The reply reveals a symbol in row 1 of reel 0 and in row 2 of reel 2.
struct OutcomeAnimationTest : testing::Test {
    OutcomeAnimationTest() {
        const auto clip = [](std::vector<MotionCall> calls) {
            const auto made = New<Clip>();
            made->Length = 1;
            made->Content.calls = std::move(calls);
            return made;
        };
        const auto sendAt = [](float at, const char* text, const char* method = "DispatchAnimatorStringEvent") {
            return MotionCall{at, method, {Value(std::string(text))}};
        };
        controller->States = {{"Rest"},
                              {"Fall", clip({sendAt(0.2f, "_CuePoint1"), sendAt(0.5f, "Fall_AnimationCompleted")})},
                              {"Silent", clip({})},
                              {"Glow"},
                              {"Shoot2", clip({sendAt(0.3f, "Reel2_B_Glow_CuePoint", "DispatchStringEvent"),
                                               sendAt(0.6f, "Shoot2_AnimationCompleted", "DispatchStringEvent")})}};
        for (const char* tag : {"ReelWild0", "ReelWild1", "ReelWild2", "Cannon"}) {
            const auto object = New<SceneObject>();
            object->SetActive(false);
            object->Add<TagComponent>().Tag = tag;
            object->Add<Animator>().SetController(controller);
            object->Add<AnimationEvents>();
            object->SetParent(&machine.Api.Owner());
            InitializeArt(*object);
        }
        machine.Play(0.3);
        machine.Game().Models.Configure({.ModelStrategies = {"SpinModelStrategy", "RevealOutcomesModelStrategy"}});
        machine.Host->Replies["test/spin"] = R"({"ReelsBySymbolIndex": [[0, 1, 2], [0, 1, 2], [0, 1, 2]],
            "PossibleWildFeature": [{"PerReelRowIndicesForOverlay": [[1], [], [2]]}]})";
        machine.Send("OnSpin");
        machine.Play(3);
    }
    std::string ActiveWilds() const {
        std::string active;
        for (const char* tag : {"ReelWild0", "ReelWild1", "ReelWild2"})
            active += machine.Game().Tags.Get(tag)->IsActive() ? '1' : '0';
        return active;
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

TEST_F(OutcomeAnimationTest, AnimatesOneObjectForEachRevealingReel) {
    EXPECT_EQ(machine.Window(), "ABC ABC ABC");
    machine.Call("Rain PlayAnimationsAtOutcomeReels Fall", 0);
    machine.Play(0.3);
    EXPECT_EQ(ActiveWilds(), "101");
    EXPECT_EQ(machine.Window(), "AEC ABC AEC") << "symbols must be replaced in the row named by the cue points";
    machine.Play(0.3);
    EXPECT_EQ(ActiveWilds(), "000");
    EXPECT_NEAR(machine.Call("Rain PlayAnimationsAtOutcomeReels Fall"), 0.5, 0.05);
    EXPECT_NEAR(machine.Call("Rain PlayAnimationsAtOutcomeReels Silent"), 1, 0.05)
        << "without a completion event, the call must wait for the end of the clip";
    EXPECT_NEAR(machine.Call("Rain PlayAnimationsAtOutcomeReels"), 0, 0.05);
    EXPECT_EQ(ActiveWilds(), "101") << "without an animation, the objects must stay active";
    machine.Call("Rain PlayAnimationsAtOutcomeReels Fall", 0.1);
    machine.world.DestroyNow(machine.Get<AViewStrategy>("Rain"));
    EXPECT_EQ(ActiveWilds(), "000") << "objects that the next stage may use must be hidden";
}

TEST_F(OutcomeAnimationTest, TheAnimatorStateIsChosenByTheFirstRevealedRow) {
    machine.Game().Tags.Get("Cannon")->SetActive(true);
    machine.Call("Cannon Init");
    SceneObject& symbol = *machine.Reels().SlotReelStrategies[2]->GetSlotSymbol(1)->SymbolDictionary.At("B");
    auto& animator = symbol.Add<Animator>();
    animator.SetController(controller);
    EXPECT_NEAR(machine.Call("Cannon PlayAnimationAtOutcomeReelPosition Shoot"), 0.6, 0.05);
    EXPECT_EQ(machine.Window(), "ABC ABC ABE") << "only the reel named by the clip's cue point may reveal its outcome";
    EXPECT_EQ(animator.State(), "Glow") << "the symbol named by the clip's cue point must be animated";
}

} // namespace
} // namespace ZodaDerira2::Testing
