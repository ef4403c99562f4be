#include "content/compiler/ProtoIDGen.h"
#include "game/EventDomains.h"
#include "game/loyalty/Loyalty.h"
#include "game/pass/ZidorPassMetaData.h"
#include "game/player/PlayerEvents.h"
#include "game/segmentation/SegmentationManager.h"
#include "game/shared/BackendRequests.h"
#include "game/store/IAPCommands.h"
#include "runtime/time/ManualClock.h"
#include "server/GameContent.h"
#include "server/ServerHost.h"
#include "server/actions/ServerActionHandler.h"
#include "simulation/telemetry/TelemetryEvent.h"
#include "simulation/telemetry/TelemetryType.h"

#include <gmock/gmock.h>

namespace Brackwen::Server {
namespace {

// A fixture with a player whose session starts at 15:30.
struct ServerActionsTest : testing::Test {
    ManualClock clock{DateTime({2021, 3, 4, 15, 30}, DateTimeKind::Utc)};
    ServerHost server{clock};
    Core::EventDomain::QuarantineSection quarantine = SimEventDomains::Meta()->StartQuarantinedSection();

    ServerActionsTest() {
        TypeVersions();
        server.Start({}, CompiledContent(), "S");
        server.Player().Shared.GameSystems->CreateNewGameState({.Seed = 5, .QzID = 42});
        const auto data = JsonValue::Parse(R"({"dll_data": {"server_sid": "s", "stats_seq": 7}, "country": "LV"})");
        server.Player().Shared.GameSystems->StartSession({.QzID = 42, .Data = data.As<JsonObject>()});
    }
    ~ServerActionsTest() override { server.Player().Shared.Store->EjectPersistencyRecord(); }

