#include "game/powerups/PowerupBundles.h"
#include "core/events/Subscriber.h"
#include "game/MetaWorld.h"
#include "game/adventures/AdventureManager.h"
#include "game/powerups/PowerupReinforcement.h"
#include "game/telemetry/LinkIdManager.h"
#include "game/zidor/GameContent.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/content/ProtoZidorRoom.h"

namespace Brackwen::Sim::MetaTest {
namespace {

struct PowerupBundlesTest : testing::Test {
    MetaWorld world{CompiledGameContent().root};
    const Ref<MetaSimulation> sim = world.NewPlayer(7);
    const Ref<ProtoZidorRoom> london = GameContent<ProtoZidorRoom>("zidor_rooms.london");
    const Ref<Adventures::AdventurePoint> point = sim->AdventureManager()->GetAdventures().at(0)->AllPoints().at(0);
    ZidorRoomPowerups& powerups = *point->ActiveZidorRooms.At(london)->RoomPowerups;

    PowerupBundlesTest() {
        world.player->SetSim(sim);
        sim->UpdateTo(sim->CommandTime());
    }
    template<class T = RollPowerupBundleCmd> Ref<T> CreateRollCmd(bool isPremium, int32_t numCards) const {
        const auto roll = New<T>();
        roll->ZidorRoomProtoRef = london;
        roll->AdventurePointRef = point;
        roll->IsPremium = isPremium;
        roll->NumCards = numCards;
        return roll;
    }
    int32_t Diamonds() const { return sim->Resources()->At(IDs::Resources::Diamonds)->Current(); }
    std::string Bundles(int32_t numCards) const {
        std::string names;
        for (const auto& bundle : powerups.GetPowerupsBundles(numCards, true)) {
            names += bundle->IsPremium ? "premium:" : "standard:";
            for (const auto& powerup : bundle->Powerups) names += ' ' + std::string(powerup->ProtoName());
            names += '\n';
        }
        return names;
    }
};

TEST_F(PowerupBundlesTest, RollsCostMoreUpToALimitAndBundlesStayUntilTheRound) {
    int32_t draws = 0;
    Subscriber subscriber;
    subscriber.SubscribeGlobal(sim->EventDispatcher(), [&](const PowerupDrawQuest&) { ++draws; });
    sim->PowerupReinforcement()->IncrementConsecutiveRollSkipsCount();
    world.Handle(CreateRollCmd(true, 2));
    EXPECT_EQ(Diamonds(), 15);
    world.Handle(CreateRollCmd(false, 2));
    EXPECT_EQ(Diamonds(), 14);
    // This room has separate bundles for each number of cards, and the first bundle is free.
    world.Handle(CreateRollCmd(false, 1));
    EXPECT_EQ(Diamonds(), 14);
    EXPECT_EQ(draws, 9);
    EXPECT_EQ(sim->PowerupReinforcement()->ConsecutiveRollSkips(), 0);
    EXPECT_THAT(Bundles(2), testing::StartsWith("premium: firework surprise firework\nstandard: free_daub "));

    const auto clear = New<ClearPowerupBundleCmd>();
    clear->AdventurePoint = point;
    clear->ZidorRoom = london;
    clear->NumCards = 2;
    world.Handle(clear); // refused, because the bundles are kept for the next round
    world.Handle(CreateRollCmd(false, 2));
    EXPECT_EQ(Diamonds(), 12);
    EXPECT_EQ(powerups.GetPowerupsBundles(2, true).size(), 3u);
    for (int32_t roll = 0; roll < 3; ++roll) world.Handle(CreateRollCmd(false, 2));
    EXPECT_EQ(Diamonds(), 1) << "a standard roll always costs less than a premium one";
}

TEST_F(PowerupBundlesTest, OnlyAdminsCanChooseThePowerups) {
    const auto roll = CreateRollCmd<DEBUG_CheatRollPowerupBundleCmd>(true, 1);
    roll->SelectedPowerups = {GameContent<ProtoPowerup>("power_ups.purse")};
    world.Handle(roll);
    EXPECT_EQ(Bundles(1), "");
    sim->IsProcessingAdminInteraction = true;
    world.Handle(roll);
    EXPECT_EQ(Bundles(1), "premium: purse surprise purse\n");
}

TEST_F(PowerupBundlesTest, InvalidRollsCostNothing) {
    world.Handle(CreateRollCmd(false, 3));
    const auto elsewhere = CreateRollCmd(false, 1);
    elsewhere->ZidorRoomProtoRef = GameContent<ProtoZidorRoom>("zidor_rooms.paris");
    world.Handle(elsewhere);
    EXPECT_EQ(Diamonds(), 20);
}

// The content had more roll tables when the player last rolled.
TEST_F(PowerupBundlesTest, RollsBeyondTheLastTableUseTheLastTable) {
    powerups.StandardRollsIndex = 5;
    world.Handle(CreateRollCmd(false, 1));
    EXPECT_THAT(Bundles(1), testing::StartsWith("standard: free_daub "));
}

TEST_F(PowerupBundlesTest, ClosingTheRollsUnlocksTheTelemetryLinkId) {
    const auto links = New<LinkIdManager>();
    world.store->Save<LinkIdManager>(LinkIdManager::PID(), links);
    links->LockLinkId(*sim);
    const int64_t link = links->GetLinkIdAsLong(*sim);
    world.clock.Advance(TimeSpan::FromMinutes(5));
    sim->UpdateTo(sim->CommandTime());
    EXPECT_EQ(links->GetLinkIdAsLong(*sim), link);
    world.Handle(New<PlayerClosedPowerupRollCmd>());
    EXPECT_EQ(links->GetLinkIdAsLong(*sim), link + 300'000);
}

TEST_F(PowerupBundlesTest, TheReminderReturnsUntilThePlayerSkipsTooManyRolls) {
    PowerupReinforcement& reinforcement = *sim->PowerupReinforcement();
    const auto isReadyAfter = [&](TimeSpan time) {
        world.clock.Advance(time);
        sim->UpdateTo(sim->CommandTime());
        return reinforcement.ReadyToDisplay();
    };
    EXPECT_FALSE(reinforcement.ReadyToDisplay()); // the player's level is too low
    sim->Player()->SetLevel(3);
    EXPECT_TRUE(reinforcement.ReadyToDisplay());
    world.Handle(New<SeenPowerupReinforcementCmd>(true));
    EXPECT_EQ(reinforcement.SkippedPowerupsRollCount(), 1);
    EXPECT_FALSE(isReadyAfter(TimeSpan::FromDays(3)));
    EXPECT_TRUE(isReadyAfter(TimeSpan(1)));
    for (int32_t i = 0; i < 3; ++i) world.Handle(New<IncrementSkippedPowerupRollsCmd>());
    EXPECT_TRUE(reinforcement.PopupCanceled());
    EXPECT_FALSE(reinforcement.ReadyToDisplay());
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
