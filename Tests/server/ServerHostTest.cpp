// Tests the server in the process of an offline client.
#include "server/ServerHost.h"
#include "core/logging/BufferedChannelLogger.h"
#include "core/logging/QzLogger.h"
#include "game/EventDomains.h"
#include "game/leagues/Leagues.h"
#include "game/loot/LootCommands.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/pass/ZidorPassMetaData.h"
#include "game/player/Player.h"
#include "game/player/PlayerCommands.h"
#include "game/resources/ResourceInventory.h"
#include "game/shared/MetaSharedKeys.h"
#include "runtime/io/Base64.h"
#include "runtime/time/ManualClock.h"
#include "runtime/time/SystemClock.h"
#include "serialization/SerializationUtil.h"
#include "server/GameClient.h"
#include "server/GameContent.h"
#include "server/actions/ServerActionHandler.h"

#include <gmock/gmock.h>

#include <future>

namespace Brackwen::Server {
namespace {

using namespace Serialization::SerializationUtil;

JsonValue DataOf(const std::string& answer) {
    const JsonValue json = JsonValue::Parse(answer);
    if (!json["error"].IsNull()) throw InvalidOperationException(json["error"].As<std::string>());
    return json["data"];
}

const JsonValue cConfig = JsonObject{{"collect_state", "data"}, {"enable_debug_session", true}};

// Plays while the server replays each batch on another thread. Returns the player's chips.
int32_t PlayOffline(const std::string& player) {
    const SystemClock clock;
    ServerHost server(clock);
    server.Start(cConfig, CompiledContent(), std::string(GameClient::cContent));
    std::string state = DataOf(server.CreateNewPlayerSaveData(player, player, "")).As<std::string>();
    state = DataOf(server.StartSession(player, state, "", "")).As<std::string>();
    GameClient client(state);
    std::future<JsonValue> answer;
    std::string expected;
    for (int32_t batches = 0; batches < 20; ++batches) {
        const auto badge = New<SetPlayerPortraitCmd>();
        badge->HasBadgeSet = batches % 2 == 0;
        client.Do(badge);
        for (int32_t commands = 0; commands < 5; ++commands) client.Do(New<IncreaseChipsCmd>(1000));
        if (answer.valid()) {
            const JsonValue given = answer.get();
            state = given["data"].As<std::string>();
            const JsonArray& states = given["response"]["state_data"].As<JsonArray>();
            if (states[states.Count() - 1] != expected)
                throw InvalidOperationException("They came to different states");
        }
        expected = client.State();
        answer = std::async(std::launch::async, [&server, state, batch = client.TakeBatch()] {
            const std::string text = server.RunSimCommands(state, batch, "");
            DataOf(text);
            return JsonValue::Parse(text);
        });
    }
    answer.get();
    return client.Sim().Resources()->Chips()->Current();
}

TEST(ServerHostTest, RunsInParallelWithClientsOfTheSameProcess) {
    TypeVersions();
    CompiledContent();
    std::vector<std::future<int32_t>> players;
    for (const char* player : {"42", "43", "44"})
        players.push_back(std::async(std::launch::async, PlayOffline, player));
    const int32_t chips = players[0].get();
    EXPECT_GT(chips, 100'000);
    EXPECT_EQ(players[1].get(), chips);
    EXPECT_EQ(players[2].get(), chips);
}

TEST(ServerHostTest, ReportsDurationsIfTracingIsOn) {
    TypeVersions();
    const SystemClock clock;
    ServerHost server(clock);
    for (const char* level : {"None", "BasicStats", "DetailedStats"}) {
        server.Start(JsonObject{{"game_sim", JsonObject{{"end_point_tracing", level}}}}, CompiledContent(), "S");
        const JsonValue state = DataOf(server.CreateNewPlayerSaveData("FF", "42", ""));
        const auto answer = JsonValue::Parse(server.StartSession("42", state.As<std::string>(), "", ""));
        const bool isTraced = level != std::string_view("None");
        EXPECT_EQ(answer["total_ms"].Is<int64_t>(), isTraced);
        EXPECT_EQ(answer["stats"]["endpoint"] == "StartSession", isTraced);
        EXPECT_EQ(answer["stats"]["GameConstruct.StartSession"].Is<int64_t>(), isTraced);
        EXPECT_TRUE(JsonValue::Parse(server.UtcNowTicks())["total_ms"].IsNull());
        const auto tried = JsonValue::Parse(server.SerializationStressTest(state.As<std::string>()));
        for (const char* step : {"PersistencyStore.Load", "MetaSim.Deserialize", "ScaledTimeProvider.Deserialize",
                                 "PersistencyStore.Serialize"})
            EXPECT_EQ(tried["stats"][step].Is<int64_t>(), isTraced) << step;
    }
}

// A phone without a connection may sleep before it can send a command.
TEST(ServerHostTest, DelayedCommandsAreDatedBackAtMostOneHour) {
    TypeVersions();
    ManualClock clock{DateTime({2026, 1, 5}, DateTimeKind::Utc)};
    ServerHost server(clock);
    server.Start(cConfig, CompiledContent(), std::string(GameClient::cContent));
    std::string state = DataOf(server.CreateNewPlayerSaveData("FF", "42", "")).As<std::string>();
    state = DataOf(server.StartSession("42", state, "", "")).As<std::string>();
    GameClient client(state, clock);
    const auto rename = New<SetPlayerNameCmd>();
    rename->Name = "Ann";
    client.DoAfterServer(rename, [&](const std::string& batch) {
        clock.Advance(TimeSpan::FromDays(2));
        const std::string answer = server.RunSimCommands(state, batch, "");
        state = DataOf(answer).As<std::string>();
        return JsonValue::Parse(answer)["response"];
    });
    client.Load(state);
    EXPECT_EQ(client.Sim().Player()->Name(), "Ann");
    EXPECT_EQ((clock.UtcNow() - client.Sim().Now().ToDateTime()).TotalHours(), 1)
        << "delaying commands mustn't prolong boosts";
}

// The calendar for another year doesn't contain the current season. If the server ended the season, the player would
// lose the golden pass.
TEST(ServerHostTest, EndsNoEventWhileItsClockIsWrong) {
    TypeVersions();
    const DateTime today({2026, 1, 5}, DateTimeKind::Utc);
    const JsonObject season{{"id", "season"},
                            {"start", today.ToUnixMilliseconds()},
                            {"end", (today + TimeSpan::FromDays(30)).ToUnixMilliseconds()}};
    const JsonArray calendar{JsonObject{{"event", "scheduled_events.pass_season"}, {"times", JsonArray{season}}}};
    std::string state;
    for (const bool isWrong : {false, true}) {
        const ManualClock clock(isWrong ? DateTime({2010, 1, 1}) : today);
        ServerHost server(clock);
        server.Start(cConfig, CompiledContent(), std::string(GameClient::cContent));
        if (state.empty()) state = DataOf(server.CreateNewPlayerSaveData("FF", "42", "")).As<std::string>();
        const JsonValue session = JsonObject{{"schedule", isWrong ? JsonArray() : calendar}};
        state = DataOf(server.StartSession("42", state, session.ToJson(), "")).As<std::string>();
        EXPECT_TRUE(GameClient(state).Sim().ZidorPass()->Activated());
    }
}

// While the player is away, the season is extended, the next season is moved, and the week of club bingo and a planned
// cup become shorter.
TEST(ServerHostTest, ChangesOfTheCalendarReachPlayersWhoReturnLater) {
    TypeVersions();
    const DateTime start({2026, 1, 5}, DateTimeKind::Utc);
    ManualClock clock(start);
    ServerHost server(clock);
    server.Start(cConfig, CompiledContent(), std::string(GameClient::cContent));
    std::string state = DataOf(server.CreateNewPlayerSaveData("FF", "42", "")).As<std::string>();
    const auto at = [&](int32_t days) { return (start + TimeSpan::FromDays(days)).ToUnixMilliseconds(); };
    const auto run = [&](const std::string& id, int32_t first, int32_t end) {
        return JsonObject{{"id", id}, {"start", at(first)}, {"end", at(end)}};
    };
    for (const int32_t days : {5, 10}) {
        const JsonArray seasons{run("season", 0, days), run(Format("next_{0}", days), days, 40)};
        const JsonArray calendar{
            JsonObject{{"event", "scheduled_events.pass_season"}, {"times", seasons}},
            JsonObject{{"event", "scheduled_events.club_bingo_week"}, {"times", JsonArray{run("week", 0, 20 - days)}}},
            JsonObject{{"event", "scheduled_events.weekend_cup"}, {"times", JsonArray{run("cup", 5, 20 - days)}}}};
        const JsonValue session = JsonObject{{"schedule", calendar}};
        state = DataOf(server.StartSession("42", state, session.ToJson(), "")).As<std::string>();
        const GameClient client(state);
        EXPECT_TRUE(client.Sim().ZidorPass()->Activated());
        EXPECT_EQ(client.Sim().ZidorPass()->EventId(), "season");
        const auto goldenPass = client.Sim().TacticalOfferManager()->GetTacticalOffer("golden_pass_season");
        EXPECT_TRUE(goldenPass && goldenPass->EndTime.ToUnixMilliseconds() == at(days));
        EXPECT_EQ(client.Sim().ClubZidorScheduledResetTime.ToUnixMilliseconds(), at(20 - days));
        for (const auto& [id, cup] : client.Sim().Leagues()->Events()) // it starts before the second session
            EXPECT_EQ(cup->PostCooldownTime().ToDateTime().ToUnixMilliseconds(), at(10));
        clock.Advance(TimeSpan::FromDays(6));
    }
}

// A shared operation that adds a ball to a document, unless the document already has two.
struct AddBallOp final : Object, ISharedValueOperationCommand {
    static void Describe(DescriptionOf<AddBallOp>& type) {
        type.Implements<ISharedValueOperationCommand>().Mark(Serialization::SerializedType());
        type.Constructor<>();
    }
};
struct BallsView final : Object {
    explicit BallsView(const JsonValue& json = {}) : balls(json["balls"].IsNull() ? 0 : json["balls"].As<int64_t>()) {}
    JsonValue ToJson() const { return JsonObject{{"balls", balls}}; }
    int64_t balls;
};
struct AddBallHandler final : TypedSharedOpHandler<AddBallOp> {
    bool IsSimCommitDependent(const AddBallOp&) const override { return false; }
    FetchRequests MakeLockRequests(const AddBallOp&) const override {
        return {New<SharedKeyFetchRequest>(MetaSharedKeys::CorvathVIPPoints)};
    }
    SharedOperationResult Handle(AddBallOp&, const SharedViews& locked, const SharedViews&) override {
        const auto view = locked.At(&MetaSharedKeys::CorvathVIPPoints).Cast<BallsView>();
        if (view->balls >= 2) return {SharedOperationResult::FailureCodes::NeedsSharedValueRefresh};
        ++view->balls;
        return {};
    }
};

TEST(ServerHostTest, PlayersCantReturnToAnOlderRelease) {
    TypeVersions();
    const SystemClock clock;
    std::string state;
    const auto start = [&](const char* release, const char* content) {
        ServerHost server(clock);
        server.Start(cConfig, CompiledContent(), content);
        if (state.empty()) state = DataOf(server.CreateNewPlayerSaveData("", "42", "")).As<std::string>();
        const JsonValue session = JsonObject{{"client_params", JsonObject{{"version", release}}}};
        return JsonValue::Parse(server.StartSession("42", state, session.ToJson(), ""));
    };
    state = start("0.10-beta.3", "new")["data"].As<std::string>();
    EXPECT_THAT(start("0.9", "old")["error"].As<std::string>(), testing::HasSubstr("release 0.10"));
    EXPECT_TRUE(start("0.9", "new")["error"].IsNull()) << "with the same content, the player loses nothing";
    for (const char* later : {"0.10", "0.10.1", "1.0", "v1.0"})
        EXPECT_TRUE(start(later, "later")["error"].IsNull()) << later;
}

TEST(ServerHostTest, LogsStatesAndHashesThatBelongToOthers) {
    TypeVersions();
    const SystemClock clock;
    ServerHost server(clock);
    std::vector<uint8_t> content = CompiledContent();
    server.Start(cConfig, content, "S");
    const auto state = DataOf(server.CreateNewPlayerSaveData("FF", "42", "")).As<std::string>();
    const auto log = New<Utils::BufferedChannelLogger>(Utils::LoggingLevel::Error);
    const auto logger = std::exchange(QzLogger::DefaultLogger, log);
    DataOf(server.StartSession("42", state, "", ""));
    DataOf(server.OnStaticDataChanged(EncodeBase64(content), "S"));
    EXPECT_EQ(log->GetFullLogText(10'000), "");
    DataOf(server.StartSession("43", state, "", ""));
    content.pop_back();
    DataOf(server.OnStaticDataChanged(EncodeBase64(content), "S"));
    QzLogger::DefaultLogger = logger;
    EXPECT_THAT(log->GetFullLogText(10'000),
                testing::AllOf(testing::HasSubstr("the state of player 42"), testing::HasSubstr("The old content")));
}

TEST(ServerHostTest, CleanGameStateRemovesFetchedDocuments) {
    const SystemClock clock;
    ServerHost server(clock);
    server.Start(cConfig, CompiledContent(), std::string(GameClient::cContent));
    const std::string state = DataOf(server.CreateNewPlayerSaveData("1", "42", "")).As<std::string>();
    DeferredSim::LazyPersistencyStore& store = *server.Player().Shared.Store;
    store.SetPersistencyData(state, false);
    for (const SharedKey* fetched : {&MetaSharedKeys::ClubZidor, &MetaSharedKeys::TargetedOffers})
        store.Save<Value>(fetched->PersistenceID(), Value(std::string("{}")));
    const std::string full = store.RetrievePersistencyData();
    store.EjectPersistencyRecord();
    EXPECT_NE(full, state);
    EXPECT_EQ(DataOf(server.CleanGameState(full, "42")), state);
}

TEST(ServerHostTest, ChangesDocumentsThatPlayersShare) {
    TypeVersions();
    Serialization::TypeRegistry::Announce(TypeOf<AddBallOp>());
    const SystemClock clock;
    ServerHost server(clock);
    server.Start(cConfig, CompiledContent(), "S");
    const PlayerServices& player = server.Player();
    player.SharedOperations->RegisterHandler(New<AddBallHandler>());
    player.Shared.SharedViews->RegisterView<BallsView>(MetaSharedKeys::CorvathVIPPoints);

    // The server's answer contains the operation that the player's simulation requests.
    JsonValue operation;
    {
        const auto apart = SimEventDomains::Meta()->StartQuarantinedSection();
        player.Shared.GameSystems->CreateNewGameState({.Seed = 5, .QzID = 42});
        ServerActionHandler actions(*player.Shared.Store, *player.SharedOperations, {});
        PublishGlobal(SimEventDomains::Meta(), RequestSharedValueOp{New<AddBallOp>()});
        operation = actions.Gather()["modify_shared_state"].As<JsonArray>()[0];
        player.Shared.Store->EjectPersistencyRecord();
    }
    const std::string name = "corvath_vip_points";
    EXPECT_EQ(operation["lock"], JsonObject({{name, 0}}));
    EXPECT_TRUE(operation["fetch"].IsNull());

    JsonValue document;
    for (int64_t balls = 1; balls <= 3; ++balls) {
        const std::string records = JsonValue(JsonObject{{name, document}}).ToJson();
        const JsonValue data = DataOf(server.ExecuteSharedStateOperation(operation.ToJson(), records, "{}"));
        const auto result =
            DeserializeFromBase64<SharedOperationResult>(data["results"]["op_result"].As<std::string>(), true);
        EXPECT_EQ(data["failed"], balls == 3);
        EXPECT_EQ(result.IsFailure(), balls == 3);
        EXPECT_EQ(data["modified"].IsNull(), balls == 3);
        if (balls < 3) document = data["modified"][name];
    }
    EXPECT_EQ(document["balls"], 2);
    const std::string key = std::to_string(MetaSharedKeys::ClubZidor.UniqueID());
    EXPECT_EQ(DataOf(server.DecodeSharedValueKeys("{\"" + key + "\": null}", R"({"groups": {"guild": "7"}})"))[key],
              "guild:club_zidor:7");
}

} // namespace
} // namespace Brackwen::Server
