#include "game/MetaWorld.h"
#include "game/stats/StatTracker.h"
#include "game/store/EconEQMetaData.h"
#include "game/zidor/GameContent.h"
#include "game/zidor/minigames/SlotsCommands.h"
#include "game/zidor/minigames/SlotsGame_BrisvaneChips.h"
#include "game/zidor/minigames/SlotsManager.h"
#include "serialization/FreshProcess.h"

namespace Brackwen::Sim::MetaTest {
namespace {

TEST(SpinResultPacking, StoresOutcomesInAFewBytes) {
    const Array<int32_t> kinds{3, 4, 5}, pays{5, 20, 100};
    BrisvaneChips_SpinResultEntry result{.ReelIndices = {1, 2, 3, 4, 5}};
    EXPECT_EQ(PackSpinResult(result, kinds, pays).at(0), 128);
    for (const size_t bytes : {6u, 8u, 10u, 11u}) {
        const Array<uint8_t> packed = PackSpinResult(result, kinds, pays);
        EXPECT_EQ(packed.size(), bytes);
        EXPECT_EQ(UnpackSpinResult(packed, kinds, pays), result);
        result.PLW.push_back({63, 100, 5});
    }
    EXPECT_THROW(PackSpinResult({.ReelIndices = {256}}, kinds, pays), ArgumentOutOfRangeException);
}

struct SlotsTest : testing::Test {
    MetaWorld world{CompiledGameContent().root};
    Ref<MetaSimulation> sim = world.NewPlayer(7);
    const Ref<ProtoMinigame> fruits = GameContent<ProtoMinigame>("minigames.chips");
    const Ref<ProtoMinigame> mine = GameContent<ProtoMinigame>("minigames.diamonds");

    SlotsTest() {
        world.player->SetSim(sim);
        sim->UpdateTo(sim->CommandTime());
    }
    SlotsManager& Slots() const { return *sim->SlotsManager(); }
    int32_t AmountOf(int32_t resource) const { return sim->Resources()->At(resource)->Current(); }
    static int32_t Number(const JsonValue& value) { return static_cast<int32_t>(value.As<int64_t>()); }
};

TEST_F(SlotsTest, ProposeABetThatThePlayerCanAffordForAWhile) {
    world.Handle(New<StartSlotMachineCmd>(fruits));
    EXPECT_EQ(Slots().GetCostToPlay(fruits), 200);
    const auto betWith = [&](int32_t chips) {
        sim->Resources()->Chips()->SetStackCount(chips);
        return Slots().CalculateInitialBetAmount(fruits);
    };
    EXPECT_EQ(betWith(300), 100);
    EXPECT_EQ(betWith(999), 100);
    EXPECT_EQ(betWith(1000), 200);
    world.Handle(New<SetSlotsBetLevelCmd>(fruits, 2));
    world.Handle(New<PlaySlotsMinigameCmd>(fruits));
    EXPECT_EQ(betWith(500), 500) << "the last bet must be proposed again";
    EXPECT_EQ(betWith(499), 100);
    world.clock.Advance(TimeSpan::FromHours(1));
    sim->UpdateTo(sim->CommandTime());
    EXPECT_EQ(betWith(500), 100);
}

// A quest leads new players to the reels.
TEST_F(SlotsTest, ProposeABetThatLastsForNewPlayers) {
    sim->Process([&] { sim->EconEQMetaData()->StartSession(); });
    world.Handle(New<StartSlotMachineCmd>(fruits));
    EXPECT_LE(Slots().CalculateInitialBetAmount(fruits) * 20, AmountOf(IDs::Resources::Chips));
}

// After a level-up or an update, the player's last bet may no longer exist.
TEST_F(SlotsTest, ProposeAnotherBetIfTheLastOneIsGone) {
    static const CompileResult sContent = CompileGameContentWith(R"j({"econ_modifiers": {"middle": {
        "requirement": {"exp": "Sim.Player.Level >= 5"}, "slotchips_modifier": {"payout_multipliers": [10, 20]}}}})j");
    ASSERT_EQ(sContent.messages, "");
    MetaWorld middle(sContent.root);
    const Ref<MetaSimulation> player = middle.NewPlayer(7);
    middle.player->SetSim(player);
    player->UpdateTo(player->CommandTime());
    middle.Handle(New<StartSlotMachineCmd>(fruits));
    middle.Handle(New<SetSlotsBetLevelCmd>(fruits, 2));
    middle.Handle(New<PlaySlotsMinigameCmd>(fruits));
    player->Process([&] { player->Player()->SetLevel(5); });
    player->Resources()->Chips()->SetStackCount(100'000);
    EXPECT_EQ(player->SlotsManager()->CalculateInitialBetAmount(fruits), 2000);
    middle.Handle(New<SetSlotsBetLevelCmd>(fruits, 2));
    EXPECT_THROW(player->SlotsManager()->GetCostToPlay(fruits), ArgumentOutOfRangeException);
    middle.Handle(New<SetSlotsBetLevelCmd>(fruits, 1));
    EXPECT_EQ(player->SlotsManager()->GetCostToPlay(fruits), 2000);
}

