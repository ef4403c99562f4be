#include "game/MetaWorld.h"
#include "game/SharedSim.h"
#include "game/player/PlayerCommands.h"

namespace Brackwen::Sim::MetaTest {

// A player through his sessions, as every host carries him.
struct MetaSessionTest : testing::Test {
    ManualClock clock{DateTime({2021, 3, 4}, DateTimeKind::Utc)};
    const SharedSim shared{{clock, Content()}};
    const Ref<MetaSimGameSystem> system = shared.MetaSim;

    MetaSessionTest() { shared.GameSystems->CreateNewGameState({.Seed = 5, .QzID = -1}); }
    void Start(std::string_view data = "{}") {
        // What the server does: it knows the stored text alone.
        const std::string state = shared.Store->RetrievePersistencyData();
        shared.Store->EjectPersistencyRecord();
        shared.Store->SetPersistencyData(state, true);
        ASSERT_EQ(shared.GameSystems->Version(), VersioningResult::Completed);
        shared.GameSystems->StartSession({.QzID = 42, .Data = JsonValue::Parse(data).As<JsonObject>()});
    }
};

TEST_F(MetaSessionTest, CountsSessionsAndDays) {
    Start();
    const DateTime first = clock.UtcNow();
    const struct {
        double hours;
        int32_t days, sinceInstall;
    } cases[] = {{1, 1, 0}, {23.5, 2, 1}, {72, 3, 4}};
    int32_t sessions = 1;
    for (const auto& each : cases) {
        clock.Advance(TimeSpan::FromHours(each.hours));
        Start();
        EXPECT_EQ(system->Sim()->TotalSessionsPlayed, ++sessions);
        EXPECT_EQ(system->Sim()->TotalDaysPlayed, each.days) << each.hours;
        EXPECT_EQ(system->Sim()->DaysSinceInstall(), each.sinceInstall) << each.hours;
    }
    EXPECT_EQ(system->Sim()->InitialSessionDate, first);
    EXPECT_EQ(system->Sim()->Player()->QzID(), 42);

    const DateTime later = clock.UtcNow() + TimeSpan::FromMinutes(5);
    shared.GameSystems->UpdateStableTimeTo(later);
    EXPECT_EQ(system->Sim()->Now().ToDateTime(), later);
}

TEST_F(MetaSessionTest, TakesOverWhatTheServerSaysOfThePlayer) {
    system->Sim()->Player()->SetName("Ann");
    Start(R"({"client_params": {"version": "1.2", "language": "lv", "install_ts": 1000}, "server": "",
              "auth_identities": {"facebook": "5"},
              "auth_details": {"facebook": {"picture": {"data": {"is_silhouette": false, "url": "ann.png"}}}}})");
    const Ref<MetaSimulation> sim = system->Sim();
    EXPECT_EQ(sim->ClientVersion + sim->ServerVersion, "1.2Custom server");
    EXPECT_EQ(sim->Player()->Language, "lv");
    EXPECT_TRUE(sim->Player()->NameReservationExpired);
    EXPECT_EQ(sim->Player()->FacebookProfileImg(), "ann.png");
    EXPECT_EQ(sim->FirstInstallTime, DateTime::UnixEpoch + TimeSpan::FromSeconds(1));
    EXPECT_EQ(sim->FirstFBConnectTime, clock.UtcNow());

    Start(R"({"auth_details": {"facebook": {"picture": {"data": {"url": "ann.png"}}}}})"); // an outline
    EXPECT_EQ(system->Sim()->Player()->FacebookProfileImg(), "");
}

TEST_F(MetaSessionTest, HandlesCommandsOfWhoeverIsStored) {
    Start();
    const auto name = New<SetPlayerNameCmd>();
    name->Name = "Ann";
    shared.Commands->TryGetHandlerAs<ISimCommandHandler>(*name)->Handle(*name);
    Start();
    EXPECT_EQ(system->Sim()->Player()->Name(), "Ann");
}

TEST_F(MetaSessionTest, AsksForANewPlayerInPlaceOfAVeryOldOne) {
    const auto old = shared.Builder->Create();
    old->SetVersion(1);
    shared.Store->Drop(MetaSimulation::PID());
    shared.Store->Save<MetaSimulation>(MetaSimulation::PID(), old);
    EXPECT_EQ(shared.GameSystems->Version(), VersioningResult::RequestCompleteReset);
}

} // namespace Brackwen::Sim::MetaTest
