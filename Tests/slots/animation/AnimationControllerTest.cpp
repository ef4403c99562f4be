#include "slots/SlotStage.h"
#include "slots/animation/AnimateObjectOnCuePointStrategy.h"

namespace ZodaDerira2::Testing {
namespace {

// Returns a clip that lasts `seconds`, and sends the event `text` after `at` seconds.
Ref<Clip> MakeClip(float seconds, float at = 0, const std::string& text = "") {
    const auto clip = New<Clip>();
    clip->Length = seconds;
    if (!text.empty()) clip->Content.calls.push_back({at, "DispatchStringEvent", {Value(text)}});
    return clip;
}

struct AnimationControllerTest : testing::Test {
    static void AddAnimators(SlotStage& stage) {
        const auto controller = New<AnimatorController>();
        controller->States = {{"Rest"},
                              {"Open", MakeClip(1, 0.5f, "Open_AnimationCompleted")},
                              {"Cue", MakeClip(0.4f, 0.1f, "L2_Open")},
                              {"Loop", MakeClip(0.3f)}};
        controller->States.back().clip->IsLooping = true;
        controller->Parameters = {{"IsLocked", AnimatorParameterType::Bool}, {"Power", AnimatorParameterType::Int}};
        for (const char* tag : {"Door", "L1", "L2", "L3"}) {
            const auto object = New<SceneObject>();
            object->Add<TagComponent>().Tag = tag;
            object->Add<Animator>().SetController(controller);
            object->Add<AnimationEvents>();
            object->SetParent(stage.Host->Templates.At("_common/zodaderira2/Prefabs/GameRoot").Get());
        }
    }
    std::string StateOf(const char* tag) const {
        return std::string(stage.Game().Tags.Get(tag)->Get<Animator>()->State());
    }

    SlotStage stage{R"({"Stages": {"Entry": {"States": {"InitState": {}}, "Strategies": {
        "List": {"Type": "SceneObjectListStrategy", "Tags": {"SceneObjects": ["L1", "L2", "L3"]}},
        "Lamps": {"Type": "AnimationControllerStrategy", "Tags": {"AnimationObjectList": ["L1", "L2", "L3"]}},
        "Door": {"Type": "AnimateObjectOnCuePointStrategy", "Tags": {"AnimationObject": "Door"},
                 "MetaData": {"CuePointTriggerNames": ["L2_Open"], "IdleAnimationName": "Rest"},
                 "Strategies": {"SceneObjectsList": "List"}}}}}})",
                    AddAnimators};
};

TEST_F(AnimationControllerTest, PlayWaitsForTheClipsCompletionEvent) {
    stage.Play(0.1);
    stage.Call("Door Init");
    const std::pair<const char*, double> cCases[] = {
        {"Play Open", 0.5},          {"Play Open", 0},        {"Play Nothing", 0},
        {"Play Loop", 0.3}, // the Loop clip sends no event, so its length counts
        {"CrossFade Open 0.2", 0.5}, {"CrossFade Open", 0.5}, {"Play Rest", 0},
    };
    for (const auto& [line, seconds] : cCases)
        EXPECT_NEAR(stage.Call("Door " + std::string(line)), seconds, 0.05) << line;
    stage.Call("Door Play Loop", 0.1); // interrupted by the next call
    EXPECT_NEAR(stage.Call("Door Play Open"), 0.5, 0.05);

    stage.Call("Door UseBool IsLocked TRUE");
    stage.Call("Door SetBool IsLocked perhaps");
    stage.Call("Door UseInt Power 2.9");
    const auto& animator = *stage.Game().Tags.Get("Door")->Get<Animator>();
    EXPECT_TRUE(animator.GetBool("IsLocked"));
    EXPECT_EQ(animator.GetInteger("Power"), 2);

    stage.Game().Tags.Get("L2")->SetActive(false);
    EXPECT_NEAR(stage.Call("Lamps PlayGroup Open 1 9"), 0.5, 0.05);
    EXPECT_EQ(StateOf("L1"), "Rest");
    EXPECT_EQ(StateOf("L3"), "Open");
}

TEST_F(AnimationControllerTest, AGroupMayChangeWhileItPlays) {
    stage.Play(0.1);
    auto& lamps = stage.Get<Strategies::AnimationControllerStrategy>("Lamps");
    lamps.AnimationObjectList.insert(lamps.AnimationObjectList.begin() + 1, &stage.Add("Spare"));
    stage.Call("Lamps PlayGroup Open", 0.1);
    stage.world.Destroy(*lamps.AnimationObjectList[1]);
    lamps.AnimationObjectList.clear();
    stage.Play(1.5);
    EXPECT_EQ(StateOf("L2") + StateOf("L3"), "OpenOpen");
}

TEST_F(AnimationControllerTest, CuePointsAnimateTheNamedObjects) {
    stage.Play(0.1);
    stage.Call("Door Init");
    stage.Call("Door Play Cue");
    EXPECT_EQ(StateOf("L1") + StateOf("L2") + StateOf("L3"), "RestOpenRest");
    stage.Call("Door Reset");
    EXPECT_EQ(StateOf("L2"), "Rest");
}

} // namespace
} // namespace ZodaDerira2::Testing
