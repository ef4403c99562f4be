#include "engine/assets/Assets.h"
#include "engine/device/Files.h"
#include "engine/ui/Label.h"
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

// Each machine of the game shows a win as the player's host reports it: says it, lights it and hands it over.
TEST(ShippedMachinesTest, ShowWhatHasBeenWon) {
    struct Machine {
        std::string id;
        const char *symbols, *spin, *said;
        size_t lines, lit;
    };
    const Machine machines[] = {
        {"brisvanechips",
         R"(["cherry", "lemon", "plum", "bell", "bar", "seven", "crown", "star", "clover", "diamond", "jackpot_small", "jackpot_large"])",
         R"("PLW": [3, 1000, 31])", "Line 4 Pays: 1.0K", 1, 5},
        {"brisvanediamonds", R"(["stone", "lamp", "gem", "pickaxe", "cart", "vein"])",
         R"("PossibleScatterPayWin": [{"Chips": 1000, "ReelRowsContributing": [[0, 2], [1, 0], [4, 2]]}])",
         "Gems pay: 1.0K", 0, 3}};
    Assets sounds(InProject("Data"));
    for (const Machine& each : machines) {
        const FaultLog faults;
        SlotStage stage(ReadShipped("_games/" + each.id + "/config/" + each.id + ".json"), [&](SlotStage& prepared) {
            TestHost& host = *prepared.Host;
            host.Files.Add("_common/zodaderira2/config/reels5x3.json",
                           ReadShipped("_common/zodaderira2/config/reels5x3.json"));
            for (const std::string art : {"Machine", "PaytableCard"})
                host.Templates.Add(each.id + "/Prefabs/" + art,
                                   RefTo(const_cast<SceneObject*>(
                                       &prepared.Screens.Get("Bundles/_zidor/_games/" + each.id + "/Prefabs/" + art))));
            host.Sounds.Add(each.id + "/Sounds/Theme",
                            sounds.TrySound("Bundles/_zidor/_games/" + each.id + "/Sounds/Theme"));
            for (const std::string sound : {"Spin", "Turn", "Stop1", "Stop2", "Stop3", "Stop4", "Stop5", "WinSmall"})
                host.Sounds.Add("_common/zodaderira2/Sounds/" + sound,
                                sounds.TrySound("Bundles/_zidor/_common/zodaderira2/Sounds/" + sound));
            const std::string reels =
                R"("ReelsBySymbolIndex": [[0, 1, 2], [0, 1, 2], [0, 1, 2], [0, 1, 2], [0, 1, 2]])";
            host.Replies.Add("state", R"({"CostDescription": {"CostToPlay": 100}, "ValidPaylineWagers": [1, 2, 5], )" +
                                          reels +
                                          R"(, "WinCelebrationThresholds": {"Entries": [{"Max": 99, "Level": "SMALL"}]},
                                          "SymbolsAtIndexPosition": )" +
                                          each.symbols + "}");
            host.Replies.Add("spin", "{" + reels + R"(, "TotalWin": 1000, )" + each.spin + "}");
        });
        stage.Game().Audio =
            New<AudioEvents>(stage.world.MainThread, sounds, New<Mixer>(stage.clock, MixerOutput::None));
        stage.Player().Play(1);
        EXPECT_TRUE(stage.Game().Service<SoundManager>().IsMusicPlaying()) << each.id;
        stage.Player().Tap("Panel/GameRoot/StrategyNode/Betsicle/Help");
        stage.Play(1);
        stage.Player().Tap("Panel/GameRoot/Paytable/Body/NP-closeButton");
        stage.Play(1);
        stage.Api.DispatchEvent(CoreEvents::CHANGE_STATE, std::string("OnSpin"));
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
        EXPECT_EQ(faults.All(), "") << each.id;
    }
}

} // namespace
} // namespace ZodaDerira2::Testing
