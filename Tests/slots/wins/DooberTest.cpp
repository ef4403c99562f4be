#include "slots/effects/DooberToTargetEffect.h"
#include "slots/reels/ReelMachine.h"

#include <cmath>

namespace ZodaDerira2::Testing {
namespace {

TEST(DooberTest, SymbolsSendTheirDoobersOneAfterAnother) {
    ReelMachine machine(R"({"Strategies": {"Coins": {"Type": "DooberToTargetSymbolStrategy",
        "Strategies": {"ReelSet": "Reels"}, "Tags": {"TargetObj": "Cell22"},
        "MetaData": {"SymbolNameToDoober": "A", "StartDelay": 0.5, "Duration": 1}}}})");
    machine.Host->Replies["test/state"] = R"({"SymbolsAtIndexPosition": ["A", "B"], "ValidPaylineWagers": [1],
                                              "ReelsBySymbolIndex": [[0, 1, 1], [1, 1, 0], [1, 1, 1]]})";
    machine.Play(0.3);
    std::vector<Handle<SceneObject>> coins;
    for (const auto& [reel, row] : {std::pair{0, 0}, std::pair{1, 2}}) {
        const auto coin = New<SceneObject>();
        coin->Name = "Doober";
        coin->SetActive(false);
        coin->SetParent(machine.Reels()
                            .SlotReelStrategies[static_cast<size_t>(reel)]
                            ->GetSlotSymbol(row)
                            ->SymbolDictionary["A"]
                            .Get());
        coins.emplace_back(coin.Get());
    }
    auto& strategy = machine.Get<AViewStrategy>("Coins");
    const auto play = [&] {
        strategy.StartRoutine(CallStep(strategy, *strategy.GetType().FindMethod("Play"), {})->Take());
    };
    play();
    const Vec3 target = machine.Game().Tags.Get("Cell22")->WorldPosition();
    const auto hasArrived = [&](size_t coin) { return std::abs(coins[coin]->WorldPosition().x - target.x) < 3; };
    machine.Play(1.2);
    EXPECT_FALSE(hasArrived(0));
    machine.Play(0.35);
    EXPECT_TRUE(hasArrived(0));
    EXPECT_FALSE(hasArrived(1));
    machine.Play(0.6);
    for (const auto& coin : coins) {
        EXPECT_FALSE(coin->IsActiveSelf());
        EXPECT_EQ(coin->Place.position, Vec2());
        EXPECT_EQ(coin->Parent()->Name, "A");
    }

    play();
    machine.Play(0.8);
    EXPECT_NE(coins[0]->Parent()->Name, "A");
    machine.Api.DispatchEvent(CoreEvents::UNLOAD_VIEW_ASSETS); // the stage ends, but its art is kept
    machine.Play(0.01);                                        // the coin must be back before the next stage starts
    EXPECT_EQ(coins[0]->Parent()->Name, "A");
}

TEST(DooberTest, AnEffectFliesToItsTargetOnce) {
    SlotStage stage("{}");
    stage.Play(0.1);
    stage.ReadTemplate(R"({"place": {"position": [30, 20]}})"); // "Test/1"
    const Ref<SceneObject> art =
        stage
            .ReadTemplate(R"({"name": "Art", "components": [{"type": "DooberToTargetEffect", "doober": "Coin",
        "target2": "Purse", "target": "Target2", "isEnabled": true, "startDelay": 0.5, "modifyScale": true, "ease": "EaseIn",
        "attachedEffect": "Test/1"}],
        "children": [{"name": "Coin"}, {"name": "Purse", "place": {"position": [100, 0], "scale": [2, 2]}}]})")
            ->Instantiate(&stage.View().Owner());
    const Handle<SceneObject> coin = art->Find("Coin");
    stage.Play(1.01);
    EXPECT_NEAR(coin->WorldPosition().x, 50, 3);
    EXPECT_NEAR(coin->Place.scale.x, 1.29, 0.05);
    EXPECT_EQ(coin->Find("Effect Attached")->Place.position, Vec2());
    stage.Play(1);
    EXPECT_EQ(coin->Parent(), art.Get());
    EXPECT_NEAR(coin->Place.position.x, 100, 0.1);
}

} // namespace
} // namespace ZodaDerira2::Testing
