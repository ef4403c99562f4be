#include "session/offline/OfflineRemoteServer.h"
#include "client/fixtures/ClientFixtures.h"
#include "engine/device/Files.h"
#include "runtime/io/Files.h"
#include "session/offline/OfflineServerActions.h"

#include <filesystem>

namespace Brackwen::Client {
namespace {

using testing::ElementsAre;

struct OfflineRemoteServerTest : testing::Test {
    const std::string data = testing::TempDir() + "offline_server";
    const std::string folder = data + "/offline_files";

    OfflineRemoteServerTest() { std::filesystem::remove_all(data); }

    template<class F> static auto Run(OfflineRemoteServer& server, F call) {
        const auto task = server.EmulateRemotely(std::move(call));
        while (!task.HasEnded()) std::this_thread::yield();
        return task.Result();
    }
};

TEST_F(OfflineRemoteServerTest, SavesAllChangesOfACallOrNone) {
    {
        OfflineRemoteServer server(data);
        EXPECT_THROW(server.EncodedGameState(), InvalidOperationException);
        Run(server, [&] {
            server.SetEncodedGameState("one");
            server.SharedDocuments().CommitSharedValue("A", 1);
            return server.AfterSave([&] { EXPECT_EQ(ReadTextFile(folder + "/offline_game_state.txt"), "one"); }), 0;
        });
        Run(server, [&] { return server.SharedDocuments().CommitSharedValue("B", 2), 0; });
        const auto fail = [&]() -> int {
            server.SetEncodedGameState("two");
            server.SharedDocuments().CommitSharedValue("A", 3);
            server.AfterSave([] { FAIL(); });
            throw InvalidOperationException("no");
        };
        EXPECT_THROW(Run(server, fail), InvalidOperationException);
        EXPECT_EQ(Run(server, [&] { return server.EncodedGameState(); }), "one");
    }
    {
        OfflineRemoteServer next(data);
        EXPECT_EQ(Run(next, [&] { return next.EncodedGameState(); }), "one");
        EXPECT_EQ(Run(next, [&] { return next.SharedDocuments().FetchSharedValue("A"); }), 1);
        EXPECT_EQ(Run(next, [&] { return next.SharedDocuments().FetchSharedValue("B"); }), 2);
    }
    // changes.json remains if the game is killed while writing.
    Engine::WriteFileWhole(folder + "/changes.json", R"({"offline_game_state.txt": "two"})");
    OfflineRemoteServer last(data);
    EXPECT_EQ(Run(last, [&] { return last.EncodedGameState(); }), "two");
}

// A damaged file must be kept, because it is the only record of what the player has claimed.
TEST_F(OfflineRemoteServerTest, KeepsUnreadableDocuments) {
    OfflineRemoteState{"one", JsonObject{{"A", 1}}}.Save(folder);
    Engine::WriteFileWhole(folder + "/shared_values.json", R"({"A": )");
    OfflineRemoteServer server(data);
    Run(server, [&] { return server.SharedDocuments().CommitSharedValue("B", 2), 0; });
    EXPECT_EQ(Run(server, [&] { return server.EncodedGameState(); }), "one");
    std::vector<std::string> documents;
    for (const auto& file : std::filesystem::directory_iterator(folder))
        if (file.path().filename().string().starts_with("shared_values"))
            documents.push_back(ReadTextFile(file.path()));
    EXPECT_THAT(documents, testing::UnorderedElementsAre(R"({"A": )", JsonValue(JsonObject{{"B", 2}}).ToJson(true)));
}

TEST_F(OfflineRemoteServerTest, MarksItsLinesInTheLog) {
    OfflineRemoteServer server(data);
    DeferredClient::Testing::LogWatch log;
    QzLogger::DefaultLogger = New<RemoteServerLogger>(QzLogger::DefaultLogger);
    Run(server, [] { return QzLogger::LogError("Test", "from {0}", "there"), 0; });
    QzLogger::LogError("Test", "from here");
    EXPECT_THAT(log.Messages(), ElementsAre("OFFLINE REMOTE SIM: from there", "from here"));
}

TEST_F(OfflineRemoteServerTest, KeepsMessagesInTheirBox) {
    const OfflineMessages messages(data);
    messages.Add("results:7", "message1", 1);
    messages.Add("results:7", "message0", 0);
    EXPECT_EQ(messages.Count("results:7"), 2);
    EXPECT_EQ(messages.Count("results:8"), 0);
    const JsonArray all = messages.Read("results:7");
    EXPECT_EQ(all[1]["msg_id"], "message1");
    EXPECT_EQ(all[1]["data"], 1);
    EXPECT_EQ(all[1]["box_id"], "results:7");
    messages.Delete("results:7", "message0");
    EXPECT_THAT(messages.Names("results:7"), ElementsAre("message1"));
    Engine::WriteFileWhole(data + "/results/7/message0.json", "{");
    EXPECT_EQ(messages.Read("results:7").Count(), 1u);
    EXPECT_EQ(messages.Count("results:7"), 1) << "damaged messages mustn't be counted";
    EXPECT_THROW(messages.Count("..:..:home"), ArgumentException);
    EXPECT_THROW(messages.Delete("results:7", "../../x"), ArgumentException);
}

struct OfflineServerActionsTest : testing::Test {
    OfflineServerActions actions;
    std::vector<std::string> done;

    OfflineServerActionsTest() {
        for (const char* name : {"a", "b"})
            actions.Register(name, [this, name](const std::string& state, const JsonValue& parameter) {
                done.push_back(name + state + parameter.ToJson());
                return OfflineServerActions::Outcome{!parameter.IsNull(), "next",
                                                     JsonObject{{"doc", parameter}, {name, 1}},
                                                     JsonObject{{"list", JsonArray{parameter}}, {"last", name}}};
            });
    }
    SimResult Handle(std::string_view answer) const {
        SimResult result(answer);
        actions.HandleServerActions(result);
        return result;
    }
};

TEST_F(OfflineServerActionsTest, RunInOrderAndMergeTheirResults) {
    const SimResult result = Handle(R"({"data": "S", "actions": {"a": [1, 2], "unknown": [3], "b": [null]},
                                        "response": {"session_data": {"doc": 0, "old": 0}}})");
    EXPECT_TRUE(result.Success());
    EXPECT_EQ(result.Data, "S");
    EXPECT_THAT(done, ElementsAre("aS1", "aS2", "bSnull"));
    EXPECT_EQ(result.ResponseMap, JsonValue::Parse(R"({"session_data": {"doc": null, "a": 1, "b": 1, "old": 0},
                                                       "results": {"list": [1, 2, null], "last": "b"}})"));
}

TEST_F(OfflineServerActionsTest, AFailedDependentActionFailsTheAnswer) {
    EXPECT_EQ(Handle(R"({"data": "S", "dependent_action": {"name": "a", "data": 1}})").Data, "next");
    for (const char* action : {R"({"name": "unknown", "data": 1})", R"({"name": "a", "data": null})"}) {
        const SimResult result = Handle(Format(R"({{"data": "S", "dependent_action": {0}}})", action));
        EXPECT_EQ(result.Failure, "Dependent Action Failed");
    }
    EXPECT_FALSE(Handle("[]").Success());
}

} // namespace
} // namespace Brackwen::Client
