// A player who taps at random plays round after round: one evening, the next day, and a month later. Nothing may stall,
// fail, keep growing, or get in the way.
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

// The buttons that lead on to the next round, the most urgent first. Of several siblings with such a name, a random one
// is tapped.
constexpr const char* cWaysOn[] = {
    "UI/GlobalPopupLayer/GenericMessageBox/Card/Corner/Close",
    "UI/GlobalPopupLayer/GenericMessageBox/Card/Buttons/One",
    "UI/LocalPopupLayer/AwardsDialog/Continue",
    "UI/LocalPopupLayer2/PreZidorDialog/Body/Cards/CardOption",
    "UI/LocalPopupLayer3/PreZidorRoomSelectDialog/Rooms",
    "UI/FullScreenOverlayLayer/Territory/City/First",
};

// Taps anywhere, and now and then a button that leads on, or the device's back button. If that quits the game, the
// player comes back. Most rounds are played to their end, because the button for leaving them is out of reach.
struct ManyRoundsTest : GameFixture {
    void ComeBackAfter(TimeSpan away) {
        Stop();
        Start();
        game->Clock.Advance(_played += away);
        game->Play(3);
        _watch.emplace(*game);
        _log.emplace(Utils::LoggingLevel::Error); // after Start(), which replaces the logger
    }
    void Stop() {
        if (!game) return;
        _played = game->Clock.Elapsed();
        // These errors are expected: the player also taps what they can't pay, and leaves while a picture is still
        // being uncovered.
        EXPECT_THAT(_log->Messages(), testing::Each(testing::AnyOf(testing::HasSubstr("Failed cost"),
                                                                   testing::HasSubstr("Sim is null"))));
        _log.reset();
        _watch.reset();
        Close();
    }
    void Act() {
        if (game->Played.HasQuit()) ComeBackAfter(TimeSpan::FromMinutes(1));
        const int32_t mood = _random.Range(1, 20);
        if (mood == 1 && !Round())
            _watch->Leave();
        else if (mood > 6 || !GoOn())
            TapAt(AnyPlace());
        game->Play(0.2);
        for (const std::string& fault : _watch->Look()) {
            const std::string picture = Format("bothers{0}.png", ++_faults);
            WritePng(picture, game->Picture());
            ADD_FAILURE() << fault << ": see " << picture;
        }
    }
    void GetChips() {
        Get("stamina", 10'000);
        game->Played.Services().Resolve<UIActionRegistry>()->TriggerAction("update_hud_resources_instant");
    }
    // Whether another round has begun since the last call.
    bool HasNewRound() {
        const Ref<Sim::ZidorSim> round = game->Played.Services().Resolve<ISimulationProvider<Sim::ZidorSim>>()->Sim();
        return round && std::exchange(_round, round) != round;
    }

private:
    Ref<Sim::ZidorSim> Round() { return game->Played.Services().Resolve<ISimulationProvider<Sim::ZidorSim>>()->Sim(); }
    bool GoOn() {
        for (const char* path : cWaysOn) {
            const SceneObject* way = game->Find("").Find(path);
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

    Ref<Sim::ZidorSim> _round; // the latest
    TimeSpan _played;          // since the very first start, including the days between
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

TEST_F(ManyRoundsTest, ARestlessPlayerFindsNothingBroken) {
    const int32_t rounds = NumberFrom("QZ_ROUNDS", 1);
    std::vector<size_t> memory; // after each tenth round
    int32_t round = 0;
    for (const int32_t visit : {1, 2, 3}) {
        ComeBackAfter(TimeSpan::FromDays(visit == 1 ? 0 : visit == 2 ? 1 : 30));
        for (int32_t acts = 0; acts < 30; ++acts) Act();
        for (; round < rounds * visit / 3; ++round) {
            for (int32_t acts = 0; !HasNewRound(); ++acts) {
                Act();
                if (acts == 1000) GetChips(); // random bets may have lost everything
                if (acts < 5000) continue;
                WritePng("stalled.png", game->Picture());
                FAIL() << "Round " << round + 1 << " can't be reached: see stalled.png.";
            }
            if (round % 10 == 9) memory.push_back(AllocatedBytes());
        }
    }
    Stop();
    // Halfway through, nearly all screens have been seen, and stay in memory. From then on, memory may still grow by a
    // tenth, because rooms differ in size. Each round that is never freed would add a hundredth.
    if (memory.size() < 4) return;
    const size_t half = memory[(memory.size() - 1) / 2];
    EXPECT_LE(memory.back(), half + half / 10) << testing::PrintToString(memory);
}

} // namespace Brackwen::Client
