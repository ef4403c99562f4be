// After an update, the content may lack objects that players own, or that their states refer to.
#include "game/player/Player.h"
#include "game/player/PlayerCommands.h"
#include "runtime/io/Base64.h"
#include "runtime/time/ManualClock.h"
#include "server/GameClient.h"
#include "server/GameContent.h"
#include "server/ServerHost.h"

#include <gtest/gtest.h>

#include <map>
#include <set>

namespace Brackwen::Server {
namespace {

using IDs = std::set<int32_t>;

struct LostContentTest : testing::Test {
    ManualClock clock{DateTime({2026, 1, 5}, DateTimeKind::Utc)};
    ServerHost server{clock};

    LostContentTest() {
        TypeVersions();
        server.Start(JsonObject{{"enable_debug_session", true}}, CompiledContent(), std::string(GameClient::cContent));
    }
    static std::string DataOf(const std::string& answer) {
        const JsonValue json = JsonValue::Parse(answer);
        if (!json["error"].IsNull()) throw InvalidOperationException(json["error"].As<std::string>());
        return json["data"].As<std::string>();
    }
    std::string Play(const std::string& player) { // returns the state of a player with many unlocked features
        clock.Advance(TimeSpan::FromHours(7));
        GameClient client(DataOf(server.CreateNewPlayerSaveData(player, player, "{}")), clock);
        client.Do(New<DEBUG_GainPlayerLevelCmd>(12));
        const auto name = New<SetPlayerNameCmd>(); // makes the profile visible to other players
        name->Name = "Ann";
        client.Do(name);
        return client.State();
    }

    // Returns all numbers in the state that could be content ids.
    IDs ContentIDsIn(const std::string& state) const {
        IDs found;
        ForEachNumber(state, [&](int32_t& number) {
            if (server.Versions().Store->GetTypeByID(number)) found.insert(number);
        });
        return found;
    }
    static std::string Without(const IDs& lost, const std::string& state) {
        return ForEachNumber(state, [&](int32_t& number) {
            if (lost.contains(number)) number ^= 0x5A5A5A5A; // no content has the new id
        });
    }

private:
    template<class Look> static std::string ForEachNumber(const std::string& state, const Look& look) {
        std::vector<uint8_t> bytes = DecodeBase64(state);
        for (size_t offset = 0; offset + sizeof(int32_t) <= bytes.size(); ++offset) {
            int32_t number;
            std::memcpy(&number, &bytes[offset], sizeof number);
            look(number);
            std::memcpy(&bytes[offset], &number, sizeof number);
        }
        return EncodeBase64(bytes);
    }
};

} // namespace

TEST_F(LostContentTest, PlayersContinueWithoutRemovedContent) {
    const std::string state = Play("42");
    const IDs others = ContentIDsIn(Play("43")); // a number in both states is an id, not a coincidence
    std::map<std::string_view, IDs> kinds;
    for (const int32_t id : ContentIDsIn(state))
        if (others.contains(id)) kinds[server.Versions().Store->GetTypeByID(id)->Name()].insert(id);
    EXPECT_GT(kinds.size(), 15u);
    for (const auto& [kind, lost] : kinds) {
        SCOPED_TRACE(kind);
        const GameClient client(DataOf(server.StartSession("42", Without(lost, state), "{}", "")), clock);
        EXPECT_EQ(client.Sim().Player()->Level(), 13);
    }
}

TEST_F(LostContentTest, OnlyTheFaultyEntryOfAPatchIsIgnored) {
    const struct {
        const char* patchHash;
        const char* faulty;
    } cFaultyPatches[] = {
        {"no interval", R"({"loot_providers": {"chip_drip": {"resource": "resources.stamina", "amount": 25}}})"},
        {"no limits", R"({"resources": {"moon_dust": {"soft_limit": 5}}})"},
        {"no resource", R"({"resources": {"moon_dust": {}}, "loot_providers": {
            "chip_drip": {"resource": "resources.moon_dust", "amount": 25, "interval": "1h"}}})"},
    };
    const auto chipsIn = [&](const std::string& state) {
        return JsonValue::Parse(server.GetConflictData(state))["data"]["chips"].As<int64_t>();
    };
    const std::string before = Play("42");
    for (const auto& [patchHash, faulty] : cFaultyPatches) {
        SCOPED_TRACE(patchHash);
        const JsonArray files{JsonObject{{"hash", "1"}, {"name", "faulty"}, {"content", faulty}},
                              JsonObject{{"hash", "2"},
                                         {"name", "right"},
                                         {"content", R"({"global_powerups": {"moon": {"icon": "moon"}}})"}}};
        const std::string session = JsonValue(JsonObject{{"dynamic_hash", patchHash}}).ToJson();
        server.AddData(GameClient::cContent, patchHash, JsonValue(files).ToJson(), "");
        std::string state = DataOf(server.StartSession("42", before, session, ""));
        const int64_t chips = chipsIn(state);
        clock.Advance(TimeSpan::FromHours(5));
        state = DataOf(server.StartSession("42", state, session, ""));
        EXPECT_EQ(chipsIn(state), chips + 50); // the hourly chips still arrive
        const JsonValue page = JsonValue::Parse(server.GetPlayerAdminDataDefinition(state))["data"];
        EXPECT_FALSE(page["Global Powerups"]["data"]["moon"].IsNull());
    }
}

