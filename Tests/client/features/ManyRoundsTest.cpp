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

#include <malloc.h>

namespace Brackwen::Client {
namespace {

constexpr const char* cContinue = "UI/LocalPopupLayer/AwardsDialog/Continue";

// What leads on to the next round, the most urgent first. Of several in a row, any one will do.
constexpr const char* cWaysOn[] = {
    "UI/GlobalPopupLayer/GenericMessageBox/Card/Buttons/One",   cContinue,
    "UI/LocalPopupLayer2/PreZidorDialog/Body/Cards/CardOption", "UI/LocalPopupLayer3/PreZidorRoomSelectDialog/Rooms",
    "UI/FullScreenOverlayLayer/Territory/City/First",
};

class RestlessPlayer {
public:
    explicit RestlessPlayer(ScriptedGame& game) : _game(game) {}

    // True if it ended a round.
    bool Act() {
        const bool isOver = IsShown(cContinue);
        if (_random.Range(1, 4) > 1 || !GoOn()) TapAt(AnyPlace());
        _game.Play(0.2);
        return isOver && !IsShown(cContinue);
    }

private:
    SceneObject* Shown(const char* path) const {
        SceneObject* object = _game.Find("").Find(path);
        return object && object->IsActive() ? object : nullptr;
    }
    bool IsShown(const char* path) const { return Shown(path); }

    bool GoOn() {
        for (const char* path : cWaysOn)
            if (SceneObject* way = Shown(path)) {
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
        const Vec2 size = _game.Played.Device().Size;
        const float x = _random.Float() * size.x;
        return {x, _random.Float() * size.y};
    }
    void TapAt(Vec2 place) {
        _game.Played.Device().Input.Press(0, place);
        _game.Frame();
        _game.Played.Device().Input.Release(0, place);
        _game.Frame();
    }

    ScriptedGame& _game;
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
    const Engine::Testing::TestFolder folder;
    ScriptedGame game({.data = Engine::InProject("Data"),
                       .installed = "installed",
                       .player = folder.path,
                       .install = InstallFeatures});
    const DeferredClient::Testing::LogWatch log(Utils::LoggingLevel::Error); // the game has begun with a log of its own
    RestlessPlayer player(game);
    size_t afterTen = 0;
    for (int32_t round = 1; round <= rounds; ++round) {
        const TimeSpan started = game.Clock.Elapsed();
        while (!player.Act())
            if (game.Clock.Elapsed() - started > TimeSpan::FromMinutes(10)) {
                WritePng("stalled.png", game.Picture());
                FAIL() << "Round " << round << " doesn't end: see stalled.png.";
            }
        if (round == 10) afterTen = AllocatedBytes();
    }
    EXPECT_THAT(log.Messages(), testing::ElementsAre());
    if (rounds > 10) EXPECT_LE(AllocatedBytes(), afterTen + afterTen / 20);
}

} // namespace Brackwen::Client
