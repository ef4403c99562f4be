#include "slots/effects/Randomizer.h"

#include "engine/ui/Label.h"
#include "slots/SlotStage.h"

#include <cmath>

namespace ZodaDerira2::Testing {
namespace {

struct EffectToolsTest : testing::Test {
    EffectToolsTest() { stage.Play(0.1); }
    // Adds an effect with a scale of 2 that changes its child "Leaf".
    SceneObject& AddEffect(const std::string& component) {
        const auto made =
            stage
                .ReadTemplate(R"({"name": "Effect", "place": {"scale": [2, 2]}, "components": [)" + component +
                              R"(], "children": [
            {"name": "Leaf", "place": {"position": [10, 0]}, "components": [{"type": "Label", "_text": "12.5"}]},
            {"name": "Sun", "place": {"position": [70, 30], "turn": [0, 0, 45]}, "components": [{"type": "Label", "_text": "noon"}]}]})")
                ->Instantiate(&stage.View().Owner());
        leaf = made->Find("Leaf");
        return *made;
    }
    Vec2 LeafPosition() const { return leaf->Place.position; }

    SlotStage stage{"{}"};
    Handle<SceneObject> leaf;
};

TEST_F(EffectToolsTest, TheRandomizerMovesObjectsAndPutsThemBack) {
    const std::string begin = R"({"type": "Randomizer", "obj": ["Leaf"], "positionRandomizerData": {"use": true,
        "minDuration": 0.2, "maxDuration": 0.2, "vec3Min": [-5, -8, 0], "vec3Max": [5, 8, 0])";
    const struct {
        // `ends` contains a "-" each time that "Leaf" reaches the minimum of its range, and a "+" each time that it
        // reaches the maximum.
        const char *settings, *ends;
    } cases[] = {{R"(, "typePingPong": true)", "-+-+"},
                 {R"(, "typeSingle": true)", "-"},
                 {R"(, "typePingPong": true, "startDelay": 0.2)", "-+"},
                 {R"(, "typeSingleRepeater": true, "minDelayBetween": 0.1, "maxDelayBetween": 0.1)", "---"}};
    for (const auto& [settings, ends] : cases) {
        SceneObject& effect = AddEffect(begin + settings + "}}");
        std::string seen;
        for (int i = 0; i < 95; ++i) {
            const bool wasThere = std::abs(LeafPosition().x - 10) > 4.99f;
            stage.Frame();
            if (!wasThere && std::abs(LeafPosition().x - 10) > 4.99f) seen += LeafPosition().x < 10 ? '-' : '+';
        }
        EXPECT_EQ(seen, ends) << settings;
        effect.SetActive(false);
        EXPECT_EQ(LeafPosition(), (Vec2{10, 0}));
    }
}

TEST_F(EffectToolsTest, TheUtilityToolSetsAdjustsAndSyncsTransforms) {
    const std::string begin = R"({"type": "EffectsUtilityTool", "obj": ["Leaf"], )";
    const std::string sync =
        begin + R"("globalModeSet": false, "globalModeSync": true, "useTransformPosition": true, )";
    const struct {
        std::string tool;
        Vec2 place; // expected position of "Leaf" after three frames
    } cases[] = {
        {begin + R"("useTransformPosition": true, "transformingPosition": [3, 4, 0]})", {3, 4}},
        {begin +
             R"("useTransformPosition": true, "transformingPosition": [100, 4, 0], "transformingWorldSpace": true})",
         {50, 2}},
        {begin + R"("globalModeSet": false, "globalModeAdjust": true, "useTransformPosition": true,
                    "adjustOptionTransformPositionValue": [1, 2, 0]})",
         {11, 2}},
        {begin +
             R"("globalModeSet": false, "globalModeAdjust": true, "useTransformPosition": true, "updateTransformingEveryFrame": true,
                    "adjustOptionTransformPosition": "Multiply", "adjustOptionTransformPositionType": "X",
                    "adjustOptionTransformPositionValue": [2, 5, 5]})",
         {80, 0}},
        {sync + R"("adjustOptionTransformPositionType": "Y", "sourceObjData": [{"sourceObj": "Sun"}]})", {10, 30}},
        {sync + R"("syncOption": "ChosenSingleOption", "sourceObjData": [{"sourceObj": "Sun", "sourceType": "Value",
                   "sourceValueOption": "TransformRotationZ"}]})",
         {45, 45}},
        {sync + R"("syncOption": "ChosenSingleOption", "sourceObjData": [{"sourceObj": "Sun", "sourceType": "Value",
                   "sourceValueOption": "RichText"}]})",
         {10, 0}}, // "noon" isn't a number
        {sync + R"("sourceObjData": []})", {10, 0}}};
    for (const auto& [tool, place] : cases) {
        AddEffect(tool);
        stage.Play(0.03);
        EXPECT_NEAR(LeafPosition().x, place.x, 0.01) << tool;
        EXPECT_NEAR(LeafPosition().y, place.y, 0.01) << tool;
    }
    SceneObject& effect =
        AddEffect(begin + R"("useTransformScale": true, "transformingScale": [3, 3, 1], "transformingWorldSpace": true,
                                          "useTransformActivity": true, "transformingActivity": false, "resetTransformingOnDisable": true})");
    stage.Play(0.03);
    EXPECT_NEAR(leaf->Place.scale.x, 1.5f, 0.01);
    EXPECT_FALSE(leaf->IsActiveSelf());
    effect.Place.scale = {8, 8}; // changing the effect's scale must not affect the reset
    effect.SetActive(false);
    EXPECT_NEAR(leaf->Place.scale.x, 1, 0.01);
    EXPECT_TRUE(leaf->IsActiveSelf());
}

} // namespace
} // namespace ZodaDerira2::Testing
