// Tests saves that are damaged, or from another version of the game.
#include "client/fixtures/ClientFixtures.h"
#include "client/fixtures/HeadlessClient.h"
#include "client/fixtures/RecordingSession.h"
#include "engine/device/Files.h"
#include "game/HardCodedProtoIDs.h"
#include "game/loyalty/Loyalty.h"
#include "game/player/Player.h"
#include "game/player/PlayerCommands.h"
#include "game/resources/ResourceInventory.h"
#include "runtime/io/Files.h"
#include "runtime/time/ManualClock.h"
#include "serialization/FreshProcess.h"
#include "serialization/registration/RegisterTypes.h"
#include "server/systems/DiagnosticGameSystem.h"
#include "server/systems/TelemetryGameSystem.h"

#include <filesystem>

namespace Brackwen::Client {
namespace {

using Testing::HeadlessClient;

constexpr const char* cState = "/offline_files/offline_game_state.txt";

// Starts the game and renames the player. Returns the player's previous name.
std::string PlayAs(const std::string& folder, const std::string& name) {
    ManualClock clock(DateTime({2021, 3, 4}, DateTimeKind::Utc));
    HeadlessClient client(clock);
    client.SignInOffline(folder);
    const std::string before = client.sim->Player()->Name();
    const auto rename = New<SetPlayerNameCmd>();
    rename->Name = name;
    EXPECT_TRUE(client.Do(rename));
    client.Await(client.game.SendPendingCommandsAsync());
    return before;
}

std::string NewPlayer(const std::string& name) {
    const std::string folder = testing::TempDir() + "old_saves";
    std::filesystem::remove_all(folder);
    PlayAs(folder, name);
    return folder;
}

// Simulates an update that changes the given types: in the recorded versions, an integer member of each type gets
// another name. The types, and all types that contain them, get new versions.
void SimulateUpdateOf(const std::vector<const Type*>& changed) {
    JsonValue versions = JsonValue::Parse(Testing::GameFiles().LoadStreamingAssetText("serialization.json"));
    for (const Type* type : changed) {
        JsonValue& newest = versions.Edit<JsonObject>().Edit(type->FullName()).Edit<JsonArray>().Edit().at(0);
        std::vector<JsonValue>& members = newest.Edit<JsonObject>().Edit("members").Edit<JsonArray>().Edit();
        const auto number = std::ranges::find_if(
            members, [](const JsonValue& member) { return member["type_version"] == "System.Int32:1"; });
        ASSERT_NE(number, members.end()) << type->FullName() << " must have an integer member";
        number->Edit<JsonObject>().Set("name", "BeforeTheUpdate");
    }
    Serialization::TypeRegistry::RegisterSerializedTypes(&versions.As<JsonObject>());
}

TEST(OldSavesTest, AreReadAfterAnUpdate) {
    EXPECT_EQ(Serialization::AskFreshProcess("OldSavesTest.DISABLED_AreReadAfterTheUpdate", NewPlayer("Ann")),
              "Ann, and Bo");
}

TEST(OldSavesTest, DISABLED_AreReadAfterTheUpdate) {
    Serialization::AnswerParent([](const std::string& folder) {
        SimulateUpdateOf({&TypeOf<MetaSimulation>(), &TypeOf<Player>(), &TypeOf<WyCorvathPersistence>(),
                          &TypeOf<Server::DiagnosticRecord>(), &TypeOf<Server::QzServerTelemetrySession>()});

        // A server that hasn't been updated yet sends the player's old state.
        ManualClock clock(DateTime({2021, 3, 4}, DateTimeKind::Utc));
        HeadlessClient online(clock);
        Testing::RecordingSession session;
        session.configuration.EncodedGameState = ReadTextFile(folder + cState);
        EXPECT_EQ(online.game.HostPlayer(session)->Player()->Name(), "Ann");

        const std::string before = PlayAs(folder, "Bo");
        return before + ", and " + PlayAs(folder, "Cy");
    });
}

// Uses the save of a real player (Tests/session/players) from an older build. In that build, some classes and members
// had other names, and players received diamonds for the time that they were away.
TEST(OldSavesTest, KeepTheirBalancesHoweverLateTheyAreLoaded) {
    const std::string folder = testing::TempDir() + "old_saves";
    const auto diamondsOn = [&](const CalendarTime& day) {
        std::filesystem::remove_all(folder);
        std::filesystem::copy(Engine::InProject("Tests/session/players/season"), folder,
                              std::filesystem::copy_options::recursive);
        ManualClock clock(DateTime(day, DateTimeKind::Utc));
        HeadlessClient client(clock);
        client.SignInOffline(folder);
        EXPECT_GT(client.sim->Resources()->Chips()->Current(), 8000);
        EXPECT_GT(client.sim->Stats()->Stats().Count(), 5u);
        return client.sim->Resources()->At(HardCodedProtoIDs::Resources::Diamonds)->Current();
    };
    EXPECT_EQ(diamondsOn({2026, 1, 6}), 22);
    EXPECT_EQ(diamondsOn({2027, 1, 6}), 22);
}

// If an older version of the game can't read a save, it renames the file and starts over with a new player.
TEST(OldSavesTest, AreRestoredAfterAnOlderGameMovedThemAway) {
    const std::string newState = ReadTextFile(NewPlayer("Bo") + cState), folder = NewPlayer("Ann");
    std::filesystem::rename(folder + cState, folder + "/offline_files/unreadable_game_state_1.txt");
    Engine::WriteFileWhole(folder + cState, newState);
    EXPECT_EQ(PlayAs(folder, "Cy"), "Ann");
    EXPECT_EQ(PlayAs(folder, "Cy"), "Cy");
}

TEST(OldSavesTest, ResetTheSeasonPassIfTheyAreUnreadable) {
    const DeferredClient::Testing::LogWatch log;
    const std::string folder = NewPlayer("Ann");
    Engine::WriteFileWhole(folder + "/offline_files/shared_values.json",
                           R"({"zidor_pass_progress": {"CurrentBattlePassEventId": "spring"}})");
    const auto readPassData = [&] {
        ManualClock clock(DateTime({2021, 3, 4}, DateTimeKind::Utc));
        HeadlessClient client(clock);
        client.SignInOffline(folder);
        return client.Await(client.game.Sessions->Session()->GetUserZidorPassData("spring", ""));
    };
    EXPECT_NE(readPassData(), "");
    Engine::WriteFileWhole(folder + cState, "of a newer game");
    EXPECT_EQ(readPassData(), "");
}

TEST(OldSavesTest, AreSetAsideIfTheyAreDamaged) {
    const DeferredClient::Testing::LogWatch log;
    const std::string folder = NewPlayer("Ann"), state = ReadTextFile(folder + cState);
    std::string changed = state;
    changed.replace(state.size() / 2, 400, std::string(400, 'A'));
    for (const std::string& damaged : {state.substr(0, state.size() / 2), changed, std::string("no state")}) {
        Engine::WriteFileWhole(folder + cState, damaged);
        EXPECT_EQ(PlayAs(folder, "Bo"), "Player 7");
        EXPECT_EQ(PlayAs(folder, "Bo"), "Bo");
        int32_t kept = 0;
        for (const auto& file : std::filesystem::directory_iterator(folder + "/offline_files"))
            kept += ReadTextFile(file.path()) == damaged;
        EXPECT_EQ(kept, 1);
    }
}

} // namespace
} // namespace Brackwen::Client
