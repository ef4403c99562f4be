#include "slots/animation/TweenAssetToSymbolPositionStrategy.h"
#include "slots/effects/BezierCurve.h"
#include "slots/reels/ReelMachine.h"

#include <cmath>

namespace ZodaDerira2::Testing {
namespace {

struct TweenAssetTest : testing::Test {
    TweenAssetTest() {
        machine.Play(0.3);
        machine.Game().Models.Configure({.ModelStrategies = {"SpinModelStrategy", "RevealOutcomesModelStrategy"}});
        machine.Host->Replies["test/spin"] = R"({"ReelsBySymbolIndex": [[0, 1, 2], [3, 0, 1], [2, 2, 2]],
            "PossibleWildFeature": [{"PerReelRowIndicesForOverlay": [[0], [0, 2], [1]]}]})";
        machine.Send("OnSpin");
        machine.Play(3);
        for (const char* name : {"Bee", "Swarm", "Bee1", "Bee2", "Bee3", "Bee4", "Bee5"}) {
            const auto object = New<SceneObject>();
            object->Name = name;
            object->SetParent(name[0] == 'S' || !swarm ? &machine.Api.Owner() : swarm);
            if (object->Name == "Bee") bee = object.Get();
            if (object->Name == "Swarm") swarm = object.Get();
        }
        fly = &machine.Get<Strategies::TweenAssetToSymbolPositionStrategy>("Fly");
        fly->TweenObject = bee;
    }
    Vec2 PositionOf(const SceneObject& object) const {
        const Vec3 at = object.WorldPosition();
        return {std::round(at.x), std::round(at.y)};
    }
    Vec2 PositionOfSymbol(size_t reel, size_t symbol) const {
        return PositionOf(*machine.Reels().SlotReelStrategies[reel]->SlotSymbolStrategies[symbol]->SlotSymbolObject);
    }

    ReelMachine machine{R"({"Strategies": {
        "Fly": {"Type": "TweenAssetToSymbolPositionStrategy", "Strategies": {"ReelSet": "Reels"},
                "MetaData": {"Duration": 0.2, "ToPositionOffset": "10,0,0"}},
        "Split": {"Type": "TweenAssetGetSplitReelAndSymbolIndices"}}})"};
    Strategies::TweenAssetToSymbolPositionStrategy* fly = nullptr;
    SceneObject *bee = nullptr, *swarm = nullptr;
};

TEST_F(TweenAssetTest, MovesByAnOffsetAndBack) {
    const Vec2 start = PositionOf(*bee);
    machine.Call("Fly Init");
    EXPECT_NEAR(machine.Call("Fly Play"), 0.2, 0.05);
    machine.Call("Fly Play");
    EXPECT_EQ(bee->Place.position.x, 20);
    machine.Call("Fly ResetPosition");
    EXPECT_EQ(PositionOf(*bee), start);
}

TEST_F(TweenAssetTest, FliesToRevealedSymbols) {
    machine.Call("Fly PlayToRevealOutcomePosition");
    EXPECT_EQ(PositionOf(*bee), PositionOfSymbol(0, 1));
    EXPECT_NEAR(machine.Call("Fly PlayToRevealOutcomePosition all"), 0.8, 0.1);
    EXPECT_EQ(PositionOf(*bee), PositionOfSymbol(2, 2));
    machine.Call("Fly TweenToSymbolPositionOnReel 1 D");
    EXPECT_EQ(PositionOf(*bee), PositionOfSymbol(1, 1));
    machine.Call("Fly TweenToSymbolPositionOnReel 1 E"); // the reel doesn't show E
    EXPECT_EQ(PositionOf(*bee), PositionOfSymbol(1, 1));
}

TEST_F(TweenAssetTest, FliesToTheRowOrColumnOfASymbol) {
    machine.Game().Tags.Get("Cell00")->Parent()->Place.position = {30, 70};
    const Vec2 start = PositionOf(*bee), symbol = PositionOfSymbol(1, 1);
    machine.Call("Fly TweenToSymbolPositionOnReel 1 D false row");
    EXPECT_EQ(PositionOf(*bee), (Vec2{start.x, symbol.y}));
    machine.Call("Fly TweenToSymbolPositionOnReel 1 D false column");
    EXPECT_EQ(PositionOf(*bee), symbol);
}

TEST_F(TweenAssetTest, AllObjectsOfAGroupFlyAtTheSameTime) {
    fly->TweenObject = nullptr;
    fly->TweenObjectsParent = swarm;
    for (const auto& each : swarm->Children()) each->SetActive(false);
    fly->WaitBeforeDeactivation = 0.3f;
    fly->StartRoutine(fly->TweenGroupFromSymbolPositionToRevealOutcomes({}));
    machine.Play(0.3);
    const std::pair<size_t, size_t> cPlaces[] = {{0, 1}, {1, 1}, {1, 3}, {2, 2}};
    for (size_t i = 0; i < 4; ++i) {
        EXPECT_TRUE(swarm->Children()[i]->IsActive());
        EXPECT_EQ(PositionOf(*swarm->Children()[i]), PositionOfSymbol(cPlaces[i].first, cPlaces[i].second));
    }
    EXPECT_FALSE(swarm->Children()[4]->IsActive());
    machine.Play(0.4);
    EXPECT_FALSE(swarm->Children()[0]->IsActive());
}

TEST_F(TweenAssetTest, BezierAnimationsEndAtTheirTarget) {
    EXPECT_EQ(Bezier<Vec2>({{0, 0}, {1, 2}, {2, 0}}, 0.5f), (Vec2{1, 1}));
    fly->StartRoutine(BezierAnimation(*bee, 1, {200, 0, 0}, {100, 100, 0}, {100, 100, 0}));
    const Vec2 from = PositionOf(*bee);
    machine.Play(0.5);
    EXPECT_GT(PositionOf(*bee).y, std::max(from.y, 0.f) + 20);
    machine.Play(0.6);
    EXPECT_EQ(PositionOf(*bee), (Vec2{200, 0}));
}

} // namespace
} // namespace ZodaDerira2::Testing
