// Measures how long the game takes to start, to open a slot machine, and to render a frame of a four-card round or of
// spinning reels.
#include "client/boot/ScriptedGame.h"
#include "client/login/LoginInstaller.h"
#include "engine/device/Files.h"
#include "engine/render/Batch.h"
#include "features/room/hud/BallTransitionPanel.h"
#include "game/MetaSimulation.h"
#include "game/adventures/AdventureManager.h"
#include "game/loot/LootCommands.h"
#include "game/quests/StickerCommands.h"
#include "game/resources/ProtoResource.h"
#include "game/tutorial/TutorialCommands.h"
#include "screens/frame/CommandDispatcher.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/root/UIManager.h"
#include "simulation/ISimulationProvider.h"

#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>
#include <filesystem>

using namespace Brackwen;
using namespace Brackwen::Client;

namespace {

constexpr const char* cCity = "UI/FullScreenOverlayLayer/Territory/City";
constexpr const char* cSpinButton = "UI/SlotMachine/GameRoot/StrategyNode/SpinButton";

struct NewPlayersGame {
    NewPlayersGame() {
        std::filesystem::remove_all(folder);
        const std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path();
        game.emplace(GameSettings{.data = Qz::Engine::InProject("Data"),
                                  .installed = program + "/installed",
                                  .player = folder,
                                  .install = InstallLogin});
        while (!IsInLobby()) game->Frame();
    }
    ~NewPlayersGame() {
        game.reset();
        std::filesystem::remove_all(folder);
    }

    bool IsInLobby() const {
        const SceneObject* city = game->Find("").Find(cCity);
        return city && city->IsActive() && !game->Played.Services().Resolve<UIManager>()->LoadingScreenIsActive();
    }
    // Unlocks four cards by completing a sticker collection, and ends the tutorial because it would block taps.
    void UnlockFourCards() {
        const auto sim = game->Played.Services().Resolve<ISimulationProvider<MetaSimulation>>()->Sim();
        const auto collection =
            sim->AdventureManager()->GetAdventures().front()->AllPoints().front()->CurrentStickerCollection();
        const auto stickers = New<DEBUG_GenerateLootCmd>();
        for (const auto& [resource, amount] : collection->GetResourceAndAmountsForCompletion())
            stickers->LootDescriptors.push_back(
                {{.Type = LootType::Resource, .Proto = resource.Proto(), .Amount = Math::FixedPointNumber(amount)}});
        RunCommand(New<DEBUG_DisableFTUECmd>());
        RunCommand(stickers);
        RunCommand(New<ClaimStickerCollectionCmd>(collection));
    }
    void PlayFourCards() {
        UnlockFourCards();
        game->Tap(cCity + std::string("/First"));
        game->Play(4.5);
        game->Tap("UI/LocalPopupLayer3/PreZidorRoomSelectDialog/Rooms");
        game->Play(1.5);
        const auto cards = game->Find("UI/LocalPopupLayer2/PreZidorDialog/Body/Cards").Children();
        cards.back()->Name = "FourCards";
        game->Tap("UI/LocalPopupLayer2/PreZidorDialog/Body/Cards/FourCards");
        game->Play(15);
        game->Picture(); // the first screenshot creates the window and loads the visible assets
    }
    void OpenListOfMachines() {
        RunCommand(New<DEBUG_DisableFTUECmd>());
        game->Tap("UI/NavHUDLayer/NavigationHUD/Side/Games");
        game->Play(1);
    }
    void OpenMachine() { // returns when the machine is fully visible
        game->Tap("UI/LocalPopupLayer2/MinigameSelectDialog/Card/List/Options/Option/Play");
        const SceneObject& all = game->Find("");
        while (!all.Find(cSpinButton) || all.GetBelow<BallTransitionPanel>(Engine::Among::Active)) game->Frame();
        game->Picture();
    }
    void RunCommand(const Ref<ISimCommand>& command) {
        {
            const SynchronizationContext::Scope scope(game->Played.Device().GetWorld().MainThread);
            DeferredClient::ForgetTask(
                game->Played.Services().Resolve<DeferredClient::CommandDispatcher>()->CheckAndDispatchAsync(command));
        }
        game->Play(0.5);
    }

    const std::string folder = std::filesystem::temp_directory_path() / "bingo_benchmark";
    std::optional<ScriptedGame> game;
};

void StartToLobby(benchmark::State& state) {
    for (auto _ : state) NewPlayersGame();
}

void FrameOfFourCards(benchmark::State& state) {
    NewPlayersGame player;
    player.PlayFourCards();
    for (auto _ : state) player.game->Picture();
}

// Measures the same frame with rasterization disabled. Without a GPU, software rendering would hide the cost of the
// game itself.
void UndrawnFrameOfFourCards(benchmark::State& state) {
    NewPlayersGame player;
    player.PlayFourCards();
    Engine::Batch batch;
    Engine::Painter& output = player.game->Played.Device().Output;
    output.batch = &batch;
    player.game->Frame(); // loads the visible assets
    glEnable(GL_RASTERIZER_DISCARD);
    for (auto _ : state) player.game->Frame();
    glDisable(GL_RASTERIZER_DISCARD);
    output.batch = nullptr;
}

void TapToSlotMachine(benchmark::State& state) {
    NewPlayersGame player;
    player.OpenListOfMachines();
    for (auto _ : state) {
        player.OpenMachine();
        state.PauseTiming();
        player.game->Tap("UI/HUDLayer/MetaHUD/Top/Back");
        player.game->Play(1);
        state.ResumeTiming();
    }
}

void FrameOfTurningReels(benchmark::State& state) {
    static constexpr int64_t cFramesPerSpin = 100; // number of 10 ms frames that are measured per spin
    NewPlayersGame player;
    player.OpenListOfMachines();
    player.OpenMachine();
    for (int64_t frame = 0; auto _ : state) {
        if (frame++ % cFramesPerSpin == 0) {
            state.PauseTiming();
            player.game->Play(8); // long enough to show the previous spin's prizes
            player.game->Tap(cSpinButton);
            player.game->Play(0.4);
            state.ResumeTiming();
        }
        player.game->Picture();
    }
}

BENCHMARK(StartToLobby)->Unit(benchmark::kMillisecond);
BENCHMARK(FrameOfFourCards)->Unit(benchmark::kMillisecond);
BENCHMARK(UndrawnFrameOfFourCards)->Unit(benchmark::kMillisecond);
BENCHMARK(TapToSlotMachine)->Unit(benchmark::kMillisecond);
BENCHMARK(FrameOfTurningReels)->Unit(benchmark::kMillisecond);

} // namespace
