#include "engine/assets/Assets.h"
#include "engine/audio/AudioEvents.h"
#include "engine/audio/Mixer.h"
#include "engine/device/Files.h"
#include "engine/testing/Pictures.h"
#include "engine/ui/Label.h"
#include "runtime/tasks/UnseenFailures.h"
#include "slots/FaultLog.h"
#include "slots/SlotStage.h"
#include "slots/sound/SoundManager.h"
#include "slots/wins/MeshLineRenderer.h"

#include <fstream>

namespace ZodaDerira2::Testing {
namespace {

std::string ReadShipped(const std::string& path) {
    std::ifstream file(InProject("Data/Bundles/_zidor/" + path));
    return {std::istreambuf_iterator<char>(file), {}};
}

constexpr const char *
    cFruits =
       R"(["cherry", "lemon", "plum", "bell", "bar", "seven", "crown", "star", "clover", "horseshoe", "jackpot_small", "jackpot_large"])",
   *cMinerals = R"(["stone", "lamp", "gem", "pickaxe", "cart", "vein"])";

// What is written in the configurations, and what stands there instead.
using Fault = std::pair<std::string, std::string>;

std::string ReadWith(const Fault& fault, const std::string& path) {
    std::string text = ReadShipped(path);
    const size_t at = fault.first.empty() ? text.npos : text.find(fault.first);
    return at == text.npos ? text : text.replace(at, fault.first.size(), fault.second);
}

// A machine of the game as it is shipped. Its host answers each spin with the same.
struct ShippedMachine {
    ShippedMachine(const std::string& id, const std::string& symbols, const std::string& reels, const std::string& spin,
                   const Fault& fault = {})
        : stage(ReadWith(fault, "_games/" + id + "/config/" + id + ".json"), [&](SlotStage& prepared) {
              TestHost& host = *prepared.Host;
              const std::string common = "_common/zodaderira2/config/reels5x3.json";
              host.Files.Add(common, ReadWith(fault, common));
              const bool isFruit = id == "brisvanechips";
              for (const std::string& art :
                   isFruit ? Words{"Machine", "PaytableCard", "OneDiamond", "TwoDiamonds", "ThreeDiamonds"}
                           : Words{"Machine", "PaytableCard"})
                  host.Templates.Add(id + "/Prefabs/" + art, RefTo(const_cast<SceneObject*>(&prepared.Screens.Get(
                                                                 "Bundles/_zidor/_games/" + id + "/Prefabs/" + art))));
              host.Sounds.Add(id + "/Sounds/Theme", sounds.TrySound("Bundles/_zidor/_games/" + id + "/Sounds/Theme"));
              for (const std::string sound :
                   {"Spin", "Turn", "Stop1", "Stop2", "Stop3", "Stop4", "Stop5", "WinSmall", "WinHuge"})
                  host.Sounds.Add("_common/zodaderira2/Sounds/" + sound,
                                  sounds.TrySound("Bundles/_zidor/_common/zodaderira2/Sounds/" + sound));
              for (const std::string sound : {"SFX_Explode_BigWin", "SFX_Doober_BigWin"}) {
                  const std::string path = "_tolvanex/_common/zodaderira2/audio/" + sound;
                  host.Sounds.Add(path, sounds.TrySound("Bundles/_zidor/" + path));
              }
              const std::string window = R"("ReelsBySymbolIndex": )" + reels;
              host.Replies.Add("state",
                               R"({"CostDescription": {"CostToPlay": 100}, "ValidPaylineWagers": [1, 2, 5], )" +
                                   window + R"(, "WinCelebrationThresholds": {"Entries": [{"Max": 99, "Level": "SMALL"},
                                       {"Max": 999999, "Level": "HUGE"}]}, "SymbolsAtIndexPosition": )" +
                                   symbols + "}");
              host.Replies.Add("spin", "{" + window + ", " + spin + "}");
          }) {
        stage.Game().Audio =
            New<AudioEvents>(stage.world.MainThread, sounds, New<Mixer>(stage.clock, MixerOutput::None));
        stage.Player().Play(1);
    }
    void Spin() { stage.Api.DispatchEvent(CoreEvents::CHANGE_STATE, std::string("OnSpin")); }

    const FaultLog faults;
    Assets sounds{InProject("Data")};
    SlotStage stage;
};