TEST_F(SlotsTest, KeepRunningInTheNextSession) {
    world.Handle(New<StartSlotMachineCmd>(fruits));
    world.store->Save<MetaSimulation>(MetaSimulation::PID(), sim);
    EXPECT_EQ(Serialization::AskFreshProcess("SlotsTest.DISABLED_LoadRunningMachines",
                                             world.store->RetrievePersistencyData()),
              "running");
}
TEST_F(SlotsTest, DISABLED_LoadRunningMachines) {
    Serialization::AnswerParent([&](const std::string& state) {
        world.store->SetPersistencyData(state, false);
        const auto& slots = *world.store->Load<MetaSimulation>(MetaSimulation::PID())->SlotsManager();
        return slots.IsSlotMachineRunning(fruits) ? "running" : "not running";
    });
}

// The player receives exactly the wins in the response. Saving and loading the state doesn't change the response.
TEST_F(SlotsTest, PayTheWinsOfTheSpinResponse) {
    world.Handle(New<StartSlotMachineCmd>(fruits));
    int32_t wins = 0, diamondWins = 0;
    for (int32_t spins = 0; spins < 100; ++spins) {
        sim->Resources()->Chips()->SetStackCount(5000);
        const int32_t diamonds = AmountOf(IDs::Resources::Diamonds);
        world.Handle(New<PlaySlotsMinigameCmd>(fruits));
        const JsonObject answer = Slots().GetSpinResponse(fruits);
        const int32_t win = Number(answer["TotalWin"]), diamondWin = Number(answer["DiamondWin"]);
        ASSERT_EQ(AmountOf(IDs::Resources::Chips), 4800 + win);
        ASSERT_EQ(AmountOf(IDs::Resources::Diamonds), diamonds + diamondWin);
        ASSERT_EQ(answer["WinThresholds"].As<JsonArray>().IsEmpty(), win == 0);
        ASSERT_EQ(answer["ReelsBySymbolIndex"], Slots().GetStateResponse(fruits)["ReelsBySymbolIndex"]);
        int32_t subsymbols = 0;
        for (const JsonValue& reel : answer["SubSymbols"].As<JsonArray>())
            for (const JsonValue& size : reel.As<JsonArray>()) subsymbols += Number(size) + 1;
        ASSERT_EQ(subsymbols > 0, diamondWin > 0);
        wins += win > 0;
        diamondWins += diamondWin > 0;
    }
    EXPECT_GT(wins, 10);
    EXPECT_GT(diamondWins, 0);
    EXPECT_EQ(sim->Stats()->GetStatValue(GameContent<ProtoStat>("stats.slots_played")), 100);

    const std::string last = JsonValue(Slots().GetSpinResponse(fruits)).ToJson();
    world.store->Save<MetaSimulation>(MetaSimulation::PID(), sim);
    const std::string state = world.store->RetrievePersistencyData();
    world.store->EjectPersistencyRecord();
    world.store->SetPersistencyData(state, true);
    const auto loaded = world.store->Load<MetaSimulation>(MetaSimulation::PID());
    EXPECT_EQ(JsonValue(loaded->SlotsManager()->GetSpinResponse(fruits)).ToJson(), last);
}

TEST_F(SlotsTest, TheMineUnlocksAtLevel5AndPaysForThreeGems) {
    world.Handle(New<StartSlotMachineCmd>(mine));
    EXPECT_FALSE(Slots().IsSlotMachineRunning(mine));
    EXPECT_FALSE(sim->SeenSlotUnlocks.Contains(mine->ProtoID()));
    sim->Player()->SetLevel(5);
    world.Handle(New<StartSlotMachineCmd>(mine));
    for (int32_t spins = 0; spins < 60; ++spins) {
        sim->Resources()->At(IDs::Resources::Vouchers)->SetStackCount(10);
        const int32_t diamonds = AmountOf(IDs::Resources::Diamonds);
        world.Handle(New<PlaySlotsMinigameCmd>(mine));
        const JsonObject answer = Slots().GetSpinResponse(mine);
        ASSERT_EQ(AmountOf(IDs::Resources::Vouchers), 8);
        ASSERT_EQ(AmountOf(IDs::Resources::Diamonds), diamonds + Number(answer["TotalWin"]));
        const JsonValue& scatters = answer["PossibleScatterPayWin"].As<JsonArray>()[0];
        const size_t gems = scatters["ReelRowsContributing"].As<JsonArray>().Count();
        ASSERT_EQ(gems >= 3, Number(scatters["Chips"]) > 0);
    }
}

TEST_F(SlotsTest, RejectUnpaidSpinsAndInvalidBets) {
    EXPECT_THROW(Slots().GetCostToPlay(fruits), InvalidOperationException);
    world.Handle(New<StartSlotMachineCmd>(fruits));
    EXPECT_THROW(Slots().StartSlotsGame(fruits), InvalidOperationException);
    world.Handle(New<SetSlotsBetLevelCmd>(fruits, 3));
    EXPECT_EQ(Slots().GetCostToPlay(fruits), 200);
    sim->Resources()->Chips()->SetStackCount(199);
    world.Handle(New<PlaySlotsMinigameCmd>(fruits));
    EXPECT_EQ(AmountOf(IDs::Resources::Chips), 199);
    Slots().ClearInvalidSlotsGames({});
    EXPECT_FALSE(Slots().IsSlotMachineRunning(fruits));
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
