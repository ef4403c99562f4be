#include "client/fixtures/BinderFixture.h"
#include "engine/render/Collider.h"
#include "engine/ui/Image.h"
#include "screens/binding/binders/ColorBinders.h"
#include "screens/binding/binders/KeyConditions.h"
#include "screens/binding/binders/PlaceBinders.h"

using testing::ElementsAre;

namespace Brackwen::Client {

namespace {

struct VisibilityBindersTest : BinderFixture {
    SceneObject& box = Child("Box");
    SceneObject& target = Child("Target", &box);

    bool IsShown() {
        stage.Frame();
        return target.IsActiveSelf();
    }
};

} // namespace

TEST_F(VisibilityBindersTest, ComparesNumbers) {
    using enum ComparisonOperators;
    constexpr struct {
        ComparisonOperators operation;
        bool below, equal, above;
    } cCases[] = {{Equals, false, true, false},      {NotEquals, true, false, true},
                  {LessThan, true, false, false},    {LessThanOrEqualTo, true, true, false},
                  {GreaterThan, false, false, true}, {GreaterThanOrEqualTo, false, true, true},
                  {AlwaysTrue, true, true, true},    {NeverTrue, false, false, false}};
    const auto value = Model<FloatModel>("Value", 0.0f);
    for (const auto& each : cCases) {
        const auto& binder = Put<LogicalVisibilityBinder>(box, "Value", [&](auto& b) {
            b.Target = &target;
            b.Operation = each.operation;
            b.ComparisonValue = 2.5f;
            b.Inverse = true;
        });
        for (const auto& [number, wanted] : {std::pair(2.49f, each.below), {2.5f, each.equal}, {2.51f, each.above}}) {
            value->Set(number);
            EXPECT_EQ(IsShown(), !wanted) << static_cast<int>(each.operation) << " " << number;
        }
        stage.Game.DestroyNow(const_cast<LogicalVisibilityBinder&>(binder));
    }
}

TEST_F(VisibilityBindersTest, ShowsTheTargetWhenAValueIsReachedOrLeft) {
    const auto run = [&](bool onTo, bool onFrom, int32_t watched, std::vector<int32_t> values) {
        const auto value = New<IntModel>(values[0]);
        data->AddModel("Once" + std::to_string(onTo) + std::to_string(values[0]), value);
        auto& binder = Put<ToggleVisibilityBinder>(box, "", [&](auto& b) {
            b.DataKey = DataKeyRoot::Parse("Once" + std::to_string(onTo) + std::to_string(values[0]));
            b.Target = &target;
            b.ComparisonValue = watched;
            b._setOnChangeToValue = onTo;
            b._setOnChangeFromValue = onFrom;
        });
        std::vector<bool> fired;
        for (const int32_t next : values) {
            target.SetActive(false);
            value->Set(next);
            fired.push_back(IsShown());
        }
        stage.Game.DestroyNow(binder);
        return fired;
    };
    EXPECT_THAT(run(true, false, 1, {0, 1, 2, 0, 1}), ElementsAre(false, true, false, false, true));
    EXPECT_THAT(run(false, true, 2, {2, 3, 4, 2, 5}), ElementsAre(false, true, false, false, true));
    EXPECT_THAT(run(false, true, 2, {7, 8}), ElementsAre(true, false));
}

TEST_F(VisibilityBindersTest, SeveralValuesCanBeCombined) {
    const Ref<BoolModel> values[] = {Model<BoolModel>("A"), Model<BoolModel>("B"), Model<BoolModel>("C")};
    auto& binder = Put<MultiKeyVisibilityBinder>(box, "", [&](auto& b) {
        b.DataKeys = {{DataKeyRoot::Parse("A")}, {DataKeyRoot::Parse("B")}, {DataKeyRoot::Parse("C")}};
        b.Target = &target;
    });
    const auto shown = [&](bool a, bool b, bool c) {
        values[0]->Set(a), values[1]->Set(b), values[2]->Set(c);
        stage.Frame();
        std::vector<bool> results;
        for (const eLogicalType op : {eLogicalType::AND, eLogicalType::OR, eLogicalType::XOR}) {
            binder.LogicalOp = op;
            values[0]->Set(!a), values[0]->Set(a); // causes an update without changing the value
            results.push_back(IsShown());
        }
        return results;
    };
    EXPECT_THAT(shown(true, true, true), ElementsAre(true, true, false));
    EXPECT_THAT(shown(false, true, false), ElementsAre(false, true, true));
    EXPECT_THAT(shown(false, false, false), ElementsAre(false, false, false));
}

TEST_F(VisibilityBindersTest, ConditionsShareBindersAndCanBeDelayed) {
    const auto isNew = Model<BoolModel>("IsNew", true), isSold = Model<BoolModel>("IsSold");
    const JsonObject fields =
        JsonValue::Parse(R"({"DataKeys": ["IsNew", {"Key": "IsSold", "Inverse": true}]})").As<JsonObject>();
    Put<ComponentMultiKeyVisibilityBinder>(box, "", [&](auto& b) {
        stage.Screens.Fields.Read(b, fields);
        b.Target = &target.Add<Image>();
        b.ResultInverse = true;
    });
    Put<MultiKeyTargetDelayedVisibilityBinder>(box, "", [&](auto& b) {
        stage.Screens.Fields.Read(b, fields);
        b.Targets = {{.Target = &target}, {.Inverse = true, .Target = &Child("Other", &box)}};
    });
    EXPECT_EQ(box.GetAllBelow<BoolBinder>().size(), 2u);
    stage.Play(1.1);
    EXPECT_FALSE(target.Get<Image>()->IsEnabled());
    isSold->Set(true);
    stage.Play(0.9);
    EXPECT_TRUE(target.Get<Image>()->IsEnabled());
    EXPECT_TRUE(target.IsActiveSelf());
    stage.Play(0.2);
    EXPECT_FALSE(target.IsActiveSelf());
    EXPECT_TRUE(box.Find("Other")->IsActiveSelf());
}

TEST_F(VisibilityBindersTest, FadesCanBeReversed) {
    const auto value = Model<BoolModel>("Value", true);
    auto& binder = Put<VisibilityFadeBinder>(box, "Value", [&](auto& b) { b.Target = &target; });
    auto& group = target.Add<CanvasGroup>();
    stage.Frame();
    value->Set(false);
    stage.Play(0.1);
    EXPECT_GT(group.Alpha, 0);
    value->Set(true);
    stage.Play(0.35);
    EXPECT_EQ(group.Alpha, 1);
    value->Set(false);
    stage.Play(0.15);
    EXPECT_TRUE(target.IsActiveSelf());
    stage.Play(0.2);
    EXPECT_FALSE(target.IsActiveSelf());

    value->Set(true);
    stage.Play(0.35);
    value->Set(false);
    // During this fade-out, the binder is bound to another model, whose value is true.
    stage.Play(0.1);
    const auto other = Model<BoolModel>("Other", true);
    binder.DataKey = DataKeyRoot::Parse("Other");
    binder.Rebind();
    EXPECT_EQ(group.Alpha, 1);
    stage.Play(0.35);
    EXPECT_TRUE(target.IsActiveSelf());

    group.Alpha = 0; // the target is transparent, but would still take taps
    binder.DataKey = DataKeyRoot::Parse("Value");
    binder.Rebind();
    EXPECT_FALSE(target.IsActiveSelf());
}

TEST_F(VisibilityBindersTest, SetsInteractivityAndTint) {
    const auto level = Model<IntModel>("Level", 4), needed = Model<IntModel>("Needed", 4);
    auto& group = box.Add<CanvasGroup>();
    auto& image = target.Add<Image>();
    Put<LogicalInteractivityBinder>(box, "Level", [](auto& b) {
        b.Operation = ComparisonOperators::GreaterThan;
        b.ComparisonValue = 4;
    });
    Put<LogicalComparisonImageTintBinder>(target, "Level", [](auto& b) {
        b.Operation = ComparisonOperators::LessThan;
        b.ComparisonValue = DataKeyRoot::Parse("Needed");
        b.TrueColor = Color{1, 0, 0, 1}, b.FalseColor = Color{0, 1, 0, 0.5f};
    });
    stage.Frame();
    EXPECT_FALSE(group.Interactable);
    EXPECT_EQ(image._color, (Color{0, 1, 0, 0.5f}));
    needed->Set(6), level->Set(5);
    stage.Frame();
    EXPECT_TRUE(group.Interactable);
    EXPECT_EQ(image._color, (Color{1, 0, 0, 1}));
}

TEST_F(VisibilityBindersTest, DisablesColliders) {
    const auto open = Model<BoolModel>("Open", false);
    const auto& collider = box.Add<Engine::Collider>();
    box.Add<CanvasGroup>();
    Put<InteractivityBinder>(box, "Open", [](auto&) {});
    stage.Frame();
    EXPECT_FALSE(collider.IsEnabled());
    open->Set(true);
    stage.Frame();
    EXPECT_TRUE(collider.IsEnabled());
}

TEST_F(VisibilityBindersTest, MovedObjectsReturnToTheirPosition) {
    const auto tab = Model<IntModel>("Tab", 2);
    target.Place.position = {10, 20};
    Put<LogicalPositionBinder>(target, "Tab", [](auto& b) {
        b.ComparisonValue = 2;
        b.PositionIfTrue = {0, 90};
        b.TweenToPosition = true;
    });
    stage.Play(0.3);
    EXPECT_EQ(target.Place.position, (Vec2{0, 90})) << "the object must move if the condition is true from the start";
    tab->Set(1);
    stage.Play(0.1);
    EXPECT_LT(target.Place.position.y, 90);
    tab->Set(2);
    stage.Play(0.05);
    tab->Set(1);
    stage.Play(0.3);
    EXPECT_EQ(target.Place.position, (Vec2{10, 20}));
}

TEST_F(VisibilityBindersTest, APanelLeavesSpaceForTheKeyboard) {
    const auto isTyping = Model<IntModel>("Typing");
    target.Place = {.anchorMin = {0, 0}, .anchorMax = {1, 1}, .size = {0, 0}};
    box.Place = {.size = {400, 1000}};
    stage.Device->KeyboardHeight = stage.Device->Size.y * 0.4f;
    Put<OnScreenKeyboardBinder>(target, "Typing", [](auto& b) { b.ComparisonValue = 1; });
    stage.Play(0.6);
    const auto edge = [&] { return OffsetsOf(target.Place).low.y; };
    EXPECT_EQ(edge(), 0);
    isTyping->Set(1);
    stage.Frame();
    EXPECT_NEAR(edge(), 400, 0.1);
    isTyping->Set(0);
    stage.Play(0.4);
    EXPECT_NEAR(edge(), 400, 0.1);
    isTyping->Set(1);
    stage.Play(0.6);
    EXPECT_NEAR(edge(), 400, 0.1) << "the panel must stay up, because the keyboard has opened again";
    isTyping->Set(0);
    stage.Play(0.6);
    EXPECT_NEAR(edge(), 0, 0.1);
}

} // namespace Brackwen::Client
