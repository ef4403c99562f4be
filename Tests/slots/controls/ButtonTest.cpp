#include "slots/SlotStage.h"
#include "slots/controls/AttachToAnchorStrategy.h"
#include "slots/controls/BaseButton.h"
#include "slots/controls/MessageStrategy.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Testing {
namespace {

using namespace Strategies;

struct Presses : Object {
    void Count(Ref<BaseButton>) { ++count; }
    int count = 0;
};

TEST(SlotButtonTest, ATapShrinksTheButtonAndIsReportedOnce) {
    SlotStage stage("{}");
    const auto built = stage
                           .ReadTemplate(R"({"name": "Button", "place": {"scale": [2, 2], "size": [80, 80]},
        "components": [{"type": "Image"}, {"type": "BaseButton"}], "children": [{"name": "Label"}]})")
                           ->Instantiate(&stage.Api.Owner());
    auto& button = *built->Get<BaseButton>();
    const auto presses = New<Presses>();
    button.ButtonPressedEvent.Add({presses.Get(), &Presses::Count});

    stage.Player().Press("Panel/Button");
    stage.Play(0.1);
    EXPECT_FLOAT_EQ(built->Place.scale.x, 1.8f);
    EXPECT_EQ(presses->count, 0);
    stage.Player().Release();
    stage.Play(0.1);
    EXPECT_FLOAT_EQ(built->Place.scale.x, 2);
    EXPECT_EQ(presses->count, 1);

    button.SetButtonEnabled(false);
    stage.Player().Tap("Panel/Button");
    EXPECT_EQ(presses->count, 1);

    button.ChangeState(ButtonStateEnum::Pressed, true, true);
    button.ChangeState(ButtonStateEnum::Pressed, true, true);
    EXPECT_EQ(presses->count, 2);
    button.MayChangeState = [](ButtonStateEnum state) { return state != ButtonStateEnum::Down; };
    button.ChangeState(ButtonStateEnum::Down, true, true);
    EXPECT_EQ(button.CurrentState(), ButtonStateEnum::Pressed);
}

TEST(AnchorTest, ControlsAtTheSameAnchorAreSpaced) {
    SlotStage stage(R"({"Stages": {"Entry": {"States": {"InitState": {}}, "Strategies": {
        "Corner": {"Type": "AttachToAnchorStrategy", "MetaData": {"AnchorLocation": "lowercenter", "Offset": "10,20,5",
                   "OffsetPerObject": "0,-100,0"}},
        "Wrong": {"Type": "AttachToAnchorStrategy", "MetaData": {"AnchorLocation": "Cellar"}}}}}})");
    stage.Player().Play(0.1);
    auto& corner = stage.Get<AttachToAnchorStrategy>("Corner");
    EXPECT_EQ(corner.GetOffsetForObject("SpinButton"), (Vec3{10, 20, 5}));
    EXPECT_EQ(corner.GetOffsetForObject("Betsicle"), (Vec3{10, -80, 5}));
    EXPECT_EQ(corner.GetOffsetForObject("SpinButton"), (Vec3{10, 20, 5}));

    stage.Host->Templates.Add("test/Lever", stage.ReadTemplate(R"({"name": "Lever"})"));
    Ref<SceneObject> lever;
    stage.Api.StartRoutine(corner.BuildControl("SpinButton", "test", "Lever", lever));
    stage.Play(0.1);
    ASSERT_TRUE(lever);
    EXPECT_EQ(LocalPosition(*lever), (Vec3{10, 20, -150}));
    EXPECT_EQ(lever->WorldPosition().y, 20 - 640);

    for (const auto& [name, location] : std::initializer_list<std::pair<const char*, std::optional<AnchorLocation>>>{
             {"LowerCenter", AnchorLocation::LowerCenter},
             {"7", AnchorLocation::LowerCenter},
             {"9", AnchorLocation::None},
             {"10", std::nullopt}})
        EXPECT_EQ(TryParseAnchor(name), location) << name;
    MoveToAnchor(*lever, stage.View().Owner(), AnchorLocation::UpperRight, {-20, 0, 0});
    EXPECT_EQ(LocalPosition(*lever), (Vec3{340, 1280, -150})); // still relative to the anchor LowerCenter
}

TEST(MessageTest, ThePromptIsShownWhenThePlayerIsIdle) {
    SlotStage stage(R"({"Stages": {"Entry": {"Strategies": {"Prompt": {"Type": "PlayerInactiveMessageStrategy",
                "Tags": {"MessageObject": "Prompt"}, "MetaData": {"MessageText": "Spin!", "WaitPeriodAfterActivity": 2}}},
            "States": {"InitState": {"EnterSequence": ["wait Prompt Init", "wait Prompt HideMessage",
                                                       "call Prompt WaitUntilPlayerIsInactive"], "Transition": {"OnTap": "Tap"}},
                       "Tap": {"EnterSequence": ["wait Prompt PlayerIsActive"], "Transition": {"OnTap": "Tap"}}}}}})",
                    [](SlotStage& prepared) {
                        prepared
                            .ReadTemplate(
                                R"({"name": "Prompt", "components": [{"type": "TagComponent", "Tag": "Prompt"}],
                                          "children": [{"name": "Text", "components": [{"type": "Label"}]}]})")
                            ->SetParent(prepared.Host->Templates.At("_common/zodaderira2/Prefabs/GameRoot").Get());
                    });
    const auto isShown = [&] { return stage.View().Owner().Find("Prompt/Text")->IsActive(); };
    stage.Play(4.9);
    EXPECT_FALSE(isShown());
    stage.Play(0.3);
    EXPECT_TRUE(isShown());
    EXPECT_EQ(stage.View().Owner().Find("Prompt/Text")->Get<Label>()->_text, "Spin!");
    for (int taps = 0; taps < 3; ++taps) {
        stage.Api.DispatchEvent(CoreEvents::CHANGE_STATE, std::string("OnTap"));
        stage.Play(1.8);
        EXPECT_FALSE(isShown());
    }
    stage.Play(0.4);
    EXPECT_TRUE(isShown());
}

} // namespace
} // namespace ZodaDerira2::Testing
