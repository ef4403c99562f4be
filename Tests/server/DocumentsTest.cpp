// If the service passes an invalid document to the server, the call must fail, and the player mustn't lose anything.
#include "server/GameClient.h"
#include "server/GameService.h"

#include <gmock/gmock.h>

namespace Brackwen::Server {
namespace {

using testing::HasSubstr;

struct DocumentsTest : testing::Test {
    GameService service;
    DocumentsTest() { service.Create("42"); }

    std::string ErrorOf(const std::string& entry, const std::string& documents) {
        const std::string& state = service.StateOf("42");
        const JsonValue answer = entry == "StartSession" ? service.Call("StartSession", {"42", state, documents, ""})
                                                         : service.Call("UpdateSessionData", {state, documents});
        return answer["error"].IsNull() ? "none" : answer["error"].As<std::string>();
    }
};

TEST_F(DocumentsTest, ErrorsNameTheInvalidField) {
    const struct {
        const char* entry;
        const char* documents;
        const char* error;
    } cCases[] = {
        {"StartSession", R"({"schedule": "We are back at noon"})", "'schedule' has to be a list"},
        {"StartSession", R"({"schedule": {"error": 503}})", "'schedule' has to be a list"},
        {"StartSession", R"({"schedule": [{"event": "a", "times": [{"id": "b"}, {"end": 5}]}]})",
         "'schedule[0].times[1].id' has to be a string or a number"},
        {"StartSession", R"({"offers": {"7": {"key": "welcome_back", "from": 1}}})", "'offers.7.until'"},
        {"UpdateSessionData", R"({"group": "<html>"})", "'group' has to be an object"},
        {"UpdateSessionData", R"({"group": {"error": "timeout"}})", "'group.id' has to be a string"},
        {"UpdateSessionData", R"({"group": {"id": "7", "members": {"42": {"id": "42", "rank": "Leader"}}}})",
         "'group.members.42.id' has to be an integer"},
        {"UpdateSessionData", R"({"group": {"id": "7", "members": {"42": {"id": 42, "rank": "Recruit"}}}})",
         "'group.members.42.rank' has to be a rank"},
        {"UpdateSessionData", R"({"group": {"id": "7", "members": {}, "properties": {"leader_id": 42}}})",
         "'group.properties.league' has to be a number"},
        {"UpdateSessionData", R"({"all_messages": [{"msg_id": "7", "data": "{}"}]})", "'all_messages[0].data'"},
        {"UpdateSessionData", R"({"all_messages": [{"msg_id": 7}]})", "'all_messages[0].msg_id' has to be a string"},
        {"UpdateSessionData", R"({"group_scoreboard_entry": {"id": "7", "place": 1}})", ".rank'"},
        {"UpdateSessionData", R"({"group_scoreboard_entry": {"id": "7", "rank": 0, "score": 5}})", "at least 1"},
        {"UpdateSessionData", R"({"group_scoreboard_entry": {"id": "7", "rank": 1, "value": 5}})", ".score'"},
        {"UpdateSessionData", R"({"purchase_receipt_verification": {"error": 503}})", "product_id"},
        {"UpdateSessionData", R"({"shared_values": {"-751856362": {"error": 503}}})", "has to be an object"},
        {"UpdateSessionData", R"("We are back at noon")", "object"},
    };
    for (const auto& [entry, documents, error] : cCases) EXPECT_THAT(ErrorOf(entry, documents), HasSubstr(error));
}

// Players who start a session with a damaged patch would lose everything that the patch defines.
TEST_F(DocumentsTest, DamagedPatchFilesAreRefused) {
    for (const char* content : {"", "<html>", "[]", R"({"resources": )"}) {
        const JsonArray files{JsonObject{{"name", "moons"}, {"hash", "1"}, {"content", content}}};
        const JsonValue refused =
            service.Call("AddData", {GameClient::cContent.data(), "D", JsonValue(files).ToJson(), ""});
        EXPECT_THAT(refused["error"].ToJson(), HasSubstr("'moons' has to be a JSON object")) << content;
    }
    for (const char* files :
         {"[null]", R"(["{\"name\": \"moons\"}"])", R"([{"name": "moons", "hash": "1", "content": "{}"}, null])"}) {
        const JsonValue refused = service.Call("AddData", {GameClient::cContent.data(), "D", files, ""});
        EXPECT_THAT(refused["error"].ToJson(), HasSubstr("has to be a JSON object")) << files;
    }
    const JsonArray same{JsonObject{{"name", "moons"}, {"hash", "1"}, {"content", "{}"}},
                         JsonObject{{"name", "stars"}, {"hash", "1"}, {"content", "{}"}}};
    const JsonValue refused = service.Call("AddData", {GameClient::cContent.data(), "D", JsonValue(same).ToJson(), ""});
    EXPECT_THAT(refused["error"].ToJson(), HasSubstr("'stars' has the same hash as 'moons'"));
    EXPECT_EQ(service.Call("HasDataFor", {GameClient::cContent.data(), "D"})["failure"], "S-D");
}

TEST_F(DocumentsTest, MayBeMissing) {
    for (const char* documents :
         {"", "null", "{}", "[]", R"({"group": null, "all_messages": [], "corvath_player_loyalty": null})",
          R"({"group": {}, "shared_values": {"-751856362": null}, "group_scoreboard_entry": null, "others": 5})"})
        EXPECT_EQ(ErrorOf("UpdateSessionData", documents), "none") << documents;
    EXPECT_EQ(ErrorOf("StartSession", R"({"schedule": null, "offers": null, "client_params": [], "dll_data": null})"),
              "none");
    // Invalid statistics mustn't prevent players from starting a session.
    EXPECT_EQ(ErrorOf("StartSession", R"({"dll_data": [{"stats_seq": 9}]})"), "none");
    EXPECT_EQ(ErrorOf("StartSession", R"({"chip_spent": 3000000000})"), "none");
    // A missing offer mustn't prevent the session from starting.
    EXPECT_EQ(ErrorOf("StartSession", R"({"offers": {"7": null}})"), "none");
    // The end of an offer may be too large for a DateTime, for example if the offer is permanent.
    for (const char* end : {"253402300800000", "1798494541473000", "9223372036854775807"})
        EXPECT_EQ(ErrorOf("StartSession",
                          Format(R"({{"offers": {{"7": {{"key": "gift_chips", "from": 1, "until": {0}}}}}}})", end)),
                  "none");
    // Submitted admin pages may also be empty.
    for (const char* page : {"", "{}"}) {
        EXPECT_TRUE(service.Call("ProcessGeneralAdminDataInteraction", {page})["error"].IsNull());
        EXPECT_TRUE(
            service
                .Call("ProcessPlayerAdminDataInteraction", {service.StateOf("42"), page, R"({"qzid": "42"})"})["error"]
                .IsNull());
    }
}

} // namespace
} // namespace Brackwen::Server
