// Plays round after round with random taps: on the first day, on the next day and a month later. The game mustn't
// stall, log errors, leak memory or show faults on the screen.
//
//     QZ_ROUNDS=100 QZ_SEED=2 ./qz_features_tests --gtest_filter='ManyRoundsTest.*'
#include "client/fixtures/ClientFixtures.h"
#include "client/fixtures/GameFixture.h"
#include "client/fixtures/ScreenWatch.h"
#include "core/random/LCGRandom.h"
#include "engine/render/PixelFiles.h"
#include "engine/ui/Canvas.h"
#include "game/zidor/round/ZidorSim.h"
#include "simulation/ISimulationProvider.h"

#include <malloc.h>

namespace Brackwen::Client {
namespace {

int32_t NumberFrom(const char* variable, int32_t otherwise) {
    const char* const chosen = std::getenv(variable);
    return chosen ? std::stoi(chosen) : otherwise;
}

// The buttons that lead to the next round, in order of priority. If a button has siblings with the same name, one of
// them is picked at random.
constexpr const char* cOnwardButtons[] = {
    "UI/GlobalPopupLayer/GenericMessageBox/Card/Corner/Close",
    "UI/GlobalPopupLayer/GenericMessageBox/Card/Buttons/One",
    "UI/LocalPopupLayer/AwardsDialog/Continue",
    "UI/LocalPopupLayer2/PreZidorDialog/Body/Cards/CardOption",
    "UI/LocalPopupLayer3/PreZidorRoomSelectDialog/Rooms",
    "UI/FullScreenOverlayLayer/Territory/City/First",
};

// Taps random places, and sometimes an onward button or the device's back button. If that quits the game, it is
// restarted. Most rounds are played to the end, because the taps don't reach the exit button.
struct ManyRoundsTest : GameFixture {
    void RestartAfter(TimeSpan away) {
        Stop();
        Start();
        game->Clock.Advance(_played += away);
        game->Play(3);
        _watch.emplace(*game);
        _log.emplace(Utils::LoggingLevel::Error); // created after Start(), because Start() replaces the logger
    }
    void Stop() {
        if (!game) return;
        _played = game->Clock.Elapsed();
        // These errors are expected, because the player also taps unaffordable items and leaves while an image is still
        // being revealed.
        EXPECT_THAT(_log->Messages(), testing::Each(testing::AnyOf(testing::HasSubstr("Failed cost"),
                                                                   testing::HasSubstr("Sim is null"))));
        _log.reset();
        _watch.reset();
        Close();
    }
    void ActRandomly() {
        if (game->Played.HasQuit()) RestartAfter(TimeSpan::FromMinutes(1));
        const int32_t mood = _random.Range(1, 20);
        if (mood == 1 && !Round())
            _watch->TryToLeave();
        else if (mood > 6 || !TapOnwardButton())
            TapAt(RandomPlace());
        game->Play(0.2);
        for (const std::string& fault : _watch->FindFaults()) {
            const std::string picture = Format("bothers{0}.png", ++_faults);
            WritePng(picture, game->Picture());
            ADD_FAILURE() << fault << ": see " << picture;
        }
    }
    void AddChips() {
        Get("stamina", 10'000);
        game->Played.Services().Resolve<UIActionRegistry>()->TriggerAction("update_hud_resources_instant");
    }
    // Returns whether another round has started since the last call.
    bool HasNewRound() {
        const Ref<Sim::ZidorSim> round = game->Played.Services().Resolve<ISimulationProvider<Sim::ZidorSim>>()->Sim();
        return round && std::exchange(_round, round) != round;
    }

private:
    Ref<Sim::ZidorSim> Round() { return game->Played.Services().Resolve<ISimulationProvider<Sim::ZidorSim>>()->Sim(); }
    bool TapOnwardButton() {
        for (const char* path : cOnwardButtons) {
            const SceneObject* button = game->Find("").Find(path);
            if (!button || !button->IsActive()) continue;
            std::vector<const SceneObject*> choices;
            for (const auto& sibling : button->Parent()->Children())
                if (sibling->IsActive() && sibling->Name == button->Name) choices.push_back(sibling.Get());
            const SceneObject& choice = *choices[_random.Int() % choices.size()];
            TapAt(LocalToScreen(choice, choice.Area.Center()));
            return true;
        }
        return false;
    }
    Vec2 RandomPlace() {
        const Vec2 size = game->Played.Device().Size;
        const float x = _random.Float() * size.x;
        return {x, _random.Float() * (Round() ? size.y * 0.9f : size.y)};
    }
    void TapAt(Vec2 place) {
        game->Played.Device().Input.Press(0, place);
        game->Frame();
        game->Played.Device().Input.Release(0, place);
        game->Frame();
    }

    Ref<Sim::ZidorSim> _round; // the latest round
    TimeSpan _played;          // game time since the first start, including the days between the sessions
    std::optional<ScreenWatch> _watch;
    std::optional<DeferredClient::Testing::LogWatch> _log;
    int32_t _faults = 0;
    LCGRandom _random{NumberFrom("QZ_SEED", 1)};
};

size_t AllocatedBytes() {
    const auto info = ::mallinfo2();
    return info.uordblks + info.hblkhd;
}

} // namespace

TEST_F(ManyRoundsTest, RandomTapsCauseNoFaultsStallsOrLeaks) {
    const int32_t rounds = NumberFrom("QZ_ROUNDS", 1);
    std::vector<size_t> memory; // allocated bytes after every tenth round
    int32_t round = 0;
    for (const int32_t visit : {1, 2, 3}) {
        RestartAfter(TimeSpan::FromDays(visit == 1 ? 0 : visit == 2 ? 1 : 30));
        for (int32_t acts = 0; acts < 30; ++acts) ActRandomly();
        for (; round < rounds * visit / 3; ++round) {
            for (int32_t acts = 0; !HasNewRound(); ++acts) {
                ActRandomly();
                if (acts == 1000) AddChips(); // random bets may have used up all chips
                if (acts < 5000) continue;
                WritePng("stalled.png", game->Picture());
                FAIL() << "Round " << round + 1 << " can't be reached: see stalled.png.";
            }
            if (round % 10 == 9) memory.push_back(AllocatedBytes());
        }
    }
    Stop();
    // By the halfway point, nearly all screens have been loaded and stay in memory. After that, memory may grow by up
    // to 10%, because rooms differ in size. Each leaked round would add 1%.
    if (memory.size() < 4) return;
    const size_t half = memory[(memory.size() - 1) / 2];
    EXPECT_LE(memory.back(), half + half / 10) << testing::PrintToString(memory);
}

} // namespace Brackwen::Client
