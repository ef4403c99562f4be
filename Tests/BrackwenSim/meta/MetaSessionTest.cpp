#include "BrackwenSim/meta/MetaSimGameSystem.h"
#include "BrackwenSim/meta/MetaWorld.h"
#include "BrackwenSim/meta/time/StableTimeManager.h"
#include "QzDeferredSim/time/SynchronizedGameConstruct.h"

namespace Brackwen::Sim::MetaTest {

// A player through his sessions, as every host carries him.
struct MetaSessionTest : testing::Test {
    MetaWorld world;
    const Ref<OrderedCompositeSyncedGameSystem> systems = New<OrderedCompositeSyncedGameSystem>();
    const Ref<MetaSimGameSystem> system = New<MetaSimGameSystem>(world.store, world.builder, world.clock);
    const Ref<SynchronizedGameConstruct> construct = New<SynchronizedGameConstruct>(
        New<StableTimeManager>(New<GlobalContexts::Env>(), world.store, world.clock), systems);

    MetaSessionTest() {
        systems->AddSystem(system);
        construct->CreateNewGameState({.Seed = 5, .QzID = -1});
    }
    void Start(std::string_view data = "{}") {
        // What the server does: it knows the stored text alone.
        const std::string state = world.store->RetrievePersistencyData();
        world.store->EjectPersistencyRecord();
        world.store->SetPersistencyData(state, true);
        ASSERT_EQ(construct->Version(), VersioningResult::Completed);
        construct->StartSession({.QzID = 42, .Data = JsonValue::Parse(data).As<JsonObject>()});
    }
};

TEST_F(MetaSessionTest, CountsSessionsAndDays) {
    Start();
    const DateTime first = world.clock.UtcNow();
    const struct {
        double hours;
        int32_t days, sinceInstall;
    } cases[] = {{1, 1, 0}, {23.5, 2, 1}, {72, 3, 4}};
    int32_t sessions = 1;
    for (const auto& each : cases) {
        world.clock.Advance(TimeSpan::FromHours(each.hours));
        Start();
        EXPECT_EQ(system->Sim()->TotalSessionsPlayed(), ++sessions);
        EXPECT_EQ(system->Sim()->TotalDaysPlayed(), each.days) << each.hours;
        EXPECT_EQ(system->Sim()->DaysSinceInstall(), each.sinceInstall) << each.hours;
    }
    EXPECT_EQ(system->Sim()->InitialSessionDate(), first);
    EXPECT_EQ(system->Sim()->Player()->QzID(), 42);

    const DateTime later = world.clock.UtcNow() + TimeSpan::FromMinutes(5);
    construct->UpdateStableTimeTo(later);
    EXPECT_EQ(system->Sim()->Now().ToDateTime(), later);
}

TEST_F(MetaSessionTest, TakesOverWhatTheServerSaysOfThePlayer) {
    system->Sim()->Player()->SetName("Ann");
    Start(R"({"client_params": {"version": "1.2", "language": "lv", "install_ts": 1000}, "server": "",
              "auth_identities": {"facebook": "5"},
              "auth_details": {"facebook": {"picture": {"data": {"is_silhouette": false, "url": "ann.png"}}}}})");
    const Ref<MetaSimulation> sim = system->Sim();
    EXPECT_EQ(sim->ClientVersion() + sim->ServerVersion(), "1.2Custom server");
    EXPECT_EQ(sim->Player()->Language, "lv");
    EXPECT_TRUE(sim->Player()->NameReservationExpired);
    EXPECT_EQ(sim->Player()->FacebookProfileImg(), "ann.png");
    EXPECT_EQ(sim->FirstInstallTime(), DateTime::UnixEpoch + TimeSpan::FromSeconds(1));
    EXPECT_EQ(sim->FirstFBConnectTime(), world.clock.UtcNow());

    Start(R"({"auth_details": {"facebook": {"picture": {"data": {"url": "ann.png"}}}}})"); // an outline
    EXPECT_EQ(system->Sim()->Player()->FacebookProfileImg(), "");
}

TEST_F(MetaSessionTest, AsksForANewPlayerInPlaceOfAVeryOldOne) {
    const auto old = world.builder->Create();
    old->SetVersion(1);
    world.store->Drop(MetaSimulation::PID());
    world.store->Save<MetaSimulation>(MetaSimulation::PID(), old);
    EXPECT_EQ(construct->Version(), VersioningResult::RequestCompleteReset);
}

} // namespace Brackwen::Sim::MetaTest
