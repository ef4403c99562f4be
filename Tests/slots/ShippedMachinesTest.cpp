#include "engine/testing/Pictures.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "runtime/tasks/UnseenFailures.h"
#include "slots/FaultLog.h"
#include "slots/ShippedMachine.h"
#include "slots/sound/SoundManager.h"
#include "slots/wins/MeshLineRenderer.h"

namespace ZodaDerira2::Testing {
namespace {

// Every shipped machine must announce a win, highlight the winning symbols and pay the win.
TEST(ShippedMachinesTest, WinsAreNamedLitUpAndPaid) {
    struct Case {
        const char *id, *reels, *spin, *message;
        size_t lines, lit;
    };
    const Case cases[] = {
        {"brisvanechips", "[[1, 4, 8], [5, 7, 8], [2, 8, 1], [7, 1, 9], [1, 6, 3]]",
         R"("TotalWin": 1000, "PLW": [3, 1000, 31])", "Line 4 Pays: 1,000", 1, 5},
        {"brisvanediamonds", "[[0, 1, 2], [0, 1, 2], [0, 1, 2], [0, 1, 2], [0, 1, 2]]",
         R"("TotalWin": 1000, "PossibleScatterPayWin": [{"Chips": 1000, "ReelRowsContributing": [[0, 2], [1, 0], [4, 2]]}])",
         "Gems pay: 1,000", 0, 3}};
    for (const Case& each : cases) {
        const FaultLog faults;
        ShippedMachine stage(each.id, each.reels, each.spin);
        EXPECT_TRUE(stage.Game().Service<SoundManager>().IsMusicPlaying()) << each.id;
        float largestScale = 1; // largest scale of the centre symbol during the idle animation
        for (int32_t i = 0; i < 90; ++i) {
            stage.Play(0.1);
            largestScale = std::max(largestScale, stage.Game().Tags.Get("Cell22")->Place.scale.x);
        }
        EXPECT_GT(largestScale, 1.1f) << each.id;
        EXPECT_EQ(stage.Game().Tags.Get("Cell22")->Place.scale, (Vec2{1, 1})) << each.id;
        stage.Player().Tap("Panel/GameRoot/StrategyNode/Betsicle/Help");
        stage.Play(1);
        stage.Player().Tap("Panel/GameRoot/Paytable/Body/NP-closeButton");
        stage.Play(1);
        stage.Spin();
        stage.Play(0.2);
        EXPECT_TRUE(stage.Game().Service<SoundManager>().IsLoopingSoundEffectAlreadyPlaying("Turn")) << each.id;
        size_t lit = 0;
        for (int32_t i = 0; i < 100 && lit < each.lit; ++i) {
            stage.Play(0.1);
            lit = 0;
            for (const auto* object : stage.Api.Owner().GetAllBelow<Component>())
                lit += object->Owner().Name == "BoxParticleEffect";
        }
        EXPECT_EQ(lit, each.lit) << each.id;
        EXPECT_EQ(stage.Api.Owner().GetAllBelow<MeshLineRenderer>(Among::Active).size(), each.lines) << each.id;
        EXPECT_EQ(stage.Host->Claimed, 1000) << each.id;
        const SceneObject* line = stage.View().Owner().Find("StrategyNode/Betsicle/Messages/Line");
        EXPECT_EQ(line->Get<Label>()->_text, each.message);
        if (each.lines > 0) {
            stage.Player().Find("Panel/GameRoot/StrategyNode/SpinButton/Sparkles").SetActive(false);
            EXPECT_TRUE(LooksLike(InProject("Tests/pictures/slot-fruit-win.png"), stage.Picture()));
        }
        EXPECT_EQ(faults.All(), "") << each.id;
    }
}

// Each case adds one fault, such as a misspelled name, to a configuration file. The machine's start routine must finish
// anyway, and the log must name the fault. `canSpin` is true if spins still pay.
TEST(ShippedMachinesTest, FaultyConfigurationsNeverBlockTheStart) {
    const struct {
        ShippedMachine::Fault fault;
        const char* logged;
        bool canSpin;
    } cCases[] = {
        {{"Prefabs/Machine", "Prefabs/Machin"}, "Prefabs/Machin", false},
        {{"SendStageTransition Base", "SendStageTransition Bas"}, "no stage Bas", false},
        {{R"("SlotSymbolObject": "Cell22")", R"("SlotSymbolObject": "Cel22")"},
         "No object has the tag Cel22 yet",
         false},
        {{"wait Reels InitializationComplete", "wait Reel InitializationComplete"}, "wait Reel Init", false},
        {{R"("PaylineObject": "Lines")", R"("PaylineObject": "Line")"}, "No object has the tag Line yet", true},
        {{R"("Spin": ["_common/zodaderira2", "Sounds/", "Spin", "cache"])", R"("Spin": [])"}, "", true},
        {{R"("Prefabs/Reels/SymbolGlow")", R"("Prefabs/Reels/SymbolGlo")"}, "Prefabs/Reels/SymbolGlo", true},
        {{R"("LuaScriptsBundleAndPath": ["_common/zodaderira2"])",
          R"("LuaScriptsBundleAndPath": ["_common/zodaderira"])"},
         "Failed to Load _common/zodaderira/Scripts/invite, there",
         true},
    };
    SetUnseenFailureHandler([](const std::exception_ptr&) {});
    for (const auto& [fault, logged, canSpin] : cCases) {
        const FaultLog faults;
        ShippedMachine machine("brisvanechips", "[[1, 4, 8], [5, 7, 8], [2, 8, 1], [7, 1, 9], [1, 6, 3]]",
                               R"("TotalWin": 1000, "PLW": [3, 1000, 31])", fault);
        const RoutineId start = machine.Start();
        machine.Play(8);
        EXPECT_FALSE(machine.world.Routines.IsRunning(start)) << fault.second;
        machine.Spin();
        machine.Play(12);
        EXPECT_EQ(machine.Host->Claimed > 0, canSpin) << fault.second;
        EXPECT_NE(faults.All().find(logged), std::string::npos) << fault.second << "\n" << faults.All();
    }
    SetUnseenFailureHandler({});
}

TEST(ShippedMachinesTest, TheReelsStopIfASpinGetsNoAnswer) {
    const FaultLog faults;
    ShippedMachine machine("brisvanechips", "[[1, 4, 8], [5, 7, 8], [2, 8, 1], [7, 1, 9], [1, 6, 3]]",
                           R"("TotalWin": 0)");
    const auto isReelSoundPlaying = [&] {
        return machine.Game().Service<SoundManager>().IsLoopingSoundEffectAlreadyPlaying("Turn");
    };
    const float& blur = machine.Game().Tags.Get("ReelArea")->Find("Blur0")->Get<Image>()->_color.a;
    machine.Host->Replies.Remove("spin");
    machine.Host->Delay = 1;
    machine.Spin();
    machine.Play(0.5);
    EXPECT_TRUE(isReelSoundPlaying());
    EXPECT_GT(blur, 0.8f);
    machine.Play(3);
    EXPECT_FALSE(isReelSoundPlaying());
    EXPECT_EQ(blur, 0);
}

TEST(ShippedMachinesTest, PotsLightUpWhenTheyWinTheJackpot) {
    const FaultLog faults;
    ShippedMachine machine(
        "brisvanechips", "[[0, 10, 2], [4, 1, 11], [3, 8, 5], [10, 6, 2], [1, 10, 0]]",
        R"("TotalWin": 10000, "SubSymbols": [[0, -1, -1], [-1, 2, -1], [-1, -1, 1], [-1, -1, -1], [-1, -1, -1]],
                               "ReelSpinEvents": [{"PossibleJackpotStrike": [
                               {"Level": 1, "WinAmount": 10000, "SymbolTriggerValue": 5}]}])");
    machine.Spin();
    machine.Play(6.5);
    // The spin button's sparkles depend on all previous frames, so they are hidden before the picture is taken.
    machine.Player().Find("Panel/GameRoot/StrategyNode/SpinButton/Sparkles").SetActive(false);
    EXPECT_TRUE(LooksLike(InProject("Tests/pictures/slot-fruit-jackpot.png"), machine.Picture()));
    machine.Play(6);
    EXPECT_EQ(machine.Host->Claimed, 10000);
    EXPECT_EQ(faults.All(), "");
}

} // namespace
} // namespace ZodaDerira2::Testing
