#include "features/city/TerritoryScene.h"
#include "client/fixtures/UIFixture.h"

namespace Brackwen::Client {
namespace {

struct TerritorySceneTest : UIFixture {
    SceneObject& Add(const char* name, Vec3 at = {}, SceneObject* parent = nullptr) {
        const Ref<SceneObject> made = New<SceneObject>();
        made->Name = name;
        made->Place.position = {at.x, at.y}, made->Place.depth = at.z;
        made->SetParent(parent ? parent : &stage.Game.Root());
        return *made;
    }
};

TEST_F(TerritorySceneTest, ADoubleTapMovesAnObjectWithinItsArea) {
    SceneObject& dog = Add("Dog", {0, 2, 0});
    auto& pan = dog.Add<PanToController>();
    pan.PanToTarget(Vec3{10, 50, 4});
    pan.PanToTarget(Vec3{-10, 0, 0}); // ignored, because the dog is still moving
    stage.Play(0.2);
    EXPECT_GT(dog.WorldPosition().x, 5);
    stage.Play(2);
    EXPECT_FALSE(pan.IsPanning());
    EXPECT_NEAR(dog.WorldPosition().x, 10, 0.02f);
    EXPECT_EQ(dog.WorldPosition().y, 2);
    EXPECT_NEAR(dog.WorldPosition().z, 4, 0.02f);

    auto& area = dog.Add<PlayAreaClamp>();
    area.MinPlayArea = {0, 0, 0}, area.MaxPlayArea = {8, 9, 9};
    stage.Frame();
    EXPECT_EQ(dog.WorldPosition().x, 8);

    auto& kennel = Add("Kennel").Add<DoubleClickAction>();
    kennel.ActionOnDoubleClick.push_back({&pan, "PanToTarget", {1, 1}});
    EXPECT_TRUE(kennel.OnFingersDoubleTap({}));
    EXPECT_TRUE(pan.IsPanning());
}

TEST_F(TerritorySceneTest, ATerritoryShowsTheModelOfItsState) {
    SceneObject& land = Add("Land");
    SceneObject &fence = Add("Fence", {}, &land), &park = Add("Park", {3, 0, 0}, &land);
    const Ref<SceneObject> dust = New<SceneObject>(), smoke = New<SceneObject>();
    dust->Name = "Dust";
    const auto territory = New<TerritoryModelTransitionController>();
    territory->StateMapEntries = {{"Closed", &fence}, {"1", &park}}; // names that aren't states mean "locked"
    territory->FXTransitionEntries = {{"Normal", dust}};
    land.Add(territory);
    territory->Init(TerritoryModelState::Locked);
    EXPECT_TRUE(fence.IsActive() && !park.IsActive());

    territory->TransitionTo(TerritoryModelState::Destroyed); // ignored, because this state has no model
    EXPECT_EQ(territory->ModelState(), TerritoryModelState::Locked);
    EXPECT_FALSE(territory->SetTransitionFX(TerritoryModelState::Normal, smoke, false));
    territory->TransitionTo(TerritoryModelState::Normal);
    EXPECT_TRUE(!fence.IsActive() && park.IsActive());
    ASSERT_TRUE(park.Find("Dust"));
    EXPECT_EQ(park.Find("Dust")->WorldPosition().x, 3);
    EXPECT_FALSE(territory->SetModelState(TerritoryModelState::Destroyed));
    EXPECT_TRUE(park.IsActive()) << "the current model stays visible";
}

} // namespace
} // namespace Brackwen::Client
