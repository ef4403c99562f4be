#include "engine/render/Camera.h"
#include "engine/space/CameraView.h"
#include "engine/space/Solid.h"
#include "engine/testing/Stage.h"

#include <gmock/gmock.h>

using namespace Qz;
using namespace Qz::Engine;

namespace {

// A 3D scene with a camera that looks at the origin. The picture of the camera fills the screen.
struct Space : testing::Test {
    Stage stage{{}, {.size = {200, 100}}};
    SceneObject& scene = Add("Scene", stage.Game.Root());
    SceneObject& viewer = Add("Viewer", scene);
    Camera& camera = viewer.Add<Camera>();
    CameraView* view = nullptr;

    Space() {
        viewer.Place.depth = -5;
        camera._fieldOfView = 90; // the view is 10 units high at the origin
        SceneObject& canvas = Add("Canvas", stage.Game.Root());
        canvas.Add<Canvas>()._size = {200, 100};
        SceneObject& shown = Add("View", canvas);
        shown.Place.size = {200, 100};
        view = &shown.Add<CameraView>();
        view->camera = &camera, view->scene = &scene, view->pixels = {200, 100};
    }
    static SceneObject& Add(const char* name, SceneObject& parent) {
        const Ref<SceneObject> object = New<SceneObject>();
        object->Name = name, object->Place.size = {};
        object->SetParent(&parent);
        return *object;
    }
    Solid& AddBall(Color color, float depth = 0) {
        SceneObject& object = Add("Ball", scene);
        object.Place.depth = depth;
        auto& ball = object.Add<Solid>();
        ball._mesh = "Ball"; // one unit wide
        ball._material = {._Color = color, ._SelfIllum = 1};
        return ball;
    }
    // Returns the colours along the middle row of the screen, with one letter for every ten pixels.
    std::string Seen() {
        const Bitmap picture = stage.Picture();
        std::string line;
        for (int x = 5; x < picture.width; x += 10) {
            const uint32_t pixel = picture.At(x, 50);
            const auto has = [&](int part) { return (pixel >> (8 * part) & 0xff) > 100; };
            line += has(0) && has(1) && has(2) ? 'w' : has(0) ? 'r' : has(1) ? 'g' : has(2) ? 'b' : '.';
        }
        return line;
    }
};

} // namespace

TEST_F(Space, NearerThingsHideOthers) {
    Solid& red = AddBall({1, 0, 0});
    red.Owner().Place.scale = {10, 4};
    Solid& green = AddBall({0, 1, 0}, 8); // behind the red ball, so it must be larger
    green.Owner().Place.scale = {40, 4};
    EXPECT_EQ(Seen(), "..gggrrrrrrrrrrggg..");
    red.Owner().Place.depth = 20;
    EXPECT_EQ(Seen().substr(8, 4), "rrrr"); // the view keeps its picture until Refresh()
    view->Refresh();
    EXPECT_EQ(Seen().substr(8, 4), "gggg");
}

TEST_F(Space, CamerasShowOnlyChosenLayers) {
    AddBall({1, 0, 0}).Owner().Place.scale = {10, 10};
    AddBall({0, 0, 1}, -2).Owner().Layer = 12;
    EXPECT_EQ(Seen()[9], 'b');
    camera._layers = ~(1u << 12);
    view->Refresh();
    EXPECT_EQ(Seen()[9], 'r');
    view->scene = &viewer;
    view->Refresh();
    EXPECT_EQ(Seen(), std::string(20, '.'));
}

TEST_F(Space, LightsAndTheWorldFadeChangeColours) {
    Solid& ball = AddBall({1, 1, 1});
    ball.Owner().Place.scale = {10, 10}, ball.Owner().Place.depthScale = 0.1f;
    ball._material._SelfIllum = 0;
    SceneObject& lamp = Add("Lamp", scene);
    lamp.Place.depth = -2;
    auto& light = lamp.Add<Light>();
    light._kind = LightKind::Point, light._range = 5, light._color = {1, 0, 0}, light._intensity = 3;
    const auto middle = [&] {
        view->Refresh();
        return stage.Picture().At(100, 50);
    };
    const uint32_t lit = middle();
    EXPECT_GT(lit & 0xff, (lit >> 8 & 0xff) + 40);
    light._range = 1;
    EXPECT_LT(middle() & 0xff, lit & 0xff);
    stage.Device->Atmosphere._WorldFadeColor = {0, 0, 1}, stage.Device->Atmosphere._WorldFade = 1;
    EXPECT_EQ(middle(), 0xffff0000);
}

TEST(MeshTest, OutlinesBecomeClosedShapes) {
    const auto volumeOf = [](const Mesh& mesh) { // the result is only correct if all triangles face outwards
        double volume = 0;
        for (size_t i = 0; i < mesh.Triangles.size(); i += 3) {
            const auto at = [&](size_t corner) { return mesh.Vertices[mesh.Triangles[i + corner]].at; };
            volume -= Dot(at(0), Cross(at(1), at(2))) / 6;
        }
        return volume;
    };
    const Ref<Mesh> can = Mesh::Read(R"({"turned": [[0, 0], [2, 0], [2, 3], [0, 3]], "around": 400})");
    EXPECT_NEAR(volumeOf(*can), 12 * 3.14159, 0.01);
    EXPECT_EQ(can->Extent.Size().y, 3);
    const Ref<Mesh> board = Mesh::Read(R"({"cut": [[0, 0], [4, 0], [4, 2], [0, 2]], "depth": 0.5})");
    EXPECT_NEAR(volumeOf(*board), 4, 1e-4);
    for (const uint32_t corner : board->Triangles) { // the normals aren't smoothed at the edges
        const Vec3 normal = board->Vertices[corner].normal;
        EXPECT_FLOAT_EQ(std::max({std::abs(normal.x), std::abs(normal.y), std::abs(normal.z)}), 1);
    }
    const Ref<Mesh> disc = Mesh::Read(R"({"cut": [[1, 0], [0, 1], [-1, 0], [0, -1]], "depth": 0, "swell": 0.5,
        "isSmooth": true})");
    EXPECT_NEAR(disc->Extent.Size().z, 1, 1e-4);
    EXPECT_THROW(Mesh::Read(R"({"turned": [[0, 0]]})"), FormatException);
}
