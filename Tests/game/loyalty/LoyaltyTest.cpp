#include "game/loyalty/Loyalty.h"

#include "core/events/Subscriber.h"
#include "game/MetaWorld.h"
#include "game/shared/SessionData.h"

namespace Brackwen::Sim::MetaTest {
namespace {

using testing::ElementsAre;

struct LoyaltyTest : testing::Test {
    const MetaWorld world{CompileWithAllCommands(R"j({
        "resources": {"stamina": {"soft_limit": 1, "hard_limit": 1}, "gold": {"soft_limit": 1, "hard_limit": 1},
                      "lp": {"initial_stack_count": 500, "soft_limit": 9000, "hard_limit": 9000}},
        "misc": {"lp_reward_total_intervals": 3, "lp_reward_interval_amount": "20"}})j")};
    const Ref<MetaSimulation> sim = world.NewPlayer(7);

    LoyaltyTest() { world.player->SetSim(sim); }
};

TEST_F(LoyaltyTest, TheFirstGrantOfPointsReportsTheWholeBalance) {
    std::vector<std::string> events;
    Subscriber subscriber;
    subscriber.SubscribeGlobal(sim->EventDispatcher(), [&](const UpdateCorvathPlayerLoyaltyEvent& event) {
        events.push_back(std::to_string(event.Amount) + "," + std::to_string(event.Reason));
    });
    world.Handle(New<GrantScheduledLPCmd>(true));
    world.Handle(New<GrantScheduledLPCmd>(false));
    EXPECT_EQ(sim->Loyalty()->NextLPGain(), 20);
    world.Handle(New<GrantScheduledLPCmd>(false));
    EXPECT_THAT(events, ElementsAre("540,1", "20,2"));
    EXPECT_EQ(sim->Loyalty()->NextLPGain(), 0);
    sim->Publish(NewDayEvent());
    EXPECT_EQ(sim->Loyalty()->NextLPGain(), 20);
}

TEST_F(LoyaltyTest, HandlesNewDaysAfterTheStateIsLoaded) {
    sim->TotalLPIntervalsGranted = 3;
    world.store->Save<MetaSimulation>(MetaSimulation::PID(), sim);
    const std::string state = world.store->RetrievePersistencyData();
    world.store->EjectPersistencyRecord();
    world.store->SetPersistencyData(state, true);
    const auto loaded = world.store->Load<MetaSimulation>(MetaSimulation::PID());
    EXPECT_EQ(loaded->Loyalty()->NextLPGain(), 0);
    loaded->Process([&] { loaded->Publish(NewDayEvent()); });
    EXPECT_EQ(loaded->Loyalty()->NextLPGain(), 20);
}

TEST_F(LoyaltyTest, FetchCommandRunsOnTheServerFirstAndUpdatesPoints) {
    const auto handler = world.HandlerOf(*New<FetchCorvathPlayerStateCmd>());
    EXPECT_EQ(handler->GetProcessingDetails(*New<FetchCorvathPlayerStateCmd>())->Synchronization(),
              CommandSynchronization::RunBefore);
    world.views->RegisterView<CorvathPlayerLoyaltyExternalView>(MetaSharedKeys::CorvathPlayerLoyalty);
    world.views->RegisterView<CorvathVIPCheckForEndOfStatusView>(MetaSharedKeys::CorvathVIPCheckEndOfStatus);
    SharedKeyRegistry keys;
    MetaSharedKeys::RegisterKeys(keys);
    SessionData::UpdateDocuments(*world.store, keys, JsonValue::Parse(R"({"corvath_player_loyalty": 77.0,
                             "corvath_vip_check_end_of_status": {"EventType": "", "CurrentStatus": {"Tier": 4}}})"));
    sim->Loyalty()->ConvertAnonymousAccount();
    world.Handle(New<FetchCorvathPlayerStateCmd>());
    EXPECT_EQ(sim->Loyalty()->VIPLevel(), 4);
    EXPECT_EQ(sim->Resources()->LP()->Current(), 77);
    SessionData::UpdateDocuments(*world.store, keys, JsonValue::Parse(R"({"corvath_player_loyalty": null})"));
    world.Handle(New<FetchCorvathPlayerStateCmd>());
    EXPECT_EQ(sim->Resources()->LP()->Current(), 77) << "a missing balance must leave the points unchanged";
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
