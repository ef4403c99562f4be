#include "engine/render/Collider.h"
#include "engine/ui/Particles.h"
#include "slots/SlotStage.h"
#include "slots/effects/ParticleSteering.h"

namespace ZodaDerira2::Testing {
namespace {

struct ParticleEffectsTest : testing::Test {
    ParticleEffectsTest() {
        stage.Player();
        stage.Play(0.1);
        stage.Screens.Provide("Test/Coin", [] { return R"({"name": "Coin", "components": [{"type": "Image"}]})"; });
    }
    SceneObject& AddEffect(const std::string& components, const std::string& children = "") {
        const auto made = stage
                              .ReadTemplate(R"({"name": "Effect", "place": {"size": [0, 0]}, "components": [)" +
                                            components + R"(], "children": [)" + children + "]}")
                              ->Instantiate(&stage.View().Owner());
        InitializeArt(*made);
        return *made;
    }

    SlotStage stage{"{}"};
};

TEST_F(ParticleEffectsTest, FlowToTheirTargetAndDisappearThere) {
    SceneObject& effect = AddEffect(R"({"type": "Particles", "_rate": 0, "_life": [9, 9]},
        {"type": "ParticleFlow", "targetTranstorm": "Purse", "drift": 10, "targetRadius": 30,
         "OnHit": [{"target": "Purse", "method": "SetActive", "arguments": [false]}]})",
                                    R"({"name": "Purse", "place": {"position": [200, 100]}})");
    auto& particles = *effect.Get<Particles>();
    particles.Emit(3);
    const Handle<SceneObject> purse = effect.Find("Purse");
    double arrived = 0;
    for (; purse->IsActive() && arrived < 5; arrived += 0.01) stage.Frame();
    EXPECT_NEAR(arrived, 0.8, 0.15);
    stage.Frame();
    EXPECT_TRUE(particles.Living.empty());
}

// The target is in the corner of a panel, and appears together with the effect.
TEST_F(ParticleEffectsTest, FlowToATargetThatAppearsWithTheEffect) {
    const SceneObject& effect =
        AddEffect(R"({"type": "Particles", "_rate": 0, "_bursts": [[0, 5]], "_life": [9, 9]},
                                        {"type": "ParticleFlow", "targetTag": "Purse"})",
                  R"({"name": "Panel", "place": {"size": [400, 400]}, "children": [{"name": "Purse",
        "place": {"anchorMin": [1, 1], "anchorMax": [1, 1]}, "components": [{"type": "TagComponent", "Tag": "Purse"}]}]})");
    stage.Play(0.05);
    EXPECT_EQ(effect.Get<ParticleFlow>()->targetPosition, effect.Find("Panel/Purse")->WorldPosition());
    EXPECT_EQ(effect.Get<ParticleFlow>()->targetPosition.x, 200);
    EXPECT_EQ(effect.Get<Particles>()->Living.size(), 5u)
        << "no particle may hit the target before the target is positioned";
}

TEST_F(ParticleEffectsTest, AreTurnedInTheirDirection) {
    SceneObject& effect = AddEffect(R"({"type": "Particles", "_rate": 0, "_life": [9, 9]},
                                  {"type": "ParticleDirectionalRotationScript"})");
    auto& living = effect.Get<Particles>()->Living;
    const struct {
        Vec3 velocity;
        float turn; // expected rotation in degrees, for a picture that points down
    } cases[] = {{{10, 0, 0}, 90}, {{10, 10, 0}, 135}, {{-10, 0, 0}, 270}, {{-10, -10, 0}, 315}, {{0, 10, 0}, 0}};
    for (const auto& [velocity, turn] : cases) {
        living = {{.velocity = velocity}};
        stage.Frame();
        EXPECT_NEAR(living[0].turn, turn, 0.1) << velocity.x << ' ' << velocity.y;
    }
}

TEST_F(ParticleEffectsTest, CallMethodsWhenTheyAppearAndDisappear) {
    SceneObject& effect = AddEffect(R"({"type": "Particles", "_rate": 0, "_life": [0.25, 0.25]},
        {"type": "ParticleSystemEmitter", "Rate": 1, "OnBirth": [{"target": "Lamp", "method": "SetActive", "arguments": [true]}],
         "OnDeath": [{"target": "Lamp", "method": "SetActive", "arguments": [false]}]})",
                                    R"({"name": "Lamp", "active": false})");
    std::string seen;
    for (int i = 0; i < 12; ++i) {
        stage.Play(0.1);
        seen += effect.Find("Lamp")->IsActive() ? '1' : '0';
    }
    EXPECT_EQ(seen, "110000000011");
}

TEST_F(ParticleEffectsTest, AreIdenticalInSystemsThatShareTheirSeed) {
    const SceneObject& effect = AddEffect("", R"({"name": "Left", "components": [{"type": "Particles", "_life": [9, 9]},
            {"type": "ParticleSystemSeedControl",
             "particleSystemsToShareSeed": ["Left:Particles", "Right:Particles"]}]},
        {"name": "Right", "place": {"position": [50, 0]}, "components": [{"type": "Particles", "_life": [9, 9]}]})");
    stage.Play(0.5);
    const auto &left = effect.Find("Left")->Get<Particles>()->Living,
               &right = effect.Find("Right")->Get<Particles>()->Living;
    ASSERT_EQ(left.size(), 5u);
    ASSERT_EQ(right.size(), 5u);
    EXPECT_EQ(left[4].position, right[4].position);
}