    struct Requested {
        JsonObject actions;
        JsonValue dependent;
    };
    Requested Publish(std::initializer_list<Core::EventPayload> events) {
        ServerActionHandler actions(*server.Player().Shared.Store, *server.Player().SharedOperations, {});
        for (const Core::EventPayload& event : events) PublishGlobal(SimEventDomains::Meta(), event);
        JsonObject gathered = actions.Gather();
        EXPECT_TRUE(gathered.Remove("ab_info")); // included in every answer
        return {gathered, actions.DependentAction()};
    }
};

TEST_F(ServerActionsTest, ConvertsEventsToBackendActions) {
    RequestScoreboardUpdate score{.ScoreboardName = "league", .EntryId = "42"};
    score.Delta = 5;
    score.CreateParams = {.CloseScoreboardTime = TimeSpan::FromHours(2), .TieResolveType = "gap"};
    score.HashMods["wins"] = {.Delta = "1"};
    score.HashMods["nothing"] = {};
    const ModifyGroupIdRequest joins{"7", ModifyGroupIdOp::Set}, leaves{"7", ModifyGroupIdOp::Clear};
    const struct {
        Requested asked;
        const char* actions;
    } cCases[] = {
        {Publish({}), "{}"},
        {Publish(
             {UpdateCorvathVIPPointsEvent{3}, UpdateCorvathPlayerLoyaltyEvent{2, 1}, UpdateCorvathVIPPointsEvent{4}}),
         R"({"update_corvath_player_loyalty":[{"amount":2,"reason":1}],)"
         R"("add_corvath_vip_points":[{"amount":3},{"amount":4}]})"},
        {Publish({leaves, joins}), R"({"set_group_id":[{"type":"guild","id":"7"}]})"},
        {Publish({joins, leaves}), R"({"clear_group_id":[{"type":"guild"}]})"},
        {Publish({score}),
         R"({"update_scoreboard":[{"sb_name":"league","entry_id":"42","bucket":"default","delta":5,"initial_value":0,)"
         R"("new_sb_opts":{"cfg":{"top_size":null,"end_ms":1614823200000,"delete_ms":null,"tie_type":"gap"}},)"
         R"("hash_mods":{"wins":{"delta":"1","initial_value":"0"}}}]})"},
    };
    for (const auto& [asked, actions] : cCases) EXPECT_EQ(JsonValue(asked.actions).ToJson(), actions);
}

TEST_F(ServerActionsTest, ReportsPurchasesPassPointsAndSpending) {
    const Requested bought = Publish({IAP::AcknowledgePurchaseEvent{
        .BundleId = "b", .TransactionId = "t", .AdditionalData = R"({"a": 1})", .Store = "google"}});
    EXPECT_EQ(bought.dependent.ToJson(),
              R"({"name":"acknowledge_purchase_transaction","data":{"bundle_id":"b","transaction_id":"t",)"
              R"("additional_data":{"a":1},"transaction_data":{},"store_id":"google"}})");
    EXPECT_EQ(bought.actions["record_corvath_purchase"].As<JsonArray>()[0]["TotalPurchaseAmount"], "0.00");

    const auto points = [&](int32_t amount) {
        const auto pass =
            server.Versions().Store->GetByID<Proto::ProtoZidorPass>(ProtoIDGen::FromPath("zidor_pass.spring"));
        return PassPointsEarnedEvent{.PassPoints = amount, .QzID = 42, .ZidorPassEventId = "s", .ZidorPass = pass};
    };
    const JsonArray earned = Publish({points(10), points(30)}).actions["pass_point_earned"].As<JsonArray>();
    ASSERT_EQ(earned.Count(), 1u);
    EXPECT_EQ(earned[0]["pass_points"], 30);

    EXPECT_EQ(Publish({UpdateUserAttributeEvent{UserAttributeType::ChipSpend, 5}}).actions["user_attributes"].ToJson(),
              R"([[{"user_attributes":{"type":"chips","value":5}}]])");
}

TEST_F(ServerActionsTest, KeepsEarlierDependentActionsAsOrdinaryOnes) {
    const Requested named = Publish({PlayerNamedEvent{"Ann"}, PlayerNamedEvent{"Bea"}});
    EXPECT_EQ(named.dependent["name"], "set_name");
    EXPECT_EQ(named.dependent["data"]["name"], "Bea");
    EXPECT_EQ(named.actions["publish_sample"].As<JsonArray>().Count(), 1u); // one profile update for both names

    ServerActionHandler actions(*server.Player().Shared.Store, *server.Player().SharedOperations, {});
    actions.SetDependentAction("zidor_pass_activate", 1);
    actions.SetDependentAction("gamelift_start_matchmaking", 2);
    EXPECT_EQ(actions.Gather()["zidor_pass_activate"], JsonArray{1});
    EXPECT_EQ(actions.DependentAction()["data"], 2);

    const auto bought = [](const char* transaction) {
        return IAP::AcknowledgePurchaseEvent{.TransactionId = transaction};
    };
    const Requested both = Publish({bought("first"), bought("second")});
    EXPECT_EQ(both.actions["acknowledge_purchase_transaction"].As<JsonArray>()[0]["transaction_id"], "first");
    EXPECT_EQ(both.dependent["data"]["transaction_id"], "second");
}

TEST_F(ServerActionsTest, NumbersTheRecordsOfTheTelemetry) {
    const auto record = [] { return PublishTelemetryEvent{"qzstats", New<TelemetryEvent>(TelemetryType::LevelUp)}; };
    for (const int32_t first : {7, 9}) {
        const JsonObject actions = Publish({record(), record()}).actions;
        const JsonArray& stats = actions["publish_stats"].As<JsonArray>()[0]["stats"].As<JsonArray>();
        EXPECT_EQ(stats[0]["data"]["seq"], first);
        EXPECT_EQ(stats[1]["data"]["seq"], first + 1);
        EXPECT_EQ(stats[0]["data"]["country"], "LV");
        EXPECT_EQ(actions["update_dll_data"].As<JsonArray>()[0]["stats_seq"], first + 2);
    }
    EXPECT_TRUE(Publish({PublishTelemetryEvent{"?", nullptr}}).actions.IsEmpty());
}

} // namespace
} // namespace Brackwen::Server
