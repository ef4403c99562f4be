// Tests that the server reaches the same state as the client after random commands of a player in the city.
#include "core/random/LCGRandom.h"
#include "game/MetaWorld.h"
#include "game/adventures/AdventureCommands.h"
#include "game/adventures/AdventureManager.h"
#include "game/powerups/PowerupBundles.h"
#include "game/powerups/PowerupReinforcement.h"
#include "game/stats/StatTracker.h"
#include "game/zidor/GameContent.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "game/zidor/minigames/SlotsCommands.h"
#include "game/zidor/minigames/SlotsManager.h"
#include "serialization/SerializationUtil.h"
#include "simulation/commands/TimeStampedSimCommand.h"

namespace Brackwen::Sim::MetaTest {
namespace {

struct CityReplayTest : testing::Test {
    MetaWorld client{CompiledGameContent().root};
    const Ref<MetaSimulation> sim = client.NewPlayer(7);
    LCGRandom script{11};

    Ref<ISimCommand> NextCommand() {
        const std::vector<Ref<Adventure>>& adventures = sim->AdventureManager()->GetAdventures();
        const Ref<Adventure> adventure = adventures.at(static_cast<size_t>(script.Range(0, 1)));
        const Ref<AdventurePoint> point = adventure->AllPoints().at(static_cast<size_t>(script.Range(0, 1)));
        const auto machine = GameContent<ProtoMinigame>("minigames.chips");
        switch (script.Range(0, 7)) {
        case 0: return New<SeenAdventurePointUnlockCmd>(point);
        case 1: return New<SeenAdventureUnlockCmd>(adventure);
        case 2: return New<StartSlotMachineCmd>(machine);
        case 3: return New<SetSlotsBetLevelCmd>(machine, script.Range(-1, 3));
        case 4: return New<IncrementSkippedPowerupRollsCmd>();
        case 5: return New<SeenSlotUnlockCmd>(machine);
        case 6: {
            const auto roll = New<RollPowerupBundleCmd>();
            roll->AdventurePointRef = point;
            roll->ZidorRoomProtoRef = point->Proto()->ProtoRooms.at(0);
            roll->NumCards = script.Range(1, 3);
            return roll;
        }
        default: return New<PlaySlotsMinigameCmd>(machine);
        }
    }
    // Reads the data that the map and the slot machine show. Reading it mustn't change the state.
    void ReadShownData() const {
        for (const Ref<Adventure>& adventure : sim->AdventureManager()->GetAdventures())
            for (const Ref<AdventurePoint>& point : adventure->GetPoints()) {
                point->LatestUnseenRoomUnlocks();
                point->GetHighestAffordableBetLevel(2, point->Proto()->ProtoRooms.at(0).Proto());
            }
        sim->PowerupReinforcement()->ReadyToDisplay();
        const auto machine = GameContent<ProtoMinigame>("minigames.chips");
        if (sim->SlotsManager()->IsSlotMachineRunning(machine)) sim->SlotsManager()->GetStateResponse(machine);
    }
};

// The second adventure starts and ends during the test.
TEST_F(CityReplayTest, ReachesTheSameStateOnAServerThatLoadsItForEachBatch) {
    client.player->SetSim(sim);
    sim->UpdateTo(client.clock.UtcNow());
    sim->Process([&] {
        sim->AdventureManager()->AddScheduledAdventure(GameContent<ProtoAdventure>("adventures.campaign_01"),
                                                       sim->Now() + TimeSpan::FromMinutes(20),
                                                       sim->Now() + TimeSpan::FromMinutes(60));
    });
    client.store->Save<MetaSimulation>(MetaSimulation::PID(), sim);
    std::string state = client.store->RetrievePersistencyData();
    for (int32_t batches = 0; batches < 30; ++batches) {
        SimCommandBatch batch;
        for (int32_t left = script.Range(1, 6); left > 0; --left) {
            client.clock.Advance(TimeSpan::FromSeconds(script.Range(0, 90)));
            const SimTime now = client.clock.UtcNow();
            sim->UpdateTo(now);
            const Ref<ISimCommand> command = NextCommand();
            const int32_t before = sim->GetStateHash();
            client.Handle(command);
            batch.Commands.push_back(New<TimeStampedSimCommand>(now, command, before, sim->GetStateHash()));
            ReadShownData();
        }
        ASSERT_EQ(Replay(state, Serialization::SerializationUtil::SerializeToBase64(batch), client.content), "");
        ASSERT_EQ(state, client.store->RetrievePersistencyData());
    }
    EXPECT_EQ(sim->AdventureManager()->GetAdventures().at(1)->State(), AdventureState::Expired);
    EXPECT_GT(sim->Stats()->GetStatValue(GameContent<ProtoStat>("stats.slots_played")), 5);
    EXPECT_LT(sim->Resources()->At(IDs::Resources::Diamonds)->Current(), 20);
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
