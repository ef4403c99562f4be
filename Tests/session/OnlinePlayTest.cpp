// Tests online play over real HTTP. The client signs in to a server that runs in this process.
#include "client/fixtures/ClientFixtures.h"
#include "client/fixtures/GameService.h"
#include "client/fixtures/HeadlessClient.h"
#include "game/clubs/GuildViews.h"
#include "game/loyalty/Loyalty.h"
#include "game/player/Player.h"
#include "game/rewards/DailyRewards.h"
#include "game/shared/MetaSharedKeys.h"
#include "game/shared/SessionData.h"
#include "runtime/IsCausedBy.h"
#include "runtime/time/ManualClock.h"
#include "session/SessionEvents.h"
#include "session/online/OnlineSession.h"
#include "simulation/persistency/StateDifference.h"

namespace Brackwen::Client {
namespace {

using testing::ElementsAre;
using Testing::GameService;
using testing::HasSubstr;
using Testing::HeadlessClient;
using testing::StartsWith;

struct OnlinePlayTest : testing::Test {
    ManualClock clock{DateTime({2021, 3, 4}, DateTimeKind::Utc)}; // shared by client and server; only tests advance it
    GameService service{clock};
    HeadlessClient client{clock, true};
    bool uploadsState = false; // whether to send the player's state if the server refuses commands

    OnlinePlayTest() { SignIn(); }

