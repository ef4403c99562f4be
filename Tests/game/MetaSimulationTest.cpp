#include "content/patches/InvalidDCCVersionException.h"
#include "core/random/LCGRandom.h"
#include "game/ContentOfState.h"
#include "game/DCCSyncCmd.h"
#include "game/MetaWorld.h"
#include "serialization/SerializationUtil.h"
#include "simulation/commands/TimeStampedSimCommand.h"

namespace Brackwen::Sim::MetaTest {

using Serialization::SerializationUtil::SerializeToBase64;

TEST(MetaSimulation, ReachesTheSameStateOnAServerThatLoadsItForEachBatch) {
    MetaWorld client;
    const Ref<MetaSimulation> sim = client.NewPlayer(7);
    client.player->SetSim(sim);
    client.store->Save<MetaSimulation>(MetaSimulation::PID(), sim);
    std::string state = client.store->RetrievePersistencyData();

    LCGRandom script(3);
    for (int32_t batches = 0; batches < 20; ++batches) {
        SimCommandBatch batch;
        for (int32_t left = script.Range(1, 6); left > 0; --left) {
            client.clock.Advance(TimeSpan::FromSeconds(script.Range(0, 90)));
            Ref<ISimCommand> command = New<BuyTicketsCmd>(script.Range(-1, 15));
            if (left == 6) {
                const auto sync = New<DCC::Shared::DCCSyncCmd>();
                sync->VersionHash = std::to_string(batches);
                command = sync;
            }
            sim->UpdateTo(client.clock.UtcNow());
            const int32_t before = sim->GetStateHash();
            client.Handle(command);
            batch.Commands.push_back(
                New<TimeStampedSimCommand>(client.clock.UtcNow(), command, before, sim->GetStateHash()));
        }
        ASSERT_EQ(Replay(state, SerializeToBase64(batch)), "");
        ASSERT_EQ(state, client.store->RetrievePersistencyData());
    }
    EXPECT_LT(sim->Resources()->Chips()->Current(), 500);
    EXPECT_FALSE(sim->DynamicDataHash.empty());
    EXPECT_EQ(sim->Player()->QzID(), 7);
}

TEST(MetaSimulation, HashesOnlyChipsDiamondsAndTheRandomSource) {
    const MetaWorld world;
    const Ref<MetaSimulation> sim = world.NewPlayer(1), other = world.NewPlayer(1);
    other->Resources()->At(IDs::Resources::Vouchers)->Credit(5);
    other->TotalDaysPlayed = 3;
    EXPECT_EQ(sim->GetStateHash(), other->GetStateHash());
    for (const int32_t resource : {IDs::Resources::Chips, IDs::Resources::Diamonds}) {
        const int32_t before = sim->GetStateHash();
        sim->Resources()->At(resource)->Spend(1);
        EXPECT_NE(sim->GetStateHash(), before);
    }
    EXPECT_NE(world.NewPlayer(2)->GetStateHash(), other->GetStateHash());

    std::string trace;
    EXPECT_EQ(sim->GetStateHashDebug("BuyTicketsCmd", true, false, trace), sim->GetStateHash());
    EXPECT_THAT(trace, testing::HasSubstr("Command: BuyTicketsCmd\nChips: 499\nDiamonds: 19\n"));
}

TEST(MetaSimulation, UsesTheContentVersionOfItsStoredState) {
    const auto patched = CompileWithAllCommands(R"({
        "resources": {"stamina": {"soft_limit": 1, "hard_limit": 50}},
        "meta_sim_commands": {"buy_tickets": {"costs": [{"spendable": "Sim.Resources.Chips", "amount": 7}]}}})");
    const auto versions = New<ProtoDataStore_Multi>();
    versions->Add("a", "", Content());
    versions->Add("a", "patch", patched);
    versions->SetDefault("a", "");
    const MetaWorld world(versions);
    const auto load = [&] {
        const auto sim = world.store->Load<MetaSimulation>(MetaSimulation::PID());
        world.player->SetSim(sim);
        return sim;
    };
    const auto priceOfTickets = [&] {
        const auto command = New<BuyTicketsCmd>(1);
        return world.HandlerOf(*command)->GetCosts(*command)[0].Amount;
    };
    world.store->Save<MetaSimulation>(MetaSimulation::PID(), world.NewPlayer(1));
    load()->DynamicDataHash = "patch";
    const std::string state = world.store->RetrievePersistencyData();

    OpenState(*world.store, *versions, state);
    EXPECT_EQ(load()->ExpectedDataHash(), "-patch"); // the empty static hash stands for the default version
    load()->Resources()->StartSession();
    EXPECT_EQ(load()->Resources()->Chips()->Current(), 50);
    EXPECT_EQ(priceOfTickets(), 7);

    load()->DynamicDataHash = "";
    ReopenState(*world.store, *versions);
    EXPECT_EQ(load()->ProtoResolver()->GetTypeByID(IDs::Resources::Diamonds), &TypeOf<ProtoResource>());
    EXPECT_EQ(priceOfTickets(), 3);

    load()->DynamicDataHash = "gone";
    EXPECT_THROW(ReopenState(*world.store, *versions), DCC::Shared::InvalidDCCVersionException);
    EXPECT_EQ(ReadContentVersion(*world.store).DynamicHash, "gone");
}

} // namespace Brackwen::Sim::MetaTest
