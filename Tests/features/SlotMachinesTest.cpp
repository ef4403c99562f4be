// Tests the slot machines through taps, from the lobby and back. One of the tests taps at random:
//
//     QZ_SPINS=500 ./qz_features_tests --gtest_filter='SlotMachinesTest.RandomTaps*'
#include "client/fixtures/ClientFixtures.h"
#include "client/fixtures/GameFixture.h"
#include "core/random/LCGRandom.h"
#include "engine/render/PixelFiles.h"
#include "engine/testing/Pictures.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Particles.h"
#include "engine/ui/Selectable.h"
#include "game/HardCodedProtoIDs.h"
#include "game/player/PlayerCommands.h"
#include "game/resources/ResourceInventory.h"
#include "game/stats/StatTracker.h"
#include "game/tutorial/TutorialCommands.h"
#include "game/zidor/minigames/SlotsCommands.h"
#include "game/zidor/minigames/SlotsGame_BrisvaneChips.h"
#include "game/zidor/minigames/SlotsManager.h"
#include "screens/ui/effects/LootVomitData.h"
#include "slots/effects/Randomizer.h"
#include "slots/game/SlotGame.h"
#include "slots/wins/MeshLineRenderer.h"

#include <malloc.h>

namespace Brackwen::Client {
namespace {

using Brackwen::Sim::Proto::PaylineWinEntry, Brackwen::Sim::Proto::ProtoSlotsGame_BrisvaneChips;

// Paths of buttons and lists.
constexpr const char* cGames = "UI/NavHUDLayer/NavigationHUD/Side/Games";
constexpr const char* cList = "UI/LocalPopupLayer2/MinigameSelectDialog/Card/List/";
constexpr const char* cBack = "UI/HUDLayer/MetaHUD/Top/Back";
constexpr const char* cSpin = "UI/SlotMachine/GameRoot/StrategyNode/SpinButton";
constexpr const char* cBet = "UI/SlotMachine/GameRoot/StrategyNode/Betsicle/";

struct SlotMachinesTest : GameFixture {
    void StartAtLevelFive() { // level 5 unlocks both machines
        Start().Play(3);
        Do(New<DEBUG_DisableFTUECmd>());
        game->Play(1);
        Do(New<DEBUG_GainPlayerLevelCmd>(4));
        Get("voucher", 5);
        HideToasts();
        game->Play(2);
    }
    Ref<ProtoMinigame> Fruit() {
        return Sim()->ProtoResolver()->GetByID<ProtoMinigame>(ProtoIDGen::FromPath("minigames.chips"));
    }
    Ref<ProtoSlotsGame_BrisvaneChips> FruitReels() {
        return Fruit()->SlotsGameData.Proto().Cast<ProtoSlotsGame_BrisvaneChips>();
    }
    // Spins until the player wins. The player needs chips for many spins, because wins are random. `whileTheyTurn` is
    // called while the reels turn, and may stop them.
    void PlayUntilWin(
        int32_t bet, const std::function<void()>& whileTheyTurn = [] {}) {
        for (int32_t win = 0; win == 0;) {
            const int32_t before = Chips();
            game->Tap(cSpin);
            game->Play(0.7);
            win = static_cast<int32_t>(Sim()->SlotsManager()->GetSpinResponse(Fruit())["TotalWin"].As<int64_t>());
            ASSERT_EQ(Chips(), before - bet + win);
            ASSERT_EQ(ChipsInHUD(), Format("{0:N0}", before - bet)) << "the win isn't shown while the reels turn";
            whileTheyTurn();
            game->Play(7);
            ASSERT_TRUE(PlayUntil([&] { return ChipsInHUD() == Format("{0:N0}", Chips()); })) << win;
        }
    }
    bool PlayUntil(const std::function<bool()>& isDone) { // gives up after 100 seconds
        for (int32_t frames = 0; frames < 10'000 && !isDone(); ++frames) game->Frame();
        return isDone();
    }
    void Open(const std::string& machine) { // opens a machine from the lobby or the list of machines
        if (!IsOpen(cList + std::string("Options"))) game->Tap(cGames);
        game->Play(1);
        game->Find(cList + std::string("Options")).Children().back()->Name = "Mine";
        game->Tap(cList + std::string("Options/") + machine + "/Play");
        game->Play(2.5);
    }
    int32_t Chips() { return Sim()->Resources()->Chips()->Current(); }
    std::string ChipsInHUD() { return Text("UI/HUDLayer/MetaHUD/Top/Chips/Amount"); }
    int32_t Spins() {
        const auto* spins = Sim()->Stats()->Stats().Find("ltv_slots_played");
        return spins ? spins->Value : 0;
    }
    ::testing::AssertionResult ShowsPicture(const std::string& picture) { // hides effects that move at random
        const SceneObject& machine = game->Find("UI/SlotMachine");
        for (auto* sparks : machine.GetAllBelow<Particles>()) sparks->Owner().SetActive(false);
        for (auto* lamp : machine.GetAllBelow<ZodaDerira2::Randomizer>()) lamp->Owner().SetActive(false);
        return ::testing::AssertionResult(LooksLike(Engine::InProject("Tests/pictures/" + picture), game->Picture()));
    }

    // Start() replaces the logger, so each start needs a new LogWatch.
    void Restart() {
        // These errors are expected, because the player also taps unaffordable items.
        if (_log) EXPECT_THAT(_log->Messages(), testing::Each(testing::HasSubstr("Failed cost")));
        _log.reset();
        Start().Play(3);
        _log.emplace(Utils::LoggingLevel::Error);
    }

    // Taps at random on a machine or the list of machines, and sometimes leaves them. Returns to them from any other
    // page.
    void ActRandomly() {
        if (game->Played.HasQuit()) Restart();
        if (Chips() < 1000) Get("stamina", 5000);
        if (Sim()->Resources()->At(HardCodedProtoIDs::Resources::Vouchers)->Current() < 5) Get("voucher", 20);
        const int32_t mood = _random.Range(1, 20);
        const SceneObject *button = FindActive(cSpin), *list = FindActive(cList + std::string("Options")),
                          *games = FindActive(cGames);
        if (mood == 1 || (!button && mood < 5))
            game->Run("back");
        else if (button && mood < 3)
            Touch(*FindActive(cBack));
        else if (button && mood < 5)
            Touch(*button, 0.7);
        else if (button && mood < 14)
            Touch(*button);
        else if (button)
            TouchRandomPlace();
        else if (list && mood < 10)
            Touch(*list->Children()[_random.Int() % list->Children().size()]->Find("Play"));
        else if (games && mood < 9)
            Touch(*games);
        else
            TouchTopmostButton();
        game->Play(_random.Float() * 0.8);
    }

    const SceneObject* FindActive(const std::string& path) const {
        const SceneObject* found = game->Find("").Find(path);
        return found && found->IsActive() ? found : nullptr;
    }
    void Touch(const SceneObject& object, double seconds = 0.01) {
        TouchAt(LocalToScreen(object, object.Area.Center()), seconds);
    }
    void TouchTopmostButton() { // taps one of the topmost buttons, such as those of a popup
        const auto buttons = game->Find("").GetAllBelow<Button>(Among::Active);
        const size_t count = std::min<size_t>(buttons.size(), 3);
        if (count > 0) Touch(buttons[buttons.size() - 1 - _random.Int() % count]->Owner());
    }
    void TouchRandomPlace() {
        const float x = _random.Float() * 720;
        TouchAt({x, _random.Float() * 1280}, 0.01);
    }
    void TouchAt(Vec2 place, double seconds) {
        game->Played.Device().Input.Press(0, place);
        game->Play(seconds);
        game->Played.Device().Input.Release(0, place);
        game->Frame();
    }

    LCGRandom _random{1};
    std::optional<DeferredClient::Testing::LogWatch> _log;
};

size_t AllocatedBytes() {
    const auto info = ::mallinfo2();
    return info.uordblks + info.hblkhd;
}

TEST_F(SlotMachinesTest, BothMachinesOpenFromTheLobbyAndLeadBackToIt) {
    StartAtLevelFive();
    Get("stamina", 20'000);
    Open("Option");
    game->Tap(cBet + std::string("Most"));
    game->Tap(cBet + std::string("Minus"));
    game->Play(0.3);
    PlayUntilWin(200, [this] { game->Tap(cSpin); }); // the second tap stops the reels
    const int32_t spins = Spins();
    EXPECT_GT(spins, 0);

    Get("stamina", 5000 - Chips());
    Get("gold", 20 - Sim()->Resources()->At(HardCodedProtoIDs::Resources::Diamonds)->Current());
    game->Tap(cBack);
    Open("Mine");
    EXPECT_TRUE(ShowsPicture("slot-mine.png"));
    game->Tap(cSpin);
    game->Play(5);
    EXPECT_EQ(Spins(), spins + 1);
    game->Tap(cBack);
    game->Play(1);
    EXPECT_FALSE(FindActive(cGames)) << "the list hides the lobby's buttons";
    const SceneObject& highlight = game->Find("UI/HUDLayer/MetaHUD/Top/BackHighlight");
    EXPECT_TRUE(highlight.IsActive()) << "players are shown how to leave the list, too";
    game->Run("back"); // the phone's own button
    game->Play(1);
    EXPECT_FALSE(highlight.IsActive());
    EXPECT_TRUE(FindActive(cGames));
    EXPECT_TRUE(game->Find(cCity).IsActive());
}

TEST_F(SlotMachinesTest, TheHUDSubtractsTheBetAndAddsTheWin) {
    StartAtLevelFive();
    Get("stamina", 50'000);
    Open("Option");
    game->Tap(cBet + std::string("Most"));
    EXPECT_EQ(Text(cBet + std::string("Panel/Bet")), "BET: 500");
    game->Tap(cBet + std::string("Help"));
    game->Play(1);
    game->Run("back"); // closes the paytable, but not the machine
    game->Play(1);
    PlayUntilWin(500);
}

// The player changes the bet with a second finger.
TEST_F(SlotMachinesTest, TheHUDSubtractsThePaidBetEvenIfTheBetChangesDuringTheTap) {
    StartAtLevelFive();
    Get("stamina", 20'000);
    Open("Option");
    game->Tap(cBet + std::string("Most"));
    const int32_t before = Chips();
    game->Press(cSpin, 0);
    game->Press(cBet + std::string("Minus"), 1);
    game->Release(0);
    game->Release(1);
    game->Play(0.7);
    const auto win = static_cast<int32_t>(Sim()->SlotsManager()->GetSpinResponse(Fruit())["TotalWin"].As<int64_t>());
    EXPECT_EQ(Chips(), before - 200 + win);
    EXPECT_EQ(ChipsInHUD(), Format("{0:N0}", before - 200)) << "the win isn't shown while the reels turn";
}

// The player starts the next spin before the chips have reached the HUD.
TEST_F(SlotMachinesTest, TheHUDIsRightIfAWinArrivesDuringTheNextSpin) {
    StartAtLevelFive();
    Get("stamina", 50'000);
    Open("Option");
    Ref<LootVomitData> win;
    game->Played.Services().Resolve<UIActionRegistry>()->AddActionListener(
        "loot_vomit", [&win](const std::string&, const Value& flight) {
            if (const auto& chips = flight.As<Ref<LootVomitData>>(); chips->SpriteId == "chips") win = chips;
        });
    while (!win) {
        game->Tap(cSpin);
        for (int32_t frames = 0; frames < 500 && !win; ++frames) game->Frame();
    }
    const std::string before = ChipsInHUD();
    const int32_t owned = Chips();
    game->Tap(cSpin);
    ASSERT_TRUE(PlayUntil([&] { return ChipsInHUD() != before; }));
    win->ReachedDestination();
    game->Play(1.5);
    EXPECT_EQ(ChipsInHUD(), Format("{0:N0}", owned - 500)) << "the win isn't shown while the reels turn";
}

TEST_F(SlotMachinesTest, TheNextAutomaticSpinHidesTheWinningLines) {
    StartAtLevelFive();
    Get("stamina", 20'000);
    Open("Option");
    TouchAt(LocalToScreen(game->Find(cSpin), game->Find(cSpin).Area.Center()), 1.1);
    const auto hasLines = [&] {
        return !game->Find("UI/SlotMachine").GetAllBelow<ZodaDerira2::MeshLineRenderer>(Among::Active).empty();
    };
    EXPECT_TRUE(PlayUntil(hasLines));
    const int32_t spins = Spins();
    EXPECT_TRUE(PlayUntil([&] { return Spins() > spins; }));
    EXPECT_FALSE(hasLines());
}

TEST_F(SlotMachinesTest, AutomaticSpinsWaitWhileThePaytableHidesThem) {
    StartAtLevelFive();
    Get("stamina", 20'000);
    Open("Option");
    TouchAt(LocalToScreen(game->Find(cSpin), game->Find(cSpin).Area.Center()), 1.1);
    game->Tap(cBet + std::string("Help"));
    game->Play(1);
    const int32_t spins = Spins();
    game->Play(20);
    EXPECT_EQ(Spins(), spins);
    game->Run("back");
    EXPECT_TRUE(PlayUntil([&] { return Spins() > spins; }));
}

// Automatic spins mustn't use up all chips while the player is away.
TEST_F(SlotMachinesTest, AutomaticSpinsEndAfterALimitedNumber) {
    StartAtLevelFive();
    Get("stamina", 20'000);
    Open("Option");
    TouchAt(LocalToScreen(game->Find(cSpin), game->Find(cSpin).Area.Center()), 1.1);
    auto& values = ZodaDerira2::SlotGame::Of(game->Find(cSpin)).Values;
    EXPECT_TRUE(PlayUntil([&] { return values.Get<int32_t>("AutoSpinsRemaining") == 100; }));
    values.Set("AutoSpinsRemaining", 2);
    EXPECT_TRUE(PlayUntil([&] { return values.Get<int32_t>("AutoSpinsRemaining") < 0; }));
    const int32_t spins = Spins();
    game->Play(20);
    EXPECT_EQ(Spins(), spins);
}

TEST_F(SlotMachinesTest, TheHUDCountsTheWinIfThePlayerLeavesDuringASpin) {
    StartAtLevelFive();
    Get("stamina", 20'000);
    for (int64_t won = 0; won == 0;) {
        Open("Option");
        game->Tap(cSpin);
        game->Play(0.5);
        game->Tap(cBack);
        game->Play(2);
        won = Sim()->SlotsManager()->GetSpinResponse(Fruit())["TotalWin"].As<int64_t>();
        EXPECT_EQ(ChipsInHUD(), Format("{0:N0}", Chips()));
    }
}

TEST_F(SlotMachinesTest, APlayerWhoCantPayForTheBetIsLedToTheStoreAndBack) {
    StartAtLevelFive();
    Open("Option");
    game->Tap(cBet + std::string("Most"));
    Get("stamina", 300 - Chips());
    game->Tap(cSpin);
    game->Play(1);
    EXPECT_TRUE(IsOpen("UI/LocalPopupLayer3/StoreDialog"));
    game->Tap("UI/LocalPopupLayer3/StoreDialog/Close");
    game->Play(3);
    EXPECT_EQ(Text(cBet + std::string("Panel/Bet")), "BET: 100");
    Get("stamina", 20'000);
    game->Tap("UI/HUDLayer/MetaHUD/Top/Chips/More");
    game->Play(1);
    game->Tap("UI/LocalPopupLayer3/StoreDialog/Close");
    game->Play(3);
    EXPECT_EQ(Text(cBet + std::string("Panel/Bet")), "BET: 100") << "the store doesn't change the bet";
}

// In the long run, players lose slightly more than they win. Each payout must match the symbols on the reels.
TEST_F(SlotMachinesTest, TheFruitReelsMatchTheirPaytable) {
    Start().Play(3);
    const auto reels = FruitReels();
    const auto lines = {"11111", "00000", "22222", "01210", "21012"}; // the line's row on each reel
    const int32_t bet = 10;
    double paid = 0;
    for (const auto& packed : reels->ResultsEntries) {
        const auto result = UnpackSpinResult(packed, reels->PaylineKindValues, reels->PaylinePayValues);
        const auto symbol = [&](int32_t reel, int32_t row) {
            const auto at = static_cast<size_t>(reel);
            return reels->ReelSymbols[at][static_cast<size_t>((result.ReelIndices[at] + row) % reels->cStops)];
        };
        std::vector<PaylineWinEntry> wins;
        for (const char* line : lines) {
            int32_t alike = 1;
            while (alike < 5 && (symbol(alike, line[alike] - '0') == symbol(0, line[0] - '0') ||
                                 symbol(alike, line[alike] - '0') == reels->WildSymbols[0]))
                ++alike;
            if (alike < 3) continue;
            const int32_t id = static_cast<int32_t>(std::ranges::find(lines, line) - lines.begin());
            wins.push_back({id, reels->PaylinePayValues[static_cast<size_t>(alike - 3)], (1 << alike) - 1});
            paid += wins.back().PaylinePay;
        }
        EXPECT_EQ(result.PLW, wins);
        int32_t pots = 0;
        for (int32_t i = 0; i < 15; ++i)
            for (size_t pot = 0; pot < reels->JackpotSymbols.size(); ++pot)
                if (symbol(i / 3, i % 3) == reels->JackpotSymbols[pot]) pots += reels->JackpotSymbolValues[pot];
        if (pots >= reels->JackpotThresholds[0]) paid += reels->JackpotValues[pots >= reels->JackpotThresholds[1]];
    }
    const double share = paid / bet / static_cast<double>(reels->ResultsEntries.size());
    EXPECT_GT(share, 0.8);
    EXPECT_LT(share, 0.95);
}

TEST_F(SlotMachinesTest, RandomTapsCauseNoErrorsStallsOrLeaks) {
    const char* const chosen = std::getenv("QZ_SPINS");
    const int32_t spins = chosen ? std::stoi(chosen) : 8;
    StartAtLevelFive();
    Restart();
    size_t afterFifty = 0;
    for (int32_t spin = 1; spin <= spins; ++spin) {
        const int32_t before = Spins();
        for (int32_t acts = 0; Spins() == before; ++acts) {
            if (acts == 1000) {
                WritePng("stalled.png", game->Picture());
                FAIL() << "Spin " << spin << " can't be reached: see stalled.png.";
            }
            ActRandomly();
        }
        if (spin == 50) afterFifty = AllocatedBytes();
    }
    if (spins > 50) EXPECT_LE(AllocatedBytes(), afterFifty + afterFifty / 50);

    const int32_t chips = Chips();
    Restart();
    EXPECT_EQ(Chips(), chips) << "the server has the same number of chips";
}

} // namespace
} // namespace Brackwen::Client
