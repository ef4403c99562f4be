#include "slots/strategies/SceneObjectListStrategy.h"

#include "engine/ui/Canvas.h"
#include "slots/SlotStage.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Testing {
namespace {

using Strategies::SceneObjectListStrategy;

// Ten lamps, all of them lit.
struct SceneObjectListTest : testing::Test {

    static std::string Configuration() {
        std::string tags;
        for (int i = 0; i < 10; ++i) tags += (i ? ", \"L" : "\"L") + std::to_string(i) + "\"";
        return R"({"Stages": {"Entry": {"States": {"InitState": {}}, "Strategies": {
            "Lamps": {"Type": "SceneObjectListStrategy", "Tags": {"SceneObjects": [)" +
               tags + R"(]}}, "Dark": {"Type": "SceneObjectListStrategy"}}}}})";
    }
    static void AddLamps(SlotStage& stage) {
        SceneObject& root = *stage.Host->Templates.At("_common/zodaderira2/Prefabs/GameRoot");
        for (int i = 0; i < 10; ++i) {
            const auto lamp = New<SceneObject>();
            lamp->Add<TagComponent>().Tag = "L" + std::to_string(i);
            lamp->SetParent(&root);
        }
    }

    std::string Lit() const {
        std::string lit;
        for (const auto& lamp : lamps.SceneObjects) lit += lamp->IsActive() ? '*' : '.';
        return lit;
    }

    SlotStage stage{Configuration(), AddLamps};
    SceneObjectListStrategy& lamps = (stage.Play(0.1), stage.Get<SceneObjectListStrategy>("Lamps"));
};

TEST_F(SceneObjectListTest, ChangesARangeOfItsObjects) {
    stage.Call("Lamps SetActive false 5 2");
    EXPECT_EQ(Lit(), "*****.****");
    stage.Call("Lamps SetActive true -3 100");
    EXPECT_EQ(Lit(), "**********");
    stage.Call("Lamps SetActive True 8");
    EXPECT_EQ(Lit(), "********..");
    lamps.SceneObjects.front()->GetWorld()->DestroyNow(*lamps.SceneObjects.front());
    stage.Call("Lamps SetLocalScale 2 0 1");
    EXPECT_EQ(lamps.SceneObjects[1]->Place.scale, (Vec2{2, 2}));
    EXPECT_EQ(lamps.SceneObjects[2]->Place.scale, (Vec2{1, 1}));
    stage.Call("Lamps TweenLocalScale 0.1 0 2,3,4 Linear 2 2");
    stage.Play(0.05);
    EXPECT_EQ(LocalScale(*lamps.SceneObjects[2]), (Vec3{2, 3, 4}));
}

TEST_F(SceneObjectListTest, FlashesWithoutBlockingTheSequence) {
    EXPECT_LT(stage.Call("Lamps Flash false 1 0.5 0.25 2"), 0.1);
    auto isLitAt = [this, now = 0.02](double time) mutable {
        stage.Play(time - now);
        now = time;
        return Lit() == "**********";
    };
    const std::pair<double, bool> cSeen[] = {{0.1, false}, {0.9, false}, {1.1, true},  {1.4, true}, {1.6, false},
                                             {1.85, true}, {2.15, true}, {2.4, false}, {4, false}};
    for (const auto& [time, isLit] : cSeen) EXPECT_EQ(isLitAt(time), isLit) << time;
}

TEST_F(SceneObjectListTest, TweensStartAtTheCurrentPositions) {
    stage.Call("Lamps SetLocalPosition 10,20,-1");
    EXPECT_NEAR(stage.Call("Lamps TweenFromLocalPosition 0.5 30,20 Linear 3 3"), 0.5, 0.05);
    stage.Play(0.05);
    EXPECT_EQ(LocalPosition(*lamps.SceneObjects[3]), (Vec3{30, 20, 0}));
    EXPECT_EQ(LocalPosition(*lamps.SceneObjects[4]), (Vec3{10, 20, -1}));
    stage.Call("Lamps TweenFromLocalPosition 0.2 90,20 Punch 4 4"); // Punch tweens end where they started
    stage.Play(0.05);
    EXPECT_EQ(LocalPosition(*lamps.SceneObjects[4]), (Vec3{10, 20, -1}));
    EXPECT_LT(stage.Call("Dark Fade 2"), 0.1);
    EXPECT_NEAR(stage.Call("Dark TweenFromLocalPosition 2"), 2, 0.05);
    EXPECT_LT(stage.Call("Lamps PlayAnimation Unknown"), 0.1);
}

TEST_F(SceneObjectListTest, TheNextLineIsNotUndone) {
    const Words lines{"wait Lamps Fade 0.1",
                      "wait Lamps SetAlpha 0",
                      "wait Lamps TweenLocalScale 0.1",
                      "wait Lamps SetLocalScale 2",
                      "wait Lamps TweenLocalPosition 0.1 0 5",
                      "wait Lamps SetLocalPosition 10",
                      "wait Lamps TweenFromLocalPosition 0.1 5",
                      "wait Lamps SetLocalPosition 20"};
    stage.Api.StartRoutine(New<Sequence>(lines, stage.View().Strategies())->Run(stage.Game()));
    stage.Play(0.6);
    const SceneObject& lamp = *lamps.SceneObjects.front();
    EXPECT_EQ(lamp.Get<CanvasGroup>()->Alpha, 0);
    EXPECT_EQ(lamp.Place.scale, (Vec2{2, 2}));
    EXPECT_EQ(lamp.Place.position.x, 20);
}

} // namespace
} // namespace ZodaDerira2::Testing
