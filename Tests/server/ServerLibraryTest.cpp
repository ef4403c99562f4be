// Tests the server as its users see it: as a shared library whose functions only take and return strings.
#include "content/compiler/ProtoIDGen.h"
#include "game/loot/LootCommands.h"
#include "game/loyalty/Loyalty.h"
#include "game/player/SocialMediaData.h"
#include "game/powerups/GlobalPowerups.h"
#include "runtime/io/Base64.h"
#include "server/EntryPoints.h"
#include "server/GameClient.h"
#include "server/GameContent.h"
#include "server/GameService.h"

#include <dlfcn.h>
#include <gmock/gmock.h>
#include <iostream>
#include <thread>

namespace Brackwen::Server {
namespace {

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

std::string ErrorOf(const JsonValue& answer) {
    return answer["error"].IsNull() ? "none" : answer["error"].As<std::string>();
}

// A fixture with a service and the client of one player.
struct ServerLibraryTest : testing::Test {
    GameService service{{{"collect_state", "data"}}};
    GameClient client{StartPlayer("42")};

    std::string StartPlayer(const std::string& player) {
        service.Create(player);
        EXPECT_EQ(ErrorOf(service.StartSession(player)), "none");
        return service.StateOf(player);
    }
    // Executes commands on the client, and checks that the server reaches the same state.
    void Play(int32_t commands) {
        for (; commands > 0; --commands) client.Do(New<IncreaseChipsCmd>(1000));
        SendAndCompare();
    }
    void SendAndCompare() {
        const JsonValue answer = service.Send("42", client.TakeBatch());
        ASSERT_EQ(ErrorOf(answer), "none");
        const JsonArray& states = answer["response"]["state_data"].As<JsonArray>();
        EXPECT_EQ(states[states.Count() - 1], client.State());
    }
    int64_t ChipsOf(const std::string& player) {
        return service.Call("GetConflictData", {service.StateOf(player)})["data"]["chips"].As<int64_t>();
    }
};

TEST_F(ServerLibraryTest, ReturnsAJsonObjectForAnyInput) {
    EXPECT_EQ(service.Call("Init", {"[]", "{}"}).ToJson(),
              R"({"error_code":null,"error":"Failed to deserialize 'configJson into a Dictionary","failure":null,)"
              R"("data":null,"actions":null,"dependent_action":null,"response":null,"error_hash":"7AEC2E83"})");
    EXPECT_EQ(service.Call("Init", {"{", "{}"})["error_hash"], "7AEC2E83");
    EXPECT_EQ(service.Call("SetPvPMatches", {"", ""})["error_hash"], "D08FD35D");

    const struct {
        const char* name;
        size_t texts;
    } cEntries[] = {
#define ENTRY(NAME, COUNT) {#NAME, COUNT},
        QZ_SERVER_ENTRY_POINTS(ENTRY) QZ_SERVER_UNUSED_ENTRY_POINTS(ENTRY)
#undef ENTRY
    };
    for (const std::string garbage : {"", "{}", "[1]", "null", "{\"ids\": 5}", "AAAA", "\xFF\x01{", "-1"})
        for (const auto& [name, texts] : cEntries)
            EXPECT_FALSE(service.Call(name, std::vector(texts, garbage)).As<JsonObject>().IsEmpty()) << name;
    Play(1);
}

TEST_F(ServerLibraryTest, AnswersCallsWhileTheProcessExits) {
    const auto end = [] {
        std::ios::sync_with_stdio(false);
        std::clog << "All is stored."; // stays in the service's stream buffer until the process exits
        std::atexit([] {
            const auto create = reinterpret_cast<char* (*)(const char*, const char*, const char*)>(
                ::dlsym(::dlopen("./libqz_server.so", RTLD_NOW), "CreateNewPlayerSaveData"));
            std::free(create("FF", "1", "{}")); // runs after this thread's thread_local variables were destroyed
            static std::atomic<bool> sIsWorking = false;
            std::thread([create] {
                for (;; sIsWorking = true) std::free(create("FF", "1", "{}"));
            }).detach();
            while (!sIsWorking) std::this_thread::yield();
        });
        std::exit(0);
    };
    EXPECT_EXIT(end(), testing::ExitedWithCode(0), "All is stored.");
}

TEST_F(ServerLibraryTest, AnswersCallsInForkedProcesses) {
    const auto call =
        reinterpret_cast<char* (*)(const char*)>(::dlsym(::dlopen("./libqz_server.so", RTLD_NOW), "GetConflictData"));
    const std::string state = service.StateOf("42");
    std::vector<char*> answers;
    answers.reserve(1'000'000); // while the process is forked, the thread may only allocate memory in the library
    std::atomic<bool> isOver = false;
    std::thread other([&] {
        while (!isOver) answers.push_back(call(state.c_str()));
    });
    const auto callAndExit = [&] {
        ::alarm(60); // ends the process if the call doesn't return
        call(state.c_str());
        std::_Exit(0);
    };
    for (int32_t forks = 0; forks < 5; ++forks) EXPECT_EXIT(callAndExit(), testing::ExitedWithCode(0), "");
    isOver = true;
    other.join();
    std::ranges::for_each(answers, &std::free);
}

TEST_F(ServerLibraryTest, ReplaysThePlayersCommands) {
    const int64_t chips = ChipsOf("42");
    Play(3);
    Play(1);
    EXPECT_EQ(ChipsOf("42"), chips + 4000);

    client.Do(New<IncreaseChipsCmd>(1000));
    const std::string batch = client.TakeBatch();
    for (int32_t sent = 0; sent < 2; ++sent) service.Send("42", batch);
    EXPECT_EQ(ChipsOf("42"), chips + 5000);

    service.StartSession("42");
    client.Load(service.StateOf("42"));
    EXPECT_EQ(client.Sim().TotalSessionsPlayed, 2);
    Play(2);
    EXPECT_EQ(ChipsOf("42"), chips + 7000);
}

TEST_F(ServerLibraryTest, RefusesCommandsWithWrongHashesOrTimes) {
    client.Do(New<IncreaseChipsCmd>(1000));
    const auto good = client.unsent;
    const auto stamped = [&](TimeSpan ahead, int32_t hashBy, int32_t hashAfterBy) {
        const TimeStampedSimCommand& right = *good.at(0);
        const DateTime time = ahead == TimeSpan::Zero ? right.Time().ToDateTime() : SystemClock::Now() + ahead;
        return New<TimeStampedSimCommand>(time, right.Command(), right.StateHashBefore() + hashBy,
                                          right.StateHashAfter() + hashAfterBy);
    };
    const std::string state = service.StateOf("42");
    const struct {
        TimeSpan ahead;
        int32_t hashBy, hashAfterBy;
        const char* error;
    } cCases[] = {
        {TimeSpan::Zero, 1, 0, "Pre-command simulation state hashes do not match"},
        {TimeSpan::Zero, 0, 1, "Post-command simulation state hashes do not match"},
        {TimeSpan::FromMinutes(11), 0, 0, "Invalid command time (EXCEPTION)"},
        {TimeSpan::FromSeconds(35), 0, 0, "none"}, // only logs an error
        {TimeSpan::FromMinutes(-5), 0, 0, "none"}, // only logs a warning
    };
    for (const auto& [ahead, hashBy, hashAfterBy, error] : cCases) {
        client.unsent = {stamped(ahead, hashBy, hashAfterBy)}; // stamped now, because the previous cases took time
        EXPECT_THAT(ErrorOf(service.Call("RunSimCommands", {state, client.TakeBatch(), ""})), HasSubstr(error));
    }
    client.unsent = {stamped(TimeSpan::Zero, 1, 0)};
    EXPECT_THAT(ErrorOf(service.Send("42", client.TakeBatch())),
                StartsWith("Exception Data:\n  \"cmdIndex\": \"0\"\n"));
    client.unsent = good;
    SendAndCompare(); // the refused batches haven't changed the stored state

    const auto profile = New<CapturePlayerSocialMediaDataCmd>();
    profile->EMail = "Hush";
    client.Do(profile);
    client.unsent = {New<TimeStampedSimCommand>(client.Sim().Now(), profile, 1, 1)};
    EXPECT_THAT(ErrorOf(service.Send("42", client.TakeBatch())),
                AllOf(HasSubstr("CapturePlayerSocialMediaDataCmd"), Not(HasSubstr("Hush"))));
}

TEST_F(ServerLibraryTest, ServerFirstCommandsMustBeSentAloneWithDocuments) {
    const JsonObject fetch{{"corvath_player_loyalty", JsonObject()}, {"corvath_vip_check_end_of_status", JsonObject()}};
    const auto command = New<Meta::Commands::FetchCorvathPlayerStateCmd>();
    const auto send = [&](int32_t times) {
        for (; times > 0; --times)
            client.unsent.push_back(New<TimeStampedSimCommand>(client.Sim().Now(), command, 0, 0));
        return service.SendServerFirst("42", client.TakeBatch(), fetch);
    };
    service.documents["corvath_player_loyalty"] = 5;
    EXPECT_THAT(ErrorOf(send(2)), HasSubstr("There was a server first command in a batch of 2 sim commands"));
    EXPECT_EQ(ErrorOf(send(1)), "none");
    client.unsent = {New<TimeStampedSimCommand>(client.Sim().Now(), command, 0, 0)};
    EXPECT_THAT(ErrorOf(service.SendServerFirst("42", client.TakeBatch(), {})), HasSubstr("ValidateAdditionalData"));
}

TEST_F(ServerLibraryTest, PlayersUseTheContentOfTheirSession) {
    const auto answerOf = [&](const char* entry, std::vector<std::string> texts) { return service.Call(entry, texts); };
    const JsonObject patch{
        {"boosts", JsonObject{{"global_powerups", JsonObject{{"moon", JsonObject{{"icon", "moon"}}}}}}}};
    client.AddPatch("D", patch);
    const std::string files =
        JsonValue(JsonArray{JsonObject{{"hash", "boostsD"}, {"name", "boosts"}, {"content", patch["boosts"].ToJson()}}})
            .ToJson();
    EXPECT_EQ(ErrorOf(service.StartSession("42", {{"dynamic_hash", "D"}})), "InvalidDCCVersionException");
    EXPECT_EQ(answerOf("HasDataFor", {"S", "D"})["failure"], "S-D");
    EXPECT_EQ(ErrorOf(answerOf("AddData", {"S", "D", files, "{}"})), "none");
    EXPECT_EQ(answerOf("HasDataFor", {"S", "D"})["data"], "S-D");

    // The player receives the patch while playing, and activates a powerup that is only defined in the patch. The
    // powerup must stay active across batches and sessions.
    Play(1);
    client.UsePatch("D", [&](const std::string& batch) { return service.Send("42", batch)["response"]; });
    const auto moon = [&] {
        return client.Sim().ProtoResolver()->GetByID<ProtoGlobalPowerup>(ProtoIDGen::FromPath("global_powerups.moon"));
    };
    const auto activate = New<Meta::Commands::DEBUG_ActivateGlobalPowerupCmd>();
    activate->Powerup = moon();
    activate->Time = TimeSpan::FromHours(1);
    client.Do(activate);
    for (int32_t batches = 0; batches < 3; ++batches) Play(2);
    service.StartSession("42", {{"dynamic_hash", "D"}});
    client.Load(service.StateOf("42"));
    Play(1);
    EXPECT_TRUE(client.Sim().GlobalPowerups()->IsPowerupActive(moon()));

    answerOf("RemoveDCC", {"S", "D"});
    client.Do(New<IncreaseChipsCmd>(1000));
    const JsonValue refused = service.Send("42", client.TakeBatch());
    EXPECT_EQ(refused["error_code"], "InvalidDCCVersion");
    EXPECT_EQ(refused["data"], "S-D");
    EXPECT_EQ(refused["error_hash"], "A2092AE4");
    StartPlayer("43");
    EXPECT_EQ(answerOf("DuplicateSimulation", {service.StateOf("42"), service.StateOf("43")})["data"], "S-D");
    EXPECT_EQ(ErrorOf(service.StartSession("42")), "none");
    client.Load(service.StateOf("42"));
    Play(1);

    // When the content is updated, players in a session continue with the old content.
    const std::string compiled = EncodeBase64(CompiledContent());
    EXPECT_EQ(ErrorOf(answerOf("OnStaticDataChanged", {compiled, "S2"})), "none");
    Play(1);
    EXPECT_EQ(ErrorOf(service.Edit("42", JsonObject())), "none"); // edits by customer support don't switch the content
    Play(1);
    EXPECT_EQ(ErrorOf(answerOf("AddData", {"S", "D2", files, "{}"})), "Static data with hash S not found on server");

    // The newest content can be loaded again after it was removed.
    answerOf("RemoveDCC", {"S2", ""});
    EXPECT_EQ(ErrorOf(answerOf("OnStaticDataChanged", {compiled, "S2"})), "none");
    EXPECT_EQ(ErrorOf(service.StartSession("42")), "none");
}

TEST_F(ServerLibraryTest, CreatesNoPlayersWithoutTypeVersions) {
    const JsonValue data = JsonObject{{"app", EncodeBase64(CompiledContent())}, {"app_staticHash", "S"}};
    // The second configuration is the result of an empty serialization.json.
    for (const char* config : {"{}", R"({"versions": {"serialization": {}}})"}) {
        EXPECT_EQ(ErrorOf(service.Call("Init", {config, data.ToJson()})), "none");
        EXPECT_THAT(ErrorOf(service.Call("CreateNewPlayerSaveData", {"FF", "42", "{}"})),
                    HasSubstr("serialization.json"));
    }
}

TEST_F(ServerLibraryTest, CopiesAndReadsStoredStates) {
    Play(5);
    StartPlayer("43");
    const std::string rich = service.StateOf("42"), poor = service.StateOf("43");
    const auto idOf = [&](const JsonValue& answer) {
        return service.Call("GetConflictData", {answer["data"].As<std::string>()})["data"]["qzid"].As<int64_t>();
    };
    EXPECT_EQ(idOf(service.Call("NoOp", {rich, "?"})), 42);
    EXPECT_EQ(idOf(service.Call("SetQZID", {rich, "12345"})), 12345);
    EXPECT_EQ(idOf(service.Call("SerializationStressTest", {rich})), 42);
    EXPECT_NE(ErrorOf(service.Call("SerializationStressTestFromFile", {"/dev/null"})), "none")
        << "an empty file mustn't be accepted as a state";
    const JsonValue copy = service.Call("DuplicateSimulation", {rich, poor});
    EXPECT_EQ(idOf(copy), 43);
    EXPECT_EQ(service.Call("GetConflictData", {copy["data"].As<std::string>()})["data"]["chips"], ChipsOf("42"));
    EXPECT_EQ(service.Call("GetConflictData", {"?"})["data"]["message"],
              "Failed to deserialize conflicting Player data");
    EXPECT_EQ(service.Call("GetSimStandardFields", {rich})["data"]["chip_balance"], ChipsOf("42"));
    EXPECT_EQ(service.Call("GetSimStandardFields", {"?"})["data"]["player_state"], "?");
}

TEST_F(ServerLibraryTest, CalculatesTheBonusBankOfAPass) {
    const auto balance = [&](const char* tier) {
        return service.Call(
            "ZidorPassSharedCalculation",
            {R"({"tier1_requirement": 100, "tier1_reward": "loot.a", "percent_per_tier": "10"})", tier});
    };
    const std::pair<const char*, int32_t> cTiers[] = {{"-1", 0}, {"0", 100}, {"1", 110}, {"2", 121}, {"3", 134}};
    for (const auto& [tier, points] : cTiers) EXPECT_EQ(balance(tier)["data"]["result"], points) << tier;
    EXPECT_NE(ErrorOf(balance("-2")), "none");
    EXPECT_NE(ErrorOf(balance("2000000000")), "none");
}

} // namespace
} // namespace Brackwen::Server