// Each particle that is fast enough plays the effect where it first hits the ground.
TEST_F(ParticleEffectsTest, PlayAnEffectWhereTheyHitAnObject) {
    SceneObject& effect = AddEffect(R"({"type": "Particles", "_rate": 0, "_life": [9, 9]},
        {"type": "ParticleContactPlayEffect", "effectToPlay": "Test/Coin", "effectOffset": [0, 5, 0], "speedThreshold": 100})",
                                    R"({"name": "Ground", "place": {"position": [0, -200], "size": [400, 100]},
                                   "components": [{"type": "Collider"}]})");
    effect.Get<Particles>()->Living = {{.velocity = {0, -300, 0}, .life = 9},
                                       {.velocity = {0, -90, 0}, .life = 9},
                                       {.velocity = {0, 300, 0}, .life = 9}};
    stage.Play(2);
    std::vector<const SceneObject*> splashes;
    for (const auto& child : stage.View().Owner().Children())
        if (child->Name == "Coin") splashes.push_back(child.Get());
    ASSERT_EQ(splashes.size(), 1u);
    EXPECT_NEAR(splashes[0]->WorldPosition().y, -145, 0.5);
}

TEST_F(ParticleEffectsTest, FlowAlongAPath) {
    SceneObject& effect = AddEffect(
        R"({"type": "Particles", "_most": 50},
        {"type": "ParticlePathFlow", "minStartLifeTime": 0.5, "maxStartLifeTime": 0.5, "endPathWidth": 20})",
        R"({"place": {"position": [0, 0]}}, {"place": {"position": [0, 100]}}, {"place": {"position": [300, 100]}})");
    const auto& living = effect.Get<Particles>()->Living;
    stage.Play(0.4);
    EXPECT_TRUE(living.empty());
    stage.Play(0.22); // the first particles have covered a fifth of the path, and are just before its corner
    ASSERT_GT(living.size(), 40u);
    for (const Particle& each : living) {
        EXPECT_NEAR(each.position.y, 90, 12);
        EXPECT_NEAR(each.position.x, 0, 5);
    }
}

TEST_F(ParticleEffectsTest, SpawnersThrowObjectsThatDisappear) {
    const auto count = [](const SceneObject& effect) {
        return std::ranges::count_if(effect.Children(), [](const auto& child) { return child->Name == "Coin"; });
    };
    const std::string coin = R"("objectsToSpawn": ["Test/Coin"], "minLifeTime": 0.5, "maxLifeTime": 0.5)";
    SceneObject& fountain = AddEffect(R"({"type": "ObjectSpawner", "rate": 10, "loop": false, "systemDuration": 0.5,
                                     "minDirectionVelocity": [0, 100, 0], "maxDirectionVelocity": [0, 100, 0], )" +
                                      coin + "}");
    SceneObject& bursts = AddEffect(
        R"({"type": "ObjectSpawnerBurst", "burstAmount01": 0, "burstAmount02": 3, "burstActivationTime03": 0.3,
                                   "burstAmount03": 4, )" +
        coin + "}");
    const SceneObject& idle = AddEffect(R"({"type": "ObjectSpawner", "rate": -1, )" + coin + "}");
    stage.Play(0.15);
    EXPECT_EQ(count(fountain), 1);
    EXPECT_EQ(count(bursts), 3);
    stage.Play(0.7);
    EXPECT_EQ(count(fountain), 5);
    EXPECT_EQ(count(bursts), 7);
    EXPECT_GT(fountain.Children()[0]->Place.position.y, 60);
    EXPECT_EQ(count(idle), 0);
    fountain.Get<Component>()->SetEnabled(false); // the spawned objects disappear anyway
    stage.Play(1);
    EXPECT_EQ(count(fountain) + count(bursts), 0);
}

TEST_F(ParticleEffectsTest, CopiesInWorldSpaceKeepTheSpawnersScaleOnlyWithSizeOverTime) {
    for (const char* const over : {"true", "false"}) {
        SceneObject& fountain = AddEffect(
            R"({"type": "ObjectSpawner", "objectsToSpawn": ["Test/Coin"], "rate": 30, "minStartSizePercentage": 1,
                "maxStartSizePercentage": 1, "useWorldSpace": true, "useSizeOverTime": )" +
            std::string(over) + "}");
        fountain.Place.scale = {3, 3};
        stage.Play(0.2);
        const SceneObject* coins = stage.View().Owner().Find("ObjectHolder");
        ASSERT_TRUE(coins && !coins->Children().empty());
        EXPECT_NEAR(coins->Children()[0]->Place.scale.x, *over == 't' ? 3 : 1, 0.01);
        fountain.SetActive(false);
        stage.Frame();
    }
}

// Scripts can set the fields of these components to any number.
TEST_F(ParticleEffectsTest, HugeRatesAndBurstsAreLimited) {
    const SceneObject& fountain =
        AddEffect(R"({"type": "ObjectSpawner", "rate": 1e30, "objectsToSpawn": ["Test/Coin"]})");
    const SceneObject& burst =
        AddEffect(R"({"type": "ObjectSpawnerBurst", "burstAmount01": 2000000000, "burstActivationTime01": 0,
                 "objectsToSpawn": ["Test/Coin"]})");
    const SceneObject& sparks =
        AddEffect(R"({"type": "Particles", "_rate": 1e30, "_most": 2000000000, "_life": [9, 9]})");
    stage.Frame();
    stage.Frame();
    EXPECT_LE(fountain.Children().size(), 2000u);
    EXPECT_EQ(burst.Children().size(), 1000u);
    EXPECT_EQ(sparks.Get<Particles>()->Living.size(), 10'000u);
}

} // namespace
} // namespace ZodaDerira2::Testing
