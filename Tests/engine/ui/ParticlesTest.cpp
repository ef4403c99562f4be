#include "engine/ui/Particles.h"
#include "engine/testing/Stage.h"

using namespace Qz;
using namespace Qz::Engine;

namespace {

struct ParticlesTest : testing::Test {
    Stage stage{"", {.size = {400, 200}}};
    Ref<SceneObject> source = New<SceneObject>();
    Particles& sparks = source->Add<Particles>();

    ParticlesTest() {
        const Ref<SceneObject> canvas = New<SceneObject>();
        canvas->Add<Canvas>()._size = {400, 200};
        canvas->SetParent(&stage.Game.Root());
        source->Place.position = {-100, 0}, source->Place.size = {}, source->Place.scale = {2, 2};
        source->SetParent(canvas.Get());
        sparks._playsAtOnce = false;
    }
};

} // namespace

TEST_F(ParticlesTest, AreEmittedOnTimeAndRemovedAfterTheirLife) {
    sparks._rate = 20, sparks._bursts = {{0, 3}, {0.5f, 4}}, sparks._seconds = 1, sparks._life = {0.4f, 0.4f};
    sparks._isLooping = false;
    sparks.Play();
    stage.Play(0.1);
    EXPECT_EQ(sparks.Living.size(), 5u);
    stage.Play(0.47); // the first burst is gone, and the second has been emitted
    EXPECT_EQ(sparks.Living.size(), 12u);
    sparks._emits = false;
    stage.Play(0.41);
    EXPECT_EQ(sparks.Living.size(), 0u);
    EXPECT_TRUE(sparks.IsPlaying());
    stage.Play(0.05);
    EXPECT_FALSE(sparks.IsPlaying());

    sparks._isLooping = sparks._emits = true, sparks._most = 6;
    sparks.Play();
    stage.Play(1.05);
    EXPECT_EQ(sparks.Living.size(), 6u); // without the limit in _most, there would be 11
    sparks.Stop();
    EXPECT_EQ(sparks.Living.size(), 6u);
    stage.Play(0.4);
    EXPECT_EQ(sparks.Living.size(), 0u);
}

// Particles that were due while the device was asleep aren't emitted. Together, they would form a white spot.
TEST_F(ParticlesTest, MissedParticlesArentEmittedAfterALongPause) {
    for (const bool isUnscaled : {false, true}) {
        sparks._isUnscaled = isUnscaled, sparks._rate = 20;
        sparks.Play();
        stage.Frame(8 * 3600);
        EXPECT_EQ(sparks.Living.size(), 5u);
        source->SetActive(false);
        source->SetActive(true);
    }
}

TEST_F(ParticlesTest, MoveTheSameWayWithTheSameSeed) {
    sparks._rate = 0, sparks._bursts = {{0, 2}}, sparks._life = {9, 9}, sparks._gravity = 100, sparks._seed = 7;
    sparks._speedX = {50, 60}, sparks._speedY = {100, 100}, sparks._spin = {90, 90};
    std::vector<float> places[2];
    for (std::vector<float>& place : places) {
        source->SetActive(false);
        source->SetActive(true);
        sparks.Play();
        stage.Play(1);
        ASSERT_EQ(sparks.Living.size(), 2u);
        for (const Particle& each : sparks.Living) {
            place.push_back(each.position.x);
            EXPECT_TRUE(each.position.x >= 49 && each.position.x <= 60) << each.position.x;
            EXPECT_NEAR(each.position.y, 50, 2);
            EXPECT_NEAR(each.turn, 90, 2);
        }
    }
    EXPECT_NE(places[0][0], places[0][1]);
    EXPECT_EQ(places[0], places[1]);
}

TEST_F(ParticlesTest, FirstBurstFillsTheRectangle) {
    source->SetActive(false);
    source->Place.size = {100, 40};
    sparks._rate = 0, sparks._bursts = {{0, 50}}, sparks._playsAtOnce = true;
    source->SetActive(true);
    stage.Play(0.01);
    const auto [left, right] =
        std::ranges::minmax(sparks.Living, {}, [](const Particle& each) { return each.position.x; });
    EXPECT_LT(left.position.x, -40);
    EXPECT_GT(right.position.x, 40);
}

// Particles that stay behind form a trail; others move with their object.
TEST_F(ParticlesTest, StayBehindOrMoveWithTheirObject) {
    sparks._rate = 0, sparks._life = {9, 9}, sparks._size = {20, 20};
    for (const bool staysBehind : {true, false}) {
        sparks._staysBehind = staysBehind;
        sparks.Living.clear();
        source->Place.position.x = -100;
        sparks.Emit(1);
        source->Place.position.x = 100;
        const Bitmap seen = stage.Picture();
        const auto isLit = [&](int x) { return (seen.At(x, 100) & 0xff) > 200; };
        EXPECT_EQ(isLit(100), staysBehind);
        EXPECT_EQ(isLit(300), !staysBehind);
        EXPECT_FALSE(isLit(staysBehind ? 125 : 325)); // the object's scale of 2 is applied only once
        EXPECT_EQ(sparks.FromWorld(source->WorldPosition()).x, staysBehind ? 100 : 0);
    }
}
