// The time that the game takes to start, to draw a frame of a round with four cards, to open a slot machine, and to
// draw a frame while its reels turn.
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
        while (!HasLobby()) game->Frame();
    }
    ~NewPlayersGame() {
        game.reset();
        std::filesystem::remove_all(folder);
    }

    bool HasLobby() const {
        const SceneObject* city = game->Find("").Find(cCity);
        return city && city->IsActive() && !game->Played.Services().Resolve<UIManager>()->LoadingScreenIsActive();
    }
    // Gives the player a star, and ends the tutorial, which would block the taps below.
    void UnlockFourCards() {
        const auto sim = game->Played.Services().Resolve<ISimulationProvider<MetaSimulation>>()->Sim();
        const auto collection =
            sim->AdventureManager()->GetAdventures().front()->AllPoints().front()->CurrentStickerCollection();
        const auto stickers = New<DEBUG_GenerateLootCmd>();
        for (const auto& [resource, amount] : collection->GetResourceAndAmountsForCompletion())
            stickers->LootDescriptors.push_back(
                {{.Type = LootType::Resource, .Proto = resource.Proto(), .Amount = Math::FixedPointNumber(amount)}});
        Do(New<DEBUG_DisableFTUECmd>());
        Do(stickers);
        Do(New<ClaimStickerCollectionCmd>(collection));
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
        game->Picture(); // the first picture opens the window, and loads what is visible
    }
    void OpenListOfMachines() {
        Do(New<DEBUG_DisableFTUECmd>());
        game->Tap("UI/NavHUDLayer/NavigationHUD/Side/Games");
        game->Play(1);
    }
    void OpenMachine() { // waits until all of it is visible
        game->Tap("UI/LocalPopupLayer2/MinigameSelectDialog/Card/List/Options/Option/Play");
        const SceneObject& all = game->Find("");
        while (!all.Find(cSpinButton) || all.GetBelow<BallTransitionPanel>(Engine::Among::Active)) game->Frame();
        game->Picture();
    }
    void Do(const Ref<ISimCommand>& command) {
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

// The same frame, but the driver discards all triangles. Without a graphics card it would draw them in software, which
// would hide the cost of the game itself.
void UndrawnFrameOfFourCards(benchmark::State& state) {
    NewPlayersGame player;
    player.PlayFourCards();
    Engine::Batch batch;
    Engine::Painter& output = player.game->Played.Device().Output;
    output.batch = &batch;
    player.game->Frame(); // loads what is seen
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
    static constexpr int64_t cFramesPerSpin = 100; // frames of 10 ms, measured while the reels turn
    NewPlayersGame player;
    player.OpenListOfMachines();
    player.OpenMachine();
    for (int64_t frame = 0; auto _ : state) {
        if (frame++ % cFramesPerSpin == 0) {
            state.PauseTiming();
            player.game->Play(8); // until the last spin's prizes have been shown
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
