#include "engine/animation/Body.h"
#include "engine/TestWorld.h"
#include "engine/render/Collider.h"

namespace Qz::Engine::Testing {
namespace {

struct BodyTest : testing::Test, TestWorld {};

TEST_F(BodyTest, MovesInWorldCoordinates) {
    SceneObject& tray = Add("Tray");
    tray.Place.scale = {2, 2}, tray.Place.position = {10, 0};
    SceneObject& coin = Add("Coin", &tray);
    Body& body = coin.Add<Body>();
    body.Velocity = {100, 500, 0}, body.Spin = {0, 0, 90}, body.HasGravity = true;
    Play(1);
    EXPECT_NEAR(coin.WorldPosition().x, 110, 0.1f);
    EXPECT_NEAR(coin.WorldPosition().y, 500 - 981 / 2.0f, 6);
    EXPECT_NEAR(coin.Place.turn.z, 90, 0.1f);
    body.HasGravity = false, body.Drag = 4, body.SpinDrag = 200;
    Play(2);
    EXPECT_LT(body.Velocity.x, 0.1f);
    EXPECT_EQ(body.Spin.z, 0);
}

TEST_F(BodyTest, CollidersOverlapIfTheirBoxesDo) {
    const auto box = [&](const char* name, Vec2 position, float depth, Vec3 size, float turn = 0) -> Collider& {
        SceneObject& object = Add(name);
        object.Place.position = position, object.Place.depth = depth, object.Place.turn.z = turn;
        object.Place.size = {10, 10};
        Collider& collider = object.Add<Collider>();
        collider._size = size;
        return collider;
    };
    Collider& die = box("Die", {}, 0, {10, 10, 10});
    box("Beside", {10.5f, 0}, 0, {10, 10, 10});
    box("Behind", {0, 0}, 10.5f, {10, 10, 10});
    Collider& near = box("Near", {-9.5f, 0}, 9.5f, {10, 10, 10});
    Collider& flat = box("Flat", {0, 9}, 500, {});
    Collider& turned = box("Turned", {11.5f, 0}, 0, {10, 10, 10}, 45);
    box("TurnedAway", {-10.6f, -10.6f}, 0, {10, 10, 10}, 45);
    Collider& part = box("Part", {}, 0, {});
    part._body = &die.Owner();
    EXPECT_EQ(FindOverlapping(die), (std::vector{&near, &flat, &turned}));
    turned.Owner().SetActive(false);
    EXPECT_EQ(FindOverlapping(die), (std::vector{&near, &flat}));
}

} // namespace
} // namespace Qz::Engine::Testing
