// Tests mail and live events through the server's shared library, as a service uses it.
#include "content/compiler/ProtoIDGen.h"
#include "game/liveevents/EventCommands.h"
#include "game/liveevents/EventScheduler.h"
#include "game/loot/LootCommands.h"
#include "game/mail/MailCommands.h"
#include "game/mail/Mailbox.h"
#include "game/resources/ResourceInventory.h"
#include "server/GameClient.h"
#include "server/GameService.h"

#include <gmock/gmock.h>

namespace Brackwen::Server {
namespace {

struct LiveServiceTest : testing::Test {
    GameService service{{{"collect_state", "data"}}};

    JsonValue StartSession(const std::string& player, const JsonObject& data = {}) {
        const JsonValue answer = service.StartSession(player, data);
        EXPECT_TRUE(answer["error"].IsNull()) << answer.ToJson().substr(0, 500);
        return answer;
    }
    void SendAndCompare(GameClient& client, const std::string& player) {
        const JsonValue answer = service.Send(player, client.TakeBatch());
        ASSERT_TRUE(answer["error"].IsNull()) << answer.ToJson().substr(0, 1000);
        const JsonArray& states = answer["response"]["state_data"].As<JsonArray>();
        ASSERT_EQ(states[states.Count() - 1], client.State());
    }
};

TEST_F(LiveServiceTest, DeliversMailOnce) {
    for (const std::string player : {"42", "43"}) {
        service.Create(player);
        EXPECT_EQ(StartSession(player)["actions"]["register_message_box"].ToJson(),
                  R"([{"box_id":"mail:)" + player + R"("},{"box_id":"zidor_game_results:)" + player + R"("}])");
        EXPECT_TRUE(StartSession(player)["actions"]["register_message_box"].IsNull());
    }
    GameClient client(service.StateOf("43"));
    const int32_t chips = client.Sim().Resources()->Chips()->Current();

    // The server applies this command first. It then deletes only the messages that it has read, so that messages that
    // arrive in the meantime are kept.
    service.documents["all_messages"] = JsonValue::Parse(
        R"j([{"msg_id": "7", "ts": 1700000000000, "expires": 4000000000000, "data": {"title": "Sorry!", "rewards": {"chips": 50}}}])j");
    client.unsent = {New<TimeStampedSimCommand>(client.Sim().Now(), New<FetchAndIngestExternalMailCmd>(), 0, 0)};
    const JsonValue taken =
        service.SendServerFirst("43", client.TakeBatch(), {{"all_messages", JsonObject{{"box_id", "mail:43"}}}});
    ASSERT_TRUE(taken["error"].IsNull()) << taken.ToJson().substr(0, 1000);
    EXPECT_EQ(taken["dependent_action"].ToJson(),
              R"({"name":"delete_all_messages","data":{"box_id":"mail:43","msg_ids":["7"]}})");

    client.Load(service.StateOf("43"));
    const MessageID letter = client.Sim().Mailbox().Messages().at(0)->ID();
    for (int32_t i = 0; i < 2; ++i) client.Do(New<ClaimMailCmd>(letter));
    SendAndCompare(client, "43");
    client.Do(New<DeleteMailCmd>(letter));
    SendAndCompare(client, "43");
    EXPECT_EQ(client.Sim().Resources()->Chips()->Current(), chips + 50);

    // A player who gets a copy of another player's progress must keep their own mailbox.
    const JsonValue copy = service.Call("DuplicateSimulation", {service.StateOf("42"), service.StateOf("43")});
    const JsonValue session = service.Call("StartSession", {"43", copy["data"].As<std::string>(), "{}", ""});
    EXPECT_EQ(session["actions"]["register_message_box"].As<JsonArray>()[0]["box_id"], "mail:43");
}

TEST_F(LiveServiceTest, RunsAnEventDefinedInAPatch) {
    const JsonObject patch{{"moon_party", JsonValue::Parse(R"j({
        "scheduled_events": {"moon_party": {"quests": "quest_lists.weekend_fair", "on_activated_effects": [
            {"type": "SetEventResourceAmount", "proto": "resources.fair_ticket", "amount": 9}]}}})j")}};
    const std::string files =
        JsonValue(JsonArray{JsonObject{
                      {"hash", "moon_partyD"}, {"name", "moon_party"}, {"content", patch["moon_party"].ToJson()}}})
            .ToJson();
    EXPECT_TRUE(service.Call("AddData", {GameClient::cContent.data(), "D", files, "{}"})["error"].IsNull());
    const int64_t now = SystemClock().UtcNow().ToUnixMilliseconds();
    const JsonObject session{
        {"dynamic_hash", "D"},
        {"schedule",
         JsonArray{JsonObject{
             {"event", "scheduled_events.moon_party"},
             {"times", JsonArray{JsonObject{{"id", "moon"}, {"start", now - 1000}, {"end", now + 3'600'000}}}}}}}};
    service.Create("42");
    StartSession("42");
    GameClient client(service.StateOf("42"));
    client.AddPatch("D", patch);
    StartSession("42", session);
    client.Load(service.StateOf("42"));
    const auto tickets = [&] { return client.Sim().Resources()->At(ProtoIDGen::FromPath("resources.fair_ticket")); };
    EXPECT_EQ(tickets()->Current(), 9);
    EXPECT_EQ(client.Sim().EventScheduler()->UnseenActivatedEvents().size(), 1u);
    client.Do(New<SeenScheduledEventsStartCmd>());
    for (int32_t batches = 0; batches < 3; ++batches) {
        client.Do(New<IncreaseChipsCmd>(1000));
        ASSERT_NO_FATAL_FAILURE(SendAndCompare(client, "42"));
    }
    StartSession("42", session);
    client.Load(service.StateOf("42"));
    EXPECT_TRUE(client.Sim().EventScheduler()->Events().At("moon")->IsActive());
    EXPECT_TRUE(client.Sim().EventScheduler()->UnseenActivatedEvents().empty()); // the event hasn't started again
    client.Do(New<IncreaseChipsCmd>(1000));
    SendAndCompare(client, "42");
}

TEST_F(LiveServiceTest, ResourcesLostToALowerLimitAreReportedOnce) {
    const JsonArray files{
        JsonObject{{"hash", "1"},
                   {"name", "limits"},
                   {"content", R"({"resources": {"stamina": {"soft_limit": 777, "hard_limit": 777}}})"}}};
    service.Call("AddData", {GameClient::cContent.data(), "low", JsonValue(files).ToJson(), ""});
    service.Create("42");
    StartSession("42");
    for (const int32_t records : {1, 0}) {
        const std::string stats = StartSession("42", {{"dynamic_hash", "low"}})["actions"]["publish_stats"].ToJson();
        EXPECT_EQ(stats.find("\"hard_limit\"") != std::string::npos, records == 1);
    }
}

} // namespace
} // namespace Brackwen::Server
