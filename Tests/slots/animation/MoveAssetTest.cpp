#include "engine/ui/Image.h"
#include "engine/ui/Particles.h"
#include "slots/SlotStage.h"
#include "slots/animation/EffectPlayerStrategy.h"

namespace ZodaDerira2::Testing {
namespace {

struct MoveAssetTest : testing::Test {
    static void AddObjects(SlotStage& stage) {
        float x = 0;
        for (const char* tag : {"Coin", "Left", "Right", "Leaves"}) {
            const auto object = New<SceneObject>();
            object->Add<TagComponent>().Tag = tag;
            object->Add<Image>();
            object->Place.position = {x += 100, 0};
            object->SetParent(stage.Host->Templates.At("_common/zodaderira2/Prefabs/GameRoot").Get());
            for (int i = 0; i < (object->Place.position.x == 400 ? 5 : 0); ++i) {
                const auto leaf = New<SceneObject>();
                leaf->Place.scale = {2, 2};
                leaf->SetParent(object.Get());
            }
        }
    }
    SceneObject& ObjectWithTag(const char* tag) const { return *stage.Game().Tags.Get(tag); }

    SlotStage stage{R"({"Stages": {"Entry": {"States": {"InitState": {}}, "Strategies": {
        "Move": {"Type": "MoveAssetStrategy", "Tags": {"MoveAssets": ["Coin"], "MoveToLocations": ["Left", "Right"]}},
        "Size": {"Type": "ScaleAssetStrategy", "Tags": {"ScaleAssets": ["Coin"]}},
        "Shade": {"Type": "FadeSpriteRendererStrategy", "Tags": {"FadeObject": "Coin"}},
        "Switch": {"Type": "ActivateAssetStrategy", "Tags": {"ActivateAssets": ["Coin"]}},
        "Sparks": {"Type": "EffectPlayerStrategy", "MetaData": {"BundleName": "test", "PathName": "Sparks"}},
        "Flood": {"Type": "FillScreenFlood", "Tags": {"ScaleAssets": ["Leaves"]}}}}}})",
                    AddObjects};
};

TEST_F(MoveAssetTest, SequencesMoveScaleFadeAndDeactivateObjects) {
    stage.Play(0.1);
    SceneObject& coin = ObjectWithTag("Coin");
    stage.Call("Move Set 0");
    EXPECT_FLOAT_EQ(coin.Place.position.x, 200);
    stage.Call("Move Set 2"); // there is no third location
    EXPECT_FLOAT_EQ(coin.Place.position.x, 200);
    EXPECT_NEAR(stage.Call("Move Do 0.5 1 0 QuadOut 0.2"), 0.7, 0.05);
    stage.Play(0.05);
    EXPECT_NEAR(coin.Place.position.x, 300, 0.01);
    stage.Call("Size Do 0.2 2 0");
    stage.Play(0.05);
    EXPECT_FLOAT_EQ(coin.Place.scale.x, 2);
    EXPECT_FLOAT_EQ(coin.Place.depthScale, 2);
    stage.Call("Shade FadeEvent 1 0.5 0.2");
    EXPECT_FLOAT_EQ(coin.Get<Image>()->_color.a, 0.5f);
    stage.Call("Switch Deactivate");
    EXPECT_FALSE(coin.IsActive());
}

TEST_F(MoveAssetTest, AFinishedMoveNeverOverwritesALaterSet) {
    stage.Play(0.1);
    const auto lines =
        New<Sequence>(Words{"wait Move Do 0.2 1", "wait Move Set 0", "wait Size Do 0.2 3", "wait Size Set 1"},
                      stage.View().Strategies());
    stage.Api.StartRoutine(lines->Run(stage.Game()));
    stage.Play(1);
    EXPECT_FLOAT_EQ(ObjectWithTag("Coin").Place.position.x, 200);
    EXPECT_FLOAT_EQ(ObjectWithTag("Coin").Place.scale.x, 1);
}

TEST_F(MoveAssetTest, OnlyTheLastRequestedEffectIsBuilt) {
    stage.Play(0.1);
    const auto sparks = New<SceneObject>();
    sparks->Name = "Sparks";
    sparks->Add<Particles>();
    stage.Host->Templates["test/Sparks"] = sparks;
    auto& player = stage.Get<Strategies::EffectPlayerStrategy>("Sparks");
    player.StartRoutine(player.BuildEffect());
    stage.Call("Sparks BuildAnchoredEffect");
    stage.Play(0.1);
    EXPECT_EQ(stage.Api.Owner().GetAllBelow<Particles>().size(), 1u);
    stage.Call("Sparks Fade 0.1 1 0.25");
    stage.Play(0.05);
    EXPECT_FLOAT_EQ(player.EffectObject->Get<Particles>()->Tint.a, 0.25f); // existing particles are faded, too
    stage.Call("Sparks ClearEffect");
    stage.Play(0.05);
    EXPECT_TRUE(stage.Api.Owner().GetAllBelow<Particles>().empty());
}

TEST_F(MoveAssetTest, RepeatedFloodsKeepTheirSize) {
    stage.Play(0.1);
    stage.Call("Flood Hide"); // must hide the leaves even without a previous call of Init
    for (const auto& leaf : ObjectWithTag("Leaves").Children()) EXPECT_FLOAT_EQ(leaf->Place.scale.x, 0);
    for (int flood = 0; flood < 2; ++flood) {
        stage.Call("Flood Init");
        stage.Call("Flood Show");
        stage.Play(0.1);
        for (const auto& leaf : ObjectWithTag("Leaves").Children()) EXPECT_FLOAT_EQ(leaf->Place.scale.x, 2);
        stage.Call("Flood Hide");
        stage.Play(0.1);
        for (const auto& leaf : ObjectWithTag("Leaves").Children()) EXPECT_FLOAT_EQ(leaf->Place.scale.x, 0);
    }
}

} // namespace
} // namespace ZodaDerira2::Testing
