#include "engine/ui/Image.h"
#include "engine/ui/LineRendererPath.h"
#include "runtime/text/Format.h"
#include "slots/SlotStage.h"
#include "slots/effects/EaseType.h"
#include "slots/effects/FillLineRenderer.h"
#include "slots/effects/RendererGroups.h"
#include "slots/scene/MaterialOverrideController.h"

#include <cmath>

namespace ZodaDerira2::Testing {
namespace {

struct ObjectEffectsTest : testing::Test {
    ObjectEffectsTest() {
        stage.Player();
        stage.Play(0.1);
    }
    // Adds an object with the given components and three child images, "A", "B" and "C".
    SceneObject& AddEffect(const std::string& components, const std::string& place = "{}") {
        const auto part = [](const char* name, int x) {
            return Format(R"({{"name": "{0}", "place": {{"position": [{1}, 0], "size": [20, 10]}},
                              "components": [{{"type": "Image"}}]}})",
                          name, x);
        };
        const auto made = stage
                              .ReadTemplate(R"({"name": "Effect", "place": )" + place + R"(, "components": [)" +
                                            components + R"(], "children": [)" + part("A", 100) + "," + part("B", 200) +
                                            "," + part("C", 300) + "]}")
                              ->Instantiate(&stage.View().Owner());
        InitializeArt(*made);
        return *made;
    }
    static std::string Active(const SceneObject& effect) {
        std::string active;
        for (const auto& child : effect.Children())
            if (child->IsActiveSelf()) active += child->Name;
        return active;
    }

    SlotStage stage{"{}"};
};

TEST_F(ObjectEffectsTest, TheActivationSwitchHidesObjectsInTurn) {
    SceneObject& effect = AddEffect(R"({"type": "ActivationSwitch", "activate": false, "deactivate": true,
        "switchActivityOnThese": ["A", "C"], "minStartDelay": 0.2, "maxStartDelay": 0.2,
        "minDelayBetweenSwitch": 0.3, "maxDelayBetweenSwitch": 0.3})");
    std::string seen;
    for (int i = 0; i < 7; ++i) {
        stage.Play(0.1);
        seen += Active(effect) + ' ';
    }
    EXPECT_EQ(seen, "ABC BC BC BC B B B ");
    SceneObject& both =
        AddEffect(R"({"type": "ActivationSwitch", "deactivate": true, "switchActivityOnThese": ["A"]})");
    stage.Play(0.1);
    EXPECT_EQ(Active(both), "ABC");
}

TEST_F(ObjectEffectsTest, TimersDestroyOrDisableObjects) {
    const auto isActive = [](const Handle<SceneObject>& object) { return object && object->IsActive(); };
    const Handle<SceneObject> destroyed = &AddEffect(R"({"type": "ObjectDestroyTimer", "LifeTime": 0.5})"),
                              hidden = &AddEffect(R"({"type": "ObjectDisableTimer", "LifeTime": 0.5})"),
                              unpausable = &AddEffect(
                                  R"({"type": "ObjectDestroyTimer", "LifeTime": 0.5}, {"type": "UnpausableEffect"})"),
                              switchedOff = &AddEffect(R"({"type": "ObjectDestroyTimer"})");
    stage.world.GameTime.TimeScale = 0;
    switchedOff->SetActive(false);
    stage.Play(0.7);
    EXPECT_TRUE(isActive(destroyed) && isActive(hidden));
    EXPECT_FALSE(unpausable || switchedOff);
    stage.world.GameTime.TimeScale = 1;
    stage.Play(0.7);
    EXPECT_FALSE(destroyed || isActive(hidden));
    EXPECT_TRUE(hidden);
}

TEST_F(ObjectEffectsTest, MotionComponentsMoveAndTurnObjects) {
    const struct {
        const char* component;
        Vec3 place; // expected world position of the effect after one second
        float turn;
    } cases[] = {
        {R"({"type": "AutoRotate", "RotateSpeedZ": 30})", {50, 0, 0}, 30},
        {R"({"type": "AutoRotate", "RotateSpeedZ": 30, "Enabled": false})", {50, 0, 0}, 0},
        {R"({"type": "Rotate"})", {50, 0, 0}, -15},
        {R"({"type": "RepeatingMotion", "endPosition": [250, 80, 0], "x": true, "MoveRate": 2})", {150, 0, 0}, 0},
        {R"({"type": "OffsetRandom", "xRangeMin": 5, "xRangeMax": 5, "yRangeMin": -3, "yRangeMax": -3})",
         {55, -3, 0},
         0},
    };
    for (const auto& [component, place, turn] : cases) {
        SceneObject& effect = AddEffect(component);
        effect.Place.position = {50, 0}; // effects are often positioned after they have been built
        stage.Play(1);
        EXPECT_NEAR(effect.WorldPosition().x, place.x, 3) << component;
        EXPECT_NEAR(effect.WorldPosition().y, place.y, 1) << component;
        EXPECT_NEAR(effect.Place.turn.z, turn, 1) << component;
    }
    const SceneObject& tilted =
        AddEffect(R"({"type": "Rotate", "rotationSpeedPerSecond": 90})", R"({"turn": [90, 0, 0]})");
    stage.Play(1);
    EXPECT_NEAR(tilted.Find("A")->WorldPosition().y, 0, 3) << "the object must rotate about its own axis";
    SceneObject& leader = AddEffect(R"({"type": "TagComponent", "Tag": "Led"})");
    const SceneObject& follower =
        AddEffect(R"({"type": "FollowTransform", "targetTag": "Led", "followOffest": [0, 7, 0]})");
    leader.Place.position.x = 90;
    stage.Frame();
    EXPECT_EQ(follower.WorldPosition(), (Vec3{90, 7, 0}));
    SceneObject& back = AddEffect(R"({"type": "Reposition"})", R"({"position": [50, 0]})");
    back.Place.position.x = 400;
    back.SetActive(false);
    EXPECT_EQ(back.Place.position.x, 50);
}

