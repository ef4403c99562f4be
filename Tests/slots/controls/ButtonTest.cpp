#include "engine/testing/Pictures.h"
#include "engine/ui/Layout.h"
#include "slots/SlotStage.h"
#include "slots/controls/AttachToAnchorStrategy.h"
#include "slots/controls/BaseButton.h"
#include "slots/controls/MessageStrategy.h"
#include "slots/effects/RendererGroups.h"
#include "slots/scene/SceneObjects.h"
#include "slots/screens/LayoutHelpers.h"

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

TEST(SlotButtonTest, ATapKeepsTheScaleSetByOtherComponents) {
    SlotStage stage(R"({"Stages": {"Entry": {"States": {"InitState": {}}, "Strategies": {
        "Centre": {"Type": "AttachToAnchorStrategy", "MetaData": {"AnchorLocation": "MiddleCenter", "Scale": "2,2,1"}}}}}})");
    stage.Player().Play(0.1);
    const auto built = stage
                           .ReadTemplate(R"({"name": "Button", "place": {"size": [80, 80]}, "components": [
        {"type": "Image"}, {"type": "BaseButton"}, {"type": "SlicedSpriteLayoutSizer", "widthMultiplier": 1.5}],
        "children": [{"name": "Label"}]})")
                           ->Instantiate(&stage.View().Owner());
    const auto tap = [&](const std::function<void()>& change = [] {}) {
        stage.Player().Play(0.6);
        stage.Player().Tap("Panel/GameRoot/Button");
        change(); // while the button returns from its pressed size
        stage.Play(0.1);
        return built->Place.scale;
    };
    EXPECT_EQ(tap(), (Vec2{1.5f, 1}));
    auto& sizer = *built->Get<SlicedSpriteLayoutSizer>();
    const auto widenTo = [&](float width) { // as a script does
        sizer.GetType().FindField("widthMultiplier")->Write(Place(sizer), width);
        sizer.FieldsChanged();
    };
    EXPECT_EQ(tap([&] { widenTo(2); }), (Vec2{2, 1}));
    const auto widenWhileHidden = [&] {
        built->SetActive(false);
        widenTo(3);
        built->SetActive(true);
    };
    EXPECT_EQ(tap(widenWhileHidden), (Vec2{3, 1}));
    built->Place.scale = {};
    widenTo(2);
    EXPECT_EQ(built->Place.scale, Vec2()) << "a button that a script has shrunk to nothing must stay hidden";
    built->Add<LayoutElement>()._preferred = {100, 80};
    built->Add<SpriteLayoutScaler>();
    EXPECT_NEAR(tap().x, 0.8f, 0.001f);
    stage.Get<AttachToAnchorStrategy>("Centre").AttachObjects = {built.Get()};
    EXPECT_EQ(tap([&] { stage.Call("Centre Attach"); }), (Vec2{2, 2}));
    EXPECT_EQ(tap(), (Vec2{2, 2}));
}

TEST(SlotButtonTest, ATapKeepsTheWidthOfTheButtonsTarget) {
    SlotStage stage("{}");
    stage.Player().Play(0.1);
    const auto built = stage
                           .ReadTemplate(R"({"name": "Button", "components": [
        {"type": "Image"}, {"type": "BaseButton", "TargetScaleObject": "Art"}], "children": [
            {"name": "Art", "components": [{"type": "SlicedSpriteLayoutSizer", "widthMultiplier": 2}],
             "children": [{"name": "Label"}]}]})")
                           ->Instantiate(&stage.Api.Owner());
    stage.Player().Play(0.6);
    stage.Player().Tap("Panel/Button");
    stage.Play(0.1);
    EXPECT_EQ(built->Find("Art")->Place.scale, (Vec2{2, 1}));
}

TEST(SlotButtonTest, ACurvedTextCanBeAButton) {
    SlotStage stage("{}");
    stage.Player().Play(0.1);
    const auto built = stage
                           .ReadTemplate(R"({"name": "Button", "components": [{"type": "BaseButton"}], "children": [
        {"name": "Text", "place": {"size": [300, 80]}, "components": [{"type": "Label", "_text": "SPIN"},
                                                                      {"type": "CurvedTextCmpt"}]}]})")
                           ->Instantiate(&stage.Api.Owner());
    const auto presses = New<Presses>();
    built->Get<BaseButton>()->ButtonPressedEvent.Add({presses.Get(), &Presses::Count});
    stage.Play(0.6);
    stage.Player().Tap("Panel/Button/Text");
    EXPECT_EQ(presses->count, 1);
    stage.Play(0.1);
    const Bitmap before = stage.Picture();
    built->Add<MultiObjectColorControl>().SetColorPicker({1, 0, 0, 1});
    EXPECT_EQ(Compare(before, stage.Picture()).most, 0) << "only the letters are visible";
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