// After an update, the servers only have the new content. The player's state still refers to the old content, which
// can't be added anymore.
TEST_F(LostContentTest, SupportToolsReadStatesFromBeforeAnUpdate) {
    const std::string state = Play("42");
    ServerHost updated{clock};
    updated.Start(JsonObject(), CompiledContent(), "updated");
    const std::string other = DataOf(updated.CreateNewPlayerSaveData("43", "43", "{}"));
    EXPECT_EQ(JsonValue::Parse(updated.GetConflictData(state))["data"]["level"], 13);
    EXPECT_EQ(JsonValue::Parse(updated.GetPlayerAttributesData(state))["Level"], "13");
    EXPECT_FALSE(JsonValue::Parse(updated.ErasePlayer(state))["actions"].IsNull());
    for (const std::string& moved : {updated.DuplicateSimulation(state, other), updated.SetQZID(state, "43")})
        EXPECT_EQ(JsonValue::Parse(updated.GetConflictData(DataOf(moved)))["data"]["qzid"], 43);
}

// The resource "dust" is only defined in a patch. Both releases have this patch.
TEST_F(LostContentTest, CopiedStatesKeepResourcesDefinedInPatches) {
    const std::string files =
        R"j([{"name": "moon", "hash": "1", "content": "{\"resources\": {\"dust\": {\"soft_limit\": 9, \"hard_limit\": 9}}}"}])j";
    const std::string session = R"({"dynamic_hash": "moon"})";
    const auto begin = [&](ServerHost& host, const char* content, const char* player) {
        host.AddData(content, "moon", files, "");
        return DataOf(
            host.StartSession(player, DataOf(host.CreateNewPlayerSaveData(player, player, "{}")), session, ""));
    };
    const std::string state = DataOf(server.ProcessPlayerAdminDataInteraction(
        begin(server, "S", "42"), R"({"Currencies": {"dust": 5}})", R"({"qzid": "42"})"));
    ServerHost updated{clock};
    updated.Start(JsonObject(), CompiledContent(), "updated");
    const std::string copy = DataOf(updated.DuplicateSimulation(state, begin(updated, "updated", "43")));
    const std::string page =
        updated.GetPlayerAdminDataDefinition(DataOf(updated.StartSession("43", copy, session, "")));
    EXPECT_EQ(JsonValue::Parse(page)["data"]["Currencies"]["data"]["dust"]["value"], 5);
}

// After an update, players aren't notified that slots and clubs are unlocked, because they may have had them for weeks.
// If the content hasn't changed, they are still notified in the next session.
TEST_F(LostContentTest, UnlocksFromBeforeAnUpdateArentAnnounced) {
    const std::string state = Play("42");
    for (const std::string& content : {std::string(GameClient::cContent), std::string("updated")}) {
        SCOPED_TRACE(content);
        ServerHost updated{clock};
        updated.Start(JsonObject(), CompiledContent(), content);
        const std::string edited = DataOf(updated.ProcessPlayerAdminDataInteraction(state, "{}", R"({"qzid": "42"})"));
        updated.Player().Open(DataOf(updated.StartSession("42", edited, "{}", "")));
        const MetaSimulation& sim = *updated.Player().Shared.MetaSim->Sim();
        EXPECT_EQ(sim.SeenSlotUnlocks.Count(), content == "updated" ? 2 : 1);
        EXPECT_EQ(sim.ShouldShowClubUnlock(), content != "updated");
    }
}

} // namespace Brackwen::Server