// The bob swings from side to side, and is never farther from the pivot than the length of the rope.
TEST_F(ObjectEffectsTest, APendulumSwings) {
    const SceneObject& effect = AddEffect(R"({"type": "Pendulum", "Pivot": "A", "Bob": "B"})");
    float min = 100, max = 0, lowest = 0;
    for (int i = 0; i < 300; ++i) {
        stage.Frame();
        const Vec3 rope = effect.Find("B")->WorldPosition() - effect.Find("A")->WorldPosition();
        ASSERT_LT(Dot(rope, rope), 100.1f * 100.1f);
        min = std::min(min, rope.x), max = std::max(max, rope.x), lowest = std::min(lowest, rope.y);
    }
    EXPECT_LT(min, -60);
    EXPECT_LT(lowest, -99);
}

TEST_F(ObjectEffectsTest, AnchorsAndFoldersPlaceObjects) {
    const SceneObject& anchored = AddEffect(R"({"type": "ObjectCommandAnchor", "toggle": true, "objectToCommand": "A",
                                           "anchor": "UpperRight"})");
    const SceneObject& beside = AddEffect(R"({"type": "RendererBoundsAnchor", "Target": "B", "AnchorLocation": "Right",
                                         "Padding": 5, "WithBoundSize": false})");
    const SceneObject& folded = AddEffect(R"({"type": "ObjectFolder", "rootFold": ["A"], "foldNormal": ["B"],
                                         "foldReverse": ["C"], "fold": 90})");
    const Vec3 middle = beside.Find("B")->WorldPosition();
    stage.Play(0.05);
    EXPECT_EQ(anchored.Find("A")->WorldPosition(), (Vec3{360, 640, 0}));
    EXPECT_NEAR(beside.WorldPosition().x, middle.x + 15, 0.1);
    EXPECT_EQ(beside.WorldPosition().y, middle.y);
    EXPECT_EQ(folded.Find("A")->Place.turn.y, 45);
    EXPECT_EQ(folded.Find("B")->Place.turn.y, 90);
    EXPECT_EQ(folded.Find("C")->Place.turn.y, -90);
}

TEST_F(ObjectEffectsTest, ComponentsChangeAllPicturesBelowThem) {
    SceneObject& effect = AddEffect(R"({"type": "MultiObjectColorControl", "colorPicker": "#ff0000"},
        {"type": "RendererSortOrder"}, {"type": "OffScreen"},
        {"type": "MaterialOverrideController", "Properties": [{"name": "_Alpha", "type": "Float", "floatValue": 0.5},
            {"name": "_Color", "type": "Color", "colorValue": "#00ff00"}, {"name": "_Glow", "type": "Float", "floatValue": 1}, {"name": "_Lava", "type": "Float"}]})");
    auto& picture = *effect.Find("A")->Get<Image>();
    EXPECT_EQ(picture._color, (Color{0, 1, 0, 0.5f}));
    EXPECT_EQ(picture._glow, 1);
    auto& overrides = *effect.Get<MaterialOverrideController>();
    EXPECT_EQ(overrides.Alpha(), 0.5f);
    overrides.SetAlpha(0.2f);
    overrides.UpdatePropertyBlock();
    EXPECT_EQ(picture._color.a, 0.2f);
    const auto later = New<SceneObject>();
    later->Add<Image>();
    later->SetParent(&effect);
    stage.Play(0.03);
    EXPECT_EQ(later->Get<Image>()->_color.a, 0.2f);
    overrides.SetEnabled(false);
    EXPECT_EQ(picture._color, (Color{1, 0, 0, 1}));
    EXPECT_EQ(picture._glow, 0);

    for (int i = 0; i < 2; ++i) effect.Get<RendererSortOrder>()->SetSortingOrder(5);
    EXPECT_EQ(picture._order, 5);
    effect.Place.position.x = 5000;
    stage.Play(0.03);
    EXPECT_FALSE(picture.IsEnabled());
    effect.Place.position.x = 0;
    stage.Play(0.03);
    EXPECT_TRUE(picture.IsEnabled());
}

