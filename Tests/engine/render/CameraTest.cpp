#include "engine/render/Camera.h"
#include "engine/testing/Stage.h"
#include "engine/ui/Canvas.h"

using namespace Qz;
using namespace Qz::Engine;

namespace {

struct Cameras : testing::Test {
    Stage stage{{}, {.size = {800, 400}}};
    Ref<SceneObject> viewer = New<SceneObject>();
    Ref<Camera> camera = New<Camera>();

    Cameras() {
        viewer->Place.position = {3, 4};
        viewer->Place.depth = -10;
        viewer->Add(camera);
        viewer->SetParent(&stage.Game.Root());
        stage.Frame();
    }
    static void ExpectNear(Vec3 a, Vec3 b) {
        EXPECT_NEAR(a.x, b.x, 1e-2f);
        EXPECT_NEAR(a.y, b.y, 1e-2f);
        EXPECT_NEAR(a.z, b.z, 1e-2f);
    }
};

} // namespace

TEST_F(Cameras, ProjectWorldPointsOntoTheScreen) {
    for (const bool isOrthographic : {false, true}) {
        camera->_isOrthographic = isOrthographic;
        camera->_fieldOfView = 90; // the view is 20 units high at a distance of 10
        camera->_height = 20;
        ExpectNear(camera->WorldToScreen({3, 4, 0}), {400, 200, 10});
        ExpectNear(camera->WorldToScreen({3 + 20, 4 - 10, 0}), {800, 0, 10});
        ExpectNear(camera->WorldToViewport({3, 4 + 10, 0}), {0.5f, 1, 10});
        ExpectNear(camera->WorldToScreen({3, 4 + 10, 10}), {400, isOrthographic ? 400.0f : 300.0f, 20});
    }
}

TEST_F(Cameras, ConvertScreenPointsBackToTheWorld) {
    for (const bool isOrthographic : {false, true}) {
        camera->_isOrthographic = isOrthographic;
        viewer->Place.turn = {20, 30, 40};
        const Vec3 point{4, 3, 2}, pixel = camera->WorldToScreen(point);
        ExpectNear(camera->ScreenToWorld(pixel), point);
        const auto hit = camera->ScreenToPlane({pixel.x, pixel.y}, {0, 0, 2}, {0, 0, 1});
        ASSERT_TRUE(hit);
        ExpectNear(*hit, point);
        EXPECT_FALSE(camera->ScreenToPlane({pixel.x, pixel.y}, {0, 0, -100}, {0, 0, 1})); // a plane behind the camera
    }
}

TEST_F(Cameras, MatchTheProjectionOfACanvasInTheWorld) {
    const Ref<SceneObject> card = New<SceneObject>(), space = New<SceneObject>();
    const Ref<Canvas> canvas = New<Canvas>();
    canvas->_isInWorld = true;
    card->Add(canvas);
    card->Place.size = {4, 4};
    card->Place.turn = {60, 0, 10};
    space->Place.size = {1, 1};
    space->Place.position = {1, 1.5f};
    space->SetParent(card.Get());
    card->SetParent(&stage.Game.Root());
    stage.Frame();
    const Vec4 corner = space->ToWorld().Place({0.5f, 0.5f});
    const Vec3 pixel = camera->WorldToScreen({corner.x, corner.y, corner.z});
    const Vec2 seen = LocalToScreen(*space, {0.5f, 0.5f});
    ExpectNear({seen.x, seen.y, 0}, {pixel.x, pixel.y, 0});
    const std::optional<Vec2> back = ScreenToLocal(*space, seen);
    ASSERT_TRUE(back);
    ExpectNear({back->x, back->y, 0}, {0.5f, 0.5f, 0});
}