// Each machine of the game shows a win as the player's host reports it: says it, lights it and hands it over.
TEST(ShippedMachinesTest, ShowWhatHasBeenWon) {
    struct Case {
        const char *id, *symbols, *reels, *spin, *said;
        size_t lines, lit;
    };
    const Case cases[] = {
        {"brisvanechips", cFruits, "[[1, 4, 8], [5, 7, 8], [2, 8, 1], [7, 1, 9], [1, 6, 3]]",
         R"("TotalWin": 1000, "PLW": [3, 1000, 31])", "Line 4 Pays: 1,000", 1, 5},
        {"brisvanediamonds", cMinerals, "[[0, 1, 2], [0, 1, 2], [0, 1, 2], [0, 1, 2], [0, 1, 2]]",
         R"("TotalWin": 1000, "PossibleScatterPayWin": [{"Chips": 1000, "ReelRowsContributing": [[0, 2], [1, 0], [4, 2]]}])",
         "Gems pay: 1,000", 0, 3}};
    for (const Case& each : cases) {
        ShippedMachine machine(each.id, each.symbols, each.reels, each.spin);
        SlotStage& stage = machine.stage;
        EXPECT_TRUE(stage.Game().Service<SoundManager>().IsMusicPlaying()) << each.id;
        float largest = 1; // of the middle of the reels: a wave runs over them while nobody plays
        for (int32_t i = 0; i < 90; ++i) {
            stage.Play(0.1);
            largest = std::max(largest, stage.Game().Tags.Get("Cell22")->Place.scale.x);
        }
        EXPECT_GT(largest, 1.1f) << each.id;
        EXPECT_EQ(stage.Game().Tags.Get("Cell22")->Place.scale, (Vec2{1, 1})) << each.id;
        stage.Player().Tap("Panel/GameRoot/StrategyNode/Betsicle/Help");
        stage.Play(1);
        stage.Player().Tap("Panel/GameRoot/Paytable/Body/NP-closeButton");
        stage.Play(1);
        machine.Spin();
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
        EXPECT_EQ(line->Get<Label>()->_text, each.said);
        if (each.lines > 0) {
            stage.Player().Find("Panel/GameRoot/StrategyNode/SpinButton/Sparkles").SetActive(false);
            EXPECT_TRUE(LooksLike(InProject("Tests/pictures/slot-fruit-win.png"), stage.Picture()));
        }
        EXPECT_EQ(machine.faults.All(), "") << each.id;
    }
}

// Whoever makes a machine errs by a letter. The player spins all the same, or hears that he can't, and the log says
// why.
TEST(ShippedMachinesTest, AWrongLetterKeepsNobodyInAMachine) {
    const struct {
        Fault fault;
        const char* said;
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
    for (const auto& [fault, said, canSpin] : cCases) {
        ShippedMachine machine("brisvanechips", cFruits, "[[1, 4, 8], [5, 7, 8], [2, 8, 1], [7, 1, 9], [1, 6, 3]]",
                               R"("TotalWin": 1000, "PLW": [3, 1000, 31])", fault);
        const RoutineId start = machine.stage.Start();
        machine.stage.Play(8);
        EXPECT_FALSE(machine.stage.world.Routines.IsRunning(start)) << fault.second;
        machine.Spin();
        machine.stage.Play(12);
        EXPECT_EQ(machine.stage.Host->Claimed > 0, canSpin) << fault.second;
        EXPECT_NE(machine.faults.All().find(said), std::string::npos) << fault.second << "\n" << machine.faults.All();
    }
    SetUnseenFailureHandler({});
}

TEST(ShippedMachinesTest, PotsShineWhenTheyWinTheJackpot) {
    ShippedMachine machine(
        "brisvanechips", cFruits, "[[0, 10, 2], [4, 1, 11], [3, 8, 5], [10, 6, 2], [1, 10, 0]]",
        R"("TotalWin": 10000, "SubSymbols": [[0, -1, -1], [-1, 2, -1], [-1, -1, 1], [-1, -1, -1], [-1, -1, -1]],
                               "ReelSpinEvents": [{"PossibleJackpotStrike": [
                               {"Level": 1, "WinAmount": 10000, "SymbolTriggerValue": 5}]}])");
    machine.Spin();
    machine.stage.Play(6);
    // Its sparks depend on every frame.
    machine.stage.Player().Find("Panel/GameRoot/StrategyNode/SpinButton/Sparkles").SetActive(false);
    EXPECT_TRUE(LooksLike(InProject("Tests/pictures/slot-fruit-jackpot.png"), machine.stage.Picture()));
    machine.stage.Play(6);
    EXPECT_EQ(machine.stage.Host->Claimed, 10000);
    EXPECT_EQ(machine.faults.All(), "");
}

} // namespace
} // namespace ZodaDerira2::Testing