TEST_F(ObjectEffectsTest, LinesAreFilledInTheirDirection) {
    using Direction = FillLineRenderer::FillDirection;
    const struct {
        Direction direction;
        int32_t points;
        Vec3 last;
    } cases[] = {{Direction::Right, 4, {50, 0, 0}},
                 {Direction::Down, 0, {0, -50, 0}},
                 {Direction::Clockwise, 2, {76.6f, 64.3f, 0}}, // 50 degrees from the top
                 {Direction::CounterClockwise, 2, {-76.6f, 64.3f, 0}}};
    for (const auto& [direction, points, last] : cases) {
        SceneObject& effect = AddEffect(R"({"type": "LineRendererPath"}, {"type": "FillLineRenderer"})");
        auto& meter = *effect.Get<FillLineRenderer>();
        meter._fillAmount = 0.5f, meter._direction = direction, meter._points = points;
        meter.Build();
        const auto& line = effect.Get<LineRendererPath>()->points;
        EXPECT_EQ(line.size(), static_cast<size_t>(std::max(points, 1)) + 1);
        EXPECT_NEAR(line.back().x, last.x, 0.1);
        EXPECT_NEAR(line.back().y, last.y, 0.1);
    }
}

// If the knots of a picture are moved, the picture stretches to their new positions, but not beyond.
TEST_F(ObjectEffectsTest, PicturesBendWithTheirKnots) {
    SceneObject& effect =
        AddEffect(R"({"type": "EffectsVertControl", "Texture": "slots/coin", "vertexDensity": "TwoByTwo"})",
                  R"({"position": [0, -300], "size": [0, 0]})");
    const auto& knots = effect.Find("Mesh")->Children();
    ASSERT_EQ(knots.size(), 9u);
    const float corner = knots[0]->Place.position.y;
    EXPECT_GT(corner, 10);
    EXPECT_EQ(knots[8]->Place.position, (Vec2{corner, -corner}));
    for (const size_t right : {2, 5, 8}) knots[right]->Place.position.x += 80;
    const Bitmap seen = stage.Picture();
    const auto isGold = [&](float x) { return (seen.At(static_cast<int>(360 + x), 940) & 0xff) > 150; };
    EXPECT_TRUE(isGold(-corner * 0.7f) && isGold(corner + 40));
    EXPECT_FALSE(isGold(corner + 90));
}

TEST(EaseTypeTest, EachCurveRunsFromZeroToOne) {
    for (const Enumerator& each : TypeOf<EaseType>().Enumerators()) {
        const auto ease = static_cast<EaseType>(each.value);
        EXPECT_NEAR(Evaluate(ease, 0), 0, 0.001) << each.name;
        EXPECT_NEAR(Evaluate(ease, 1), 1, 0.001) << each.name;
        EXPECT_NEAR(Evaluate(ease, 1.02f), 1, 0.2) << each.name; // the last frame of a motion may be past its end
    }
    EXPECT_NEAR(Evaluate(EaseType::BackEaseIn, 0.53f), -0.379, 0.001);
    EXPECT_NEAR(Evaluate(EaseType::BackEaseOut, 0.47f), 1.379, 0.001);
    EXPECT_NEAR(Evaluate(EaseType::ElasticEaseInOut, 0.25f), 0.5 * std::sin(20.420353 * 0.5) / 32, 0.001);
}

// Templates may contain these keys, although the components ignore them. Any other unknown key is an error.
TEST_F(ObjectEffectsTest, IgnoredKeysLoadButUnknownKeysThrow) {
    EXPECT_NO_THROW(stage.ReadTemplate(R"({"components": [
        {"type": "Randomizer", "variationAmount": 1, "positionRandomizerData": {"typeFullRange": true,
         "randomnessRange": false, "inputDuration": false}, "animatorModifierData": [{"potentialConditionNames": ["Int"],
         "potentialParameterNames": ["mood"], "potentialConditionInts": [2], "potentialConditionBools": [false]}]},
        {"type": "DA2AnimateEvent", "foldout": true, "InitOnAwake": true, "playOnce": false, "wagerOptions": "UP",
         "AllBetIndices": false, "validBetIndices": [1, 2],
         "SceneObjects": [{"foldout": true, "transformData": {"easeType": "Linear", "useCurve": false}}]},
        {"type": "AnimationSendsEvent", "_isGlobalEvent": [true]}, {"type": "EventTriggersAnimation", "_globalEvent": true},
        {"type": "EffectsVertControl", "Material": "Lava"}, {"type": "RepeatingMotion", "z": true},
        {"type": "Rotate", "AlwaysRotateEvenWhenPaused": true}, {"type": "ObjectCommandAnchor", "positionOffset": [0, 0, 9]},
        {"type": "BonusFXSpeedCtl", "maxCount": 5, "landingObj": 1, "totalTime": 2.5}]})"));
    EXPECT_THROW(stage.ReadTemplate(R"({"components": [{"type": "Rotate", "AlwaysRotate": true}]})"), FormatException);
}

} // namespace
} // namespace ZodaDerira2::Testing