    void SignIn() { client.Play(client.Await(NewSession(service))); }
    Task<Ref<IMetaServerSession>> NewSession(const GameService& server) {
        auto config = New<Config::QzConfig>(
            JsonObject{{"appUrl", server.Url()}, {"client", "test"}, {"upload_debug_state", uploadsState}});
        return CreateOnlineSession(
            {.Clock = clock,
             .Http = New<Engine::HttpClient>(),
             .Config = config,
             .AuthData = {"access", 7},
             .Preferences = New<Engine::Preferences>(testing::TempDir() + "online.json", clock, client.main),
             .Content = client.game.Content,
             .Store = client.game.Shared.Store,
             .Presentation = client.game.Presentation,
             .Player = client.player});
    }
    void DelayNextAnswer(TimeSpan time) {
        client.eachFrame = [this, time]() mutable { clock.Advance(std::exchange(time, TimeSpan::Zero)); };
    }
    void Flush() { client.Await(client.game.Batch->FlushPendingBatchAsync()); }
    std::string Difference() {
        const auto shared = [](const std::string& state) {
            return LazyPersistencyStore::FilterEncodedPersistencyData(
                state, PersistenceFlags::None, PersistenceFlags::SessionData | PersistenceFlags::Unsynchronized);
        };
        return FindDifference(shared(client.game.Shared.Store->RetrievePersistencyData()), shared(service.State()));
    }
};

TEST_F(OnlinePlayTest, UsesTheServersClockDespiteASlowConnection) {
    const DeferredClient::Testing::LogWatch log;
    constexpr TimeSpan cAhead = TimeSpan::FromDays(1);
    ManualClock sent(clock.UtcNow() + cAhead);
    GameService slow(sent);
    slow.HangUps = 3;
    client.Await(NewSession(slow));
    DelayNextAnswer(TimeSpan::FromSeconds(20));
    client.Await(NewSession(slow));
    for (const std::string& session : slow.Sessions()) EXPECT_EQ(JsonValue::Parse(session)["offset"], cAhead.ticks);

    slow.DeletedAccounts = 3;
    EXPECT_THROW(client.Await(NewSession(slow)), CreateSessionException);
    EXPECT_EQ(slow.Sessions().size(), 5);
}

TEST_F(OnlinePlayTest, UsesTheServersClockAfterTheDeviceSlept) {
    constexpr TimeSpan cSleep = TimeSpan::FromHours(1);
    service.ForeignBody = std::to_string((clock.UtcNow() + cSleep).Ticks()); // the server answers after the sleep
    service.ForeignAnswers = 1;
    DelayNextAnswer(cSleep);
    client.Await(NewSession(service));
    EXPECT_EQ(JsonValue::Parse(service.Sessions().back())["offset"], 0);
}

// The answers come from a network's login page, or from a gateway whose server is down.
TEST_F(OnlinePlayTest, RepeatsRequestsThatAnotherServerAnswered) {
    client.eachFrame = [&] { clock.Advance(TimeSpan::FromSeconds(1)); };
    for (const auto& [code, page] : {std::pair(200, "<html>We are back at noon</html>"), std::pair(200, "\"busy\""),
                                     std::pair(503, "<html>We are back at noon</html>")}) {
        service.ForeignStatusCode = code;
        service.ForeignBody = std::string(page);
        service.ForeignAnswers = 1;
        EXPECT_TRUE(client.ToggleBadge());
        EXPECT_NO_THROW(Flush());
        service.ForeignAnswers = 1;
        EXPECT_TRUE(client.Do(New<FetchCorvathPlayerStateCmd>()));
    }
    const auto received = service.Received(); // each batch must arrive once; the number of batches varies
    EXPECT_GE(received.size(), 4u);
    for (size_t number = 0; number < received.size(); ++number)
        EXPECT_THAT(received[number], testing::EndsWith(" " + std::to_string(number)));
}

TEST_F(OnlinePlayTest, RetriesTheGameServerButNotOtherServices) {
    const DeferredClient::Testing::LogWatch log;
    client.eachFrame = [&] { clock.Advance(TimeSpan::FromMilliseconds(16)); };
    service.Answers = {{"/game/fetch", {{"group", JsonObject{{"id", "5"}}}}}, {"/game/bingopass/get", {}}};
    service.ForeignStatusCode = 503;
    service.ForeignAnswers = 1;
    EXPECT_FALSE(client.Await(client.game.Sessions->Session()->GetUserZidorPassData("e", "")));
    service.ForeignBody = std::string("<html>We are back at noon</html>");
    for (const int32_t code : {200, 503}) {
        service.ForeignStatusCode = code;
        service.ForeignAnswers = 1;
        const JsonValue club = client.Await(
            client.game.SharedValues->FetchDocument(New<GuildFetchRequest>(), FetchOption::RetrieveValuesOnly));
        EXPECT_EQ(club["id"], "5") << code;
    }
}

TEST_F(OnlinePlayTest, SendsTenCommandsTogether) {
    for (int32_t commands = 0; commands < 9; ++commands) client.ToggleBadge();
    for (int32_t frames = 0; frames < 50; ++frames) client.Frame();
    EXPECT_THAT(service.Received(), ElementsAre());
    client.ToggleBadge();
    for (int32_t commands = 0; commands < 3; ++commands) client.ToggleBadge();
    EXPECT_TRUE(client.Do(New<FetchCorvathPlayerStateCmd>()));
    EXPECT_THAT(service.Received(), ElementsAre("/game/simulate 0", "/game/simulate 1", "/game/simulate/server 2"));
    EXPECT_THAT(service.Applied(), ElementsAre(10, 3, 1));
    EXPECT_EQ(Difference(), "");
}

TEST_F(OnlinePlayTest, ReachesTheServersState) {
    EXPECT_TRUE(client.ToggleBadge());
    EXPECT_TRUE(client.Do(New<EnableDailyRewardsCmd>()));
    EXPECT_TRUE(client.Do(New<ClaimDailyRewardCmd>()));
    EXPECT_THAT(service.Received(), ElementsAre());
    EXPECT_TRUE(client.Do(New<FetchCorvathPlayerStateCmd>()));
    EXPECT_THAT(service.Received(), ElementsAre("/game/simulate 0", "/game/simulate/server 1"));
    EXPECT_EQ(Difference(), "");
}

TEST_F(OnlinePlayTest, RepeatedBatchesAreAppliedOnce) {
    DeferredClient::Testing::LogWatch log;
    client.ToggleBadge();
    service.HangUps = 1;
    const Task<> sent = client.game.Batch->FlushPendingBatchAsync();
    for (; !sent.HasEnded(); client.Frame()) clock.Advance(TimeSpan::FromMilliseconds(1));
    client.ToggleBadge();
    Flush();
    EXPECT_THAT(service.Received(), ElementsAre("/game/simulate 0", "/game/simulate 0", "/game/simulate 1"));
    EXPECT_EQ(Difference(), "");
}

TEST_F(OnlinePlayTest, StopsSendingAfterThreeFailedAttempts) {
    const DeferredClient::Testing::LogWatch log;
    client.ToggleBadge();
    service.HangUps = 100;
    const Task<> sent = client.game.Batch->FlushPendingBatchAsync();
    for (; !sent.HasEnded(); client.Frame()) clock.Advance(TimeSpan::FromMilliseconds(1));
    EXPECT_THAT(MessageOf(sent.Failure()), HasSubstr("batch_flush_failed"));
    client.ToggleBadge();
    const Task<> next = client.game.Batch->FlushPendingBatchAsync();
    while (!next.HasEnded()) client.Frame();
    EXPECT_THAT(service.Received(), ElementsAre("/game/simulate 0", "/game/simulate 0", "/game/simulate 0"));

    service.HangUps = 0;
    HeadlessClient again(clock, true);
    again.Play(again.Await(NewSession(service)));
    EXPECT_TRUE(again.sim->Player()->Portrait().BadgeSet); // the command was applied, although the answers were lost
}

TEST_F(OnlinePlayTest, ThrowsIfTheServerHasAnotherState) {
    const std::string before = service.State();
    client.ToggleBadge();
    client.Do(New<EnableDailyRewardsCmd>());
    client.Do(New<ClaimDailyRewardCmd>());
    Flush();
    service.SetState(before); // the state before the reward was claimed
    client.ToggleBadge();
    const Task<> sent = client.game.Batch->FlushPendingBatchAsync();
    while (!sent.HasEnded()) client.Frame();
    EXPECT_THROW(sent.ThrowUnlessSucceeded(), OutOfSyncException);
    EXPECT_THAT(MessageOf(sent.Failure()), HasSubstr("failed_cmd_batch"));
    EXPECT_THAT(service.Received(), ElementsAre("/game/simulate 0", "/game/simulate 1"));
}

TEST_F(OnlinePlayTest, ReportsAReplacedSessionAndUploadsItsState) {
    uploadsState = true;
    PublishGlobal(client.game.Presentation, MetaSessionCreated{client.Await(NewSession(service))});
    service.Answers = {{"/game/simulate", {{"error", "SessionReplaced"}}}, {"/debug/log", {}}};
    client.ToggleBadge();
    const Task<> sent = client.game.Batch->FlushPendingBatchAsync();
    while (!sent.HasEnded() || service.Received().size() < 2) client.Frame();
    EXPECT_TRUE(IsCausedBy<SessionReplacedException>(sent.Failure()));
    EXPECT_THAT(service.Received()[1], StartsWith("/debug/log qzid=7&build=test&message=out of sync&state="));
}

// After a failed login, requests from the first session may still be retried while the player signs in again. The
// server refuses them, because the new session has replaced the first one.
TEST_F(OnlinePlayTest, ASecondLoginIsntReportedAsAReplacedSession) {
    const DeferredClient::Testing::LogWatch log;
    client.Await(NewSession(service));
    service.Answers = {{"/game/fetch", {{"error", "SessionReplaced"}}}};
    EXPECT_THROW(client.Await(client.game.SharedValues->FetchDocument(New<GuildFetchRequest>(),
                                                                      FetchOption::RetrieveValuesOnly)),
                 FetchedValueNotInResponseException); // the player isn't told that the session was replaced
}

TEST_F(OnlinePlayTest, PublishesSessionEventsAndResetRequests) {
    int32_t resets = 0;
    std::vector<std::string> events;
    Subscriber subscriber;
    subscriber.SubscribeGlobal(client.game.Presentation, [&](const SessionResetRequestEvent&) { ++resets; });
    subscriber.SubscribeGlobal(client.game.Presentation, [&](const SessionEvents& all) { events = all.Events; });
    service.Extra = {{"session_events", JsonArray{"mail"}}};
    client.ToggleBadge();
    Flush();
    EXPECT_THAT(std::exchange(events, {}), ElementsAre("mail"));
    service.Headers = "Qz-Version-Reset: 1\r\n";
    client.ToggleBadge();
    Flush();
    EXPECT_EQ(resets, 1);
    EXPECT_THAT(events, ElementsAre());
}

// If there is no further reward, the service may omit the document instead of sending null.
TEST_F(OnlinePlayTest, SessionDataLastsForOneCommand) {
    const auto reward = [this] {
        return SessionData::Load(*client.game.Shared.Store, MetaSharedKeys::ClaimZidorPassMileStone.PersistenceID());
    };
    service.Extra = {{"session_data", JsonObject{{"claim_zidor_pass_milestone", "zidor_pass_rewards.chips"}}}};
    EXPECT_TRUE(client.Do(New<FetchCorvathPlayerStateCmd>()));
    EXPECT_FALSE(reward().IsNull());
    service.Extra = JsonObject();
    EXPECT_TRUE(client.Do(New<FetchCorvathPlayerStateCmd>()));
    EXPECT_TRUE(reward().IsNull());
}

TEST_F(OnlinePlayTest, AsksForOtherPlayersAndClubs) {
    const DeferredClient::Testing::LogWatch log;
    service.Answers = {
        {"/game/samples/social_player_profile", {{"docs", JsonArray{JsonObject{{"id", 7}, {"name", "Bo"}}, "none"}}}},
        {"/game/samples/guilds/search",
         {{"docs", JsonArray{JsonObject{{"group_id", "5"}, {"group_name", "Owls"}, {"nationality", "USA"}}}}}},
        {"/game/samples/guilds", {{"error", "no such club"}}},
        {"/game/player-attributes/rolling-offer", {{"EventId", "e"}, {"EndTime", 9}, {"SeasonCompleted", 2}}}};
    const Ref<IMetaServerSession> session = client.game.Sessions->Session();

    client.eachFrame = [&] { clock.Advance(TimeSpan::FromMilliseconds(16)); };
    service.HangUps = 1; // the first request fails, and is retried after a delay
    const auto players = client.Await(session->RequestSocialPlayers({5, -3, 7}));
    ASSERT_EQ(players.size(), 2);
    EXPECT_EQ(players[0]->Name, "Bo");
    EXPECT_EQ(players[1]->Qzid(), -3);
    (void)client.Await(session->RequestSocialPlayers({-4}));
    EXPECT_EQ(client.Await(session->SearchGuilds(GuildSearchType::GroupName, "ow")).at(0).Name, "Owls");
    (void)client.Await(session->SearchGuilds(GuildSearchType::GroupName, ""));
    EXPECT_THROW(client.Await(session->SearchGuilds(GuildSearchType::GroupId, "9")), InvalidOperationException);
    EXPECT_EQ(client.Await(session->GetRollingOfferUserAttribute("e"))->SeasonCompleted, 2);
    EXPECT_THAT(
        service.Received(),
        ElementsAre("/game/samples/social_player_profile ids=[5,7]", "/game/samples/social_player_profile ids=[5,7]",
                    R"(/game/samples/guilds/search criteria={"type":"fuzzy","field":"group_name","value":"ow"})",
                    "/game/samples/guilds/search criteria={}", R"(/game/samples/guilds ids=["9"])",
                    "/game/player-attributes/rolling-offer eventId=e"));
}

} // namespace
} // namespace Brackwen::Client
