#include "game/MetaWorld.h"
#include "game/SharedSim.h"
#include "game/player/PlayerCommands.h"
#include "game/segmentation/SegmentationManager.h"
#include "game/store/IAPPersistence.h"
#include "game/zidor/minigames/SlotsManager.h"

namespace Brackwen::Sim::MetaTest {

// Runs several sessions of one player, with the same steps as every host of the simulation.
struct MetaSessionTest : testing::Test {
    ManualClock clock{DateTime({2021, 3, 4}, DateTimeKind::Utc)};
    const SharedSim shared{{clock, Content()}};
    const Ref<MetaSimGameSystem> system = shared.MetaSim;

    MetaSessionTest() { shared.GameSystems->CreateNewGameState({.Seed = 5, .QzID = -1}); }
    void Start(std::string_view data = "{}") {
        // As on the server, only the serialized state is kept between sessions.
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

TEST_F(MetaSessionTest, TakesPlayerDataFromTheServer) {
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

    // If "is_silhouette" is missing, the picture is treated as a placeholder.
    Start(R"({"auth_details": {"facebook": {"picture": {"data": {"url": "ann.png"}}}}, "schedule": {}})");
    EXPECT_EQ(system->Sim()->Player()->FacebookProfileImg(), "");
}

TEST_F(MetaSessionTest, CommandsChangeTheStoredPlayer) {
    Start();
    const auto name = New<SetPlayerNameCmd>();
    name->Name = "Ann";
    shared.Commands->TryGetHandlerAs<ISimCommandHandler>(*name)->Handle(*name);
    Start();
    EXPECT_EQ(system->Sim()->Player()->Name(), "Ann");
}

TEST_F(MetaSessionTest, VeryOldPlayersNeedACompleteReset) {
    const auto old = shared.Builder->Create();
    old->SetVersion(1);
    shared.Store->Drop(MetaSimulation::PID());
    shared.Store->Save<MetaSimulation>(MetaSimulation::PID(), old);
    EXPECT_EQ(shared.GameSystems->Version(), VersioningResult::RequestCompleteReset);
}

template<class T> void SetField(Object& object, const char* name, const T& value) {
    object.GetType().FindField(name)->Write(object, Value(value));
}

TEST(OldDocuments, AreUpgradedVersionByVersion) {
    const auto content = CompileWithAllCommands(R"({
        "resources": {"stamina": {"soft_limit": 99, "hard_limit": 99}, "gold": {"soft_limit": 9, "hard_limit": 9}},
        "misc": {"legacy_level_progression": [0, 100, 300]},
        "player": {"default_name": "P{0}", "min_name_length": 1, "max_name_length": 9,
                   "level_progression": [0, 50, 120], "rewards": [
                       {"roll_strategy": "SelectAll"}, {"roll_strategy": "SelectAll"}, {"roll_strategy": "SelectAll"}]}})");
    const struct {
        int32_t version, xp;
        bool keepsTrees, countsPurchases;
        int32_t newVersion;
    } cCases[] = {{2, 85, false, true, 7},  // keeps the progress within the level
                  {3, 50, false, true, 7},  // the start of the level
                  {4, 119, false, true, 7}, // one point below the next level
                  {5, 119, true, true, 7},  {6, 119, true, false, 7}, {8, 119, true, false, 8}};
    for (const auto& each : cCases) {
        SCOPED_TRACE(each.version);
        const ManualClock clock{DateTime({2021, 3, 4}, DateTimeKind::Utc)};
        const SharedSim shared{{clock, content}};
        shared.GameSystems->CreateNewGameState({.Seed = 5, .QzID = 1});
        const Ref<MetaSimulation> sim = shared.MetaSim->Sim();
        SetField(*sim, "_version", each.version);
        SetField(*sim->Player(), "_xp", 200);
        SetField(*sim->Player(), "_cachedLevel", 2);
        SetField(*sim->Player(), "_xpProgression", std::optional<FixedPointNumber>());
        SetField(*sim->SegmentationManager(), "_segmentationTrees", std::string("{}"));
        SetField(*sim->IAPPersistence(), "_completed",
                 std::vector<IAPCompletedTransaction>{
                     {.IAP = "late", .PurchaseSuccessful = true, .Price = FixedPointNumber(5), .Date = clock.UtcNow()},
                     {.IAP = "failed"},
                     {.IAP = "early", .PurchaseSuccessful = true, .Price = FixedPointNumber(2)}});
        sim->SetSlotsManager(nullptr);

        EXPECT_EQ(shared.GameSystems->Version(), VersioningResult::Completed);
        EXPECT_EQ(sim->Version(), each.newVersion);
        EXPECT_EQ(sim->Player()->XP(), each.xp);
        EXPECT_EQ(sim->Player()->Level(), 2);
        EXPECT_TRUE(sim->SlotsManager());
        const Ref<SegmentationManager> segments = sim->SegmentationManager();
        const Value trees = segments->GetType().FindField("_segmentationTrees")->Read(*segments);
        EXPECT_EQ(trees.As<std::string>(), each.keepsTrees ? "{}" : "");
        const IAPPersistence& purchases = *sim->IAPPersistence();
        EXPECT_EQ(purchases.TotalTransactionCount(), each.countsPurchases ? 2 : 0);
        EXPECT_EQ(purchases.FirstPurchaseAmount(), FixedPointNumber(each.countsPurchases ? 2 : 0));
        EXPECT_EQ(purchases.GetFailedTransactions().size(), each.countsPurchases ? 1u : 0u);
    }
}

} // namespace Brackwen::Sim::MetaTest
