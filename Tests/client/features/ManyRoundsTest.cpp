// One who taps wherever he likes plays round after round. Nothing may stall, fail or grow.
//
//     QZ_ROUNDS=100 ./qz_client_tests --gtest_filter='ManyRoundsTest.*'
#include "client/features/Features.h"
#include "client/frame/ClientFixtures.h"
#include "client/shell/boot/ScriptedGame.h"
#include "core/random/LCGRandom.h"
#include "engine/TestWorld.h"
#include "engine/device/Files.h"
#include "engine/ui/Canvas.h"
#include "game/zidor/round/ZidorSim.h"
#include "simulation/ISimulationProvider.h"

#include <malloc.h>

namespace Brackwen::Client {
namespace {

// What leads on to the next round, the most urgent first. Of several in a row, any one will do.
constexpr const char* cWaysOn[] = {
    "UI/GlobalPopupLayer/GenericMessageBox/Card/Corner/Close",   "UI/GlobalPopupLayer/GenericMessageBox/Card/Buttons/One",
    "UI/LocalPopupLayer/AwardsDialog/Continue",           "UI/LocalPopupLayer2/PreZidorDialog/Body/Cards/CardOption",
    "UI/LocalPopupLayer3/PreZidorRoomSelectDialog/Rooms", "UI/FullScreenOverlayLayer/Territory/City/First",
};

// Taps anywhere, and now and then what leads on, or the device's back button. Who quits by that comes back.
class RestlessPlayer {
public:
    void Act() {
        if (!_game || _game->Played.HasQuit()) return Start();
        const int32_t mood = _random.Range(1, 20);
        if (mood == 1)
            _game->Run("back");
        else if (mood > 6 || !GoOn())
            TapAt(AnyPlace());
        _game->Play(0.2);
    }
    // Another one than the last time.
    bool HasNewRound() {
        const Ref<Sim::ZidorSim> round = _game->Played.Services().Resolve<ISimulationProvider<Sim::ZidorSim>>()->Sim();
        return round && std::exchange(_round, round) != round;
    }
    ScriptedGame& Game() { return *_game; }

private:
    void Start() {
        _game.reset(); // the player's data are written
        _game.emplace(GameSettings{.data = Engine::InProject("Data"),
                                   .installed = "installed",
                                   .player = _folder.path,
                                   .install = InstallFeatures});
        _game->Play(3);
    }
    bool GoOn() {
        for (const char* path : cWaysOn) {
            const SceneObject* way = _game->Find("").Find(path);
            if (!way || !way->IsActive()) continue;
            std::vector<const SceneObject*> choices;
            for (const auto& sibling : way->Parent()->Children())
                if (sibling->IsActive() && sibling->Name == way->Name) choices.push_back(sibling.Get());
            const SceneObject& choice = *choices[_random.Int() % choices.size()];
            TapAt(LocalToScreen(choice, choice.Area.Center()));
            return true;
        }
        return false;
    }
    Vec2 AnyPlace() {
        const Vec2 size = _game->Played.Device().Size;
        const float x = _random.Float() * size.x;
        return {x, _random.Float() * size.y};
    }
    void TapAt(Vec2 place) {
        _game->Played.Device().Input.Press(0, place);
        _game->Frame();
        _game->Played.Device().Input.Release(0, place);
        _game->Frame();
    }

    const Engine::Testing::TestFolder _folder;
    std::optional<ScriptedGame> _game;
    Ref<Sim::ZidorSim> _round; // the latest
    LCGRandom _random{1};
};

size_t AllocatedBytes() {
    const auto info = ::mallinfo2();
    return info.uordblks + info.hblkhd;
}

} // namespace

TEST(ManyRoundsTest, ARestlessPlayerFindsNothingBroken) {
    const char* const chosen = std::getenv("QZ_ROUNDS");
    const int32_t rounds = chosen ? std::stoi(chosen) : 1;
    RestlessPlayer player;
    player.Act();
    const DeferredClient::Testing::LogWatch log(Utils::LoggingLevel::Error); // the game has begun with a log of its own
    size_t afterTen = 0;
    for (int32_t round = 1; round <= rounds; ++round) {
        for (int32_t acts = 0; !player.HasNewRound(); ++acts) {
            player.Act();
            if (acts < 5000) continue;
            WritePng("stalled.png", player.Game().Picture());
            FAIL() << "Round " << round << " is nowhere to be had: see stalled.png.";
        }
        if (round == 10) afterTen = AllocatedBytes();
    }
    EXPECT_THAT(log.Messages(), testing::ElementsAre());
    if (rounds > 10) EXPECT_LE(AllocatedBytes(), afterTen + afterTen / 20);
}

} // namespace Brackwen::Client
