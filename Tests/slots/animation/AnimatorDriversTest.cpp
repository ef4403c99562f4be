#include "slots/animation/AnimatorDrivers.h"

#include "engine/scene/MethodCall.h"
#include "slots/SlotStage.h"

namespace ZodaDerira2::Testing {
namespace {

struct AnimatorDriversTest : testing::Test {
    AnimatorDriversTest() {
        controller->States = {{"Rest"}, {"A"}, {"B"}, {"C"}};
        controller->Parameters = {{"Power", AnimatorParameterType::Int}, {"Heat", AnimatorParameterType::Float}};
        for (const char* state : {"A", "B", "C"}) {
            controller->Transitions.push_back({.to = state, .when = {{controller->Parameters.size()}}});
            controller->Parameters.push_back({state, AnimatorParameterType::Trigger});
        }
    }
    SceneObject& Add(const std::string& component) {
        const auto model =
            stage.ReadTemplate(R"({"name": "Lamp", "components": [{"type": "Animator"}, )" + component + "]}");
        model->Get<Animator>()->SetController(controller);
        return *model->Instantiate(&stage.View().Owner());
    }
    // Returns the state that the last trigger started, or "Rest" if none has fired. Then resets the state to "Rest".
    std::string TakeState(SceneObject& lamp) {
        stage.Frame();
        auto& animator = *lamp.Get<Animator>();
        const std::string state(animator.State());
        animator.Play("Rest");
        return state;
    }

    SlotStage stage{"{}"};
    Ref<AnimatorController> controller = New<AnimatorController>();
};

TEST_F(AnimatorDriversTest, RandomTriggersFollowTheirWeights) {
    stage.Play(0.1);
    SceneObject& lamp = Add(R"({"type": "RandomAnimationSelector", "_randomIdleWeight": 50,
                                "_animationTriggers": ["A", "B", "C"], "_animationTriggerWeights": [1, 3]})");
    std::map<std::string, int> fired;
    for (int i = 0; i < 400; ++i) {
        CallMethod(lamp, "TriggerRandomAnimation");
        ++fired[TakeState(lamp)];
    }
    EXPECT_NEAR(fired["A"], 50, 20);
    EXPECT_NEAR(fired["B"], 150, 35);
    EXPECT_EQ(fired["C"], 0);
}

TEST_F(AnimatorDriversTest, EventsAndComponentsSetParametersAndTriggers) {
    stage.Play(0.1);
    SceneObject& lamp = Add(R"({"type": "EventTriggersAnimation", "_eventName": "Cheer", "_animationTrigger": "A"},
        {"type": "RandomAnimationInt", "_minimumValue": 2, "_maximumValue": 4, "_animationParameter": "Power"},
        {"type": "AnimatorSetFloat", "Target": "", "Name": "Heat", "Value": 0.5},
        {"type": "AnimatorSetTrigger", "Target": "", "Name": "B", "Value": true})");
    const auto& animator = *lamp.Get<Animator>();
    EXPECT_TRUE(animator.GetInteger("Power") >= 2 && animator.GetInteger("Power") <= 4);
    stage.Frame();
    stage.Api.DispatchEvent("Cheer");
    stage.Frame();
    EXPECT_EQ(animator.State(), "A");
    EXPECT_EQ(animator.GetFloat("Heat"), 0.5f);
    std::string states;
    for (const bool value : {true, false, true, true}) {
        lamp.Get<AnimatorSetTrigger>()->Value = value;
        states += TakeState(lamp)[0];
    }
    EXPECT_EQ(states, "ARBR") << "the trigger must fire only when its value becomes true";
}

} // namespace
} // namespace ZodaDerira2::Testing
