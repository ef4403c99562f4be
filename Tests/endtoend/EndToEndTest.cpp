// Tests that client and server reach the same state, byte for byte. The client plays in memory, frame by frame. The
// server, in another process, replays each batch of commands on the state that it has stored.
//
// ./test runs an optimised server and a client with sanitizers. town/Town.h describes the game.
#include "content/compiler/ProtoIDGen.h"
#include "core/random/LCGRandom.h"
#include "endtoend/ServerProcess.h"
#include "endtoend/town/TownClient.h"
#include "runtime/io/Base64.h"
#include "runtime/io/Files.h"
#include "serialization/metadata/MetadataFiles.h"
#include "serialization/registration/RegisterTypes.h"
#include "simulation/commands/SyncSimUpdateCmd.h"
#include "simulation/persistency/StateDifference.h"

#include <gmock/gmock.h>

#include <filesystem>

namespace EndToEnd {
namespace {

using testing::HasSubstr;
using testing::ThrowsMessage;
using namespace Serialization;

std::optional<std::string> ReadShippedFile(std::string_view name) {
    const auto path = std::filesystem::path(__FILE__).parent_path() / "../../Source/serialization/data" / name;
    if (!FileExists(path)) return {};
    return ReadTextFile(path);
}

// A simulated player who executes random commands. The same seed always produces the same commands.
class Player {
public:
    explicit Player(int64_t seed) : _random(seed) {}

    void ExecuteRandomCommand(TownClient& client) {
        for (int32_t frames = _random.Range(0, 40); frames > 0; --frames) client.Frame();
        while (!client.Execute(ChooseCommand(client))) client.Frame();
    }
    int32_t ChooseBatchSize() { return _random.Range(1, 20); }

private:
    Ref<TownCmd> ChooseCommand(TownClient& client) {
        const int32_t choice = _random.Range(1, 10);
        if (choice <= 3) return New<HireCmd>(PickRandomProto<ProtoTrade>(client, "trades"));
        if (choice == 4) return New<DrawPrizeCmd>();
        if (choice == 5) return New<TreatCmd>(_random.Range(1, 50));
        const auto& workers = client.game.store->Load<Town>()->Workers;
        _selected = std::next(workers.begin(), _random.Range(1, workers.Count()) - 1)->second;
        if (choice <= 7 && workers.Count() > 3) return New<DismissCmd>(_selected);
        return New<SendOutCmd>(_selected, TimeSpan::FromMilliseconds(_random.Range(1, 900)));
    }
    template<class T> ProtoRef<T> PickRandomProto(TownClient& client, const char* category) {
        const auto all = client.content->GetByID<ProtoCollection<T>>(ProtoIDGen::FromPath(category))->Values();
        return all[static_cast<size_t>(_random.Range(1, static_cast<int32_t>(all.size())) - 1)];
    }

    LCGRandom _random;
    Ref<Worker> _selected; // keeps the worker alive after it has left the town, as a screen does
};

const std::vector<uint8_t>& Content() {
    static const std::vector<uint8_t> sContent = ContentCompiler().Compile()->SaveToBinary();
    return sContent;
}

std::shared_ptr<ServerProcess> StartServer() {
    auto server = std::make_shared<ServerProcess>();
    server->Ask({{"types", JsonValue::Parse(ReadShippedFile("serialization.json").value())},
                 {"content", EncodeBase64(Content())}});
    return server;
}

// Starts the next build of the server. It receives the type metadata of this build, so that it can read the states that
// this build has stored.
std::shared_ptr<ServerProcess> StartNextBuild() {
    auto server = std::make_shared<ServerProcess>(ServerProcess::Build::Next);
    server->Ask(
        {{"types", JsonValue::Parse(SerializationUtil::CreateMetaData())}, {"content", EncodeBase64(Content())}});
    return server;
}

// A game with one player, a client and a server. Throws if the server rejects a command, or if the states differ.
class Match {
public:
    explicit Match(int64_t seed, std::shared_ptr<ServerProcess> server = StartServer())
        : _name(std::to_string(seed)), _server(std::move(server)), _player(seed) {
        _client->game.SettleNewTown(seed);
        _server->Ask({{"player", _name}, {"state", StateOfClient()}});
    }

    std::function<void(TownClient&)> beforeEachCommand = [](TownClient&) {};

    // Plays until at least `commands` commands have been executed in total. The server replays them in batches.
    void PlayUntil(int32_t commands) {
        while (_commandsDone < commands) PlayBatch();
    }
    // Applies a content patch in the middle of a batch.
    void PatchContent(std::string json) {
        _patch = std::move(json);
        _server->Ask({{"patch", _patch}});
        Play(5);
        _client->UsePatch(_patch);
        // When the server replays UsePatchCmd, it serializes its state. This assigns numbers to the objects that other
        // documents refer to, so the client must serialize its state, too.
        StateOfClient();
    }
    // Starts a new client with the latest state from the server.
    void RestartClient() {
        _client = std::make_unique<TownClient>(_clock, Content(), _patch);
        _client->game.store->SetPersistencyData(_state, true);
    }
    // Replaces the server with its next build. Its states have another format, so only their hashes are compared.
    void UpdateServer() {
        _server = StartNextBuild();
        _isUpdated = true;
        _server->Ask({{"patch", _patch}, {"player", _name}, {"state", _state}});
    }

private:
    void Play(int32_t commands) {
        for (; commands > 0; --commands, ++_commandsDone) {
            beforeEachCommand(*_client);
            _player.ExecuteRandomCommand(*_client);
        }
    }
    void PlayBatch() {
        Play(_player.ChooseBatchSize());
        _state = _server->Ask({{"player", _name}, {"commands", _client->TakeBatch()}});
        if (_isUpdated) return;
        if (const std::string client = StateOfClient(); client != _state)
            throw Exception(
                Format("The states differ after {0} commands: {1}", _commandsDone, FindDifference(client, _state)));
    }
    std::string StateOfClient() const { return _client->game.store->RetrievePersistencyData(); }

    const std::string _name;
    std::shared_ptr<ServerProcess> _server;
    bool _isUpdated = false;
    ManualClock _clock{DateTime({2021, 3, 4}, DateTimeKind::Utc)};
    std::unique_ptr<TownClient> _client = std::make_unique<TownClient>(_clock, Content());
    Player _player;
    int32_t _commandsDone = 0;
    std::string _state, _patch = "{}"; // the player's state and patch on the server
};

constexpr const char* cSingers = R"({
    "trades": {
        "baker": {"price": 15, "wage": "Helpers * 0.3"},
        "singer": {"price": 1, "wage": "7", "apprentice": "trades.singer"}
    },
    "prizes": {
        "singer": {"weight": 9, "winner": "trades.singer"},
        "purse": {"weight": 6, "coins": 90}
    }
})";
constexpr const char* cTeachers = R"({"trades": {
    "baker": {"price": 15, "wage": "2", "apprentice": "trades.helper", "teaches": 0.5},
    "smith": {"price": 25, "wage": "3", "apprentice": "trades.baker", "teaches": 0.25}
}})";

class EndToEndTest : public testing::TestWithParam<int64_t> {};
INSTANTIATE_TEST_SUITE_P(Seeds, EndToEndTest, testing::Values(1, 2, 3, 4));

TEST_P(EndToEndTest, ClientAndServerReachTheSameState) {
    Match match(GetParam());
    match.PlayUntil(150);
    match.PatchContent(cSingers);
    match.PlayUntil(250);
    match.RestartClient();
    match.PlayUntil(350);
    match.PatchContent(R"({"trades": {"helper": {"price": 4, "wage": "2"}}})"); // removes the singers' trade
    match.PlayUntil(500);
}

TEST(EndToEndTest, PlayersWithDifferentContentShareAServer) {
    const auto server = StartServer();
    Match first(11, server), second(12, server);
    first.PatchContent(cSingers);
    for (int32_t commands = 40; commands <= 160; commands += 40) {
        first.PlayUntil(commands);
        second.PlayUntil(commands);
        if (commands == 80) second.PatchContent(cTeachers);
    }
}

TEST(EndToEndTest, PlayersContinueAfterAServerUpdate) {
    Match match(21);
    match.PatchContent(cTeachers);
    match.PlayUntil(200);
    match.UpdateServer();
    match.PlayUntil(300);
}

// Moves the newest worker to the front, as if the dictionary reused the slots of removed entries.
void ReusePlace(Town& town) {
    Dictionary<int32_t, Ref<Worker>> others = std::exchange(town.Workers, {});
    const auto newest = std::next(others.begin(), others.Count() - 1);
    town.Workers.Add(newest->first, newest->second);
    for (const auto& [house, worker] : others) town.Workers.TryAdd(house, worker);
}

TEST(EndToEndTest, DifferencesBetweenClientAndServerAreReported) {
    const struct {
        const char* expectedMessage;
        std::function<void(TownClient& client, Town& town)> spoil;
    } cCases[] = {
        {"Before", [](TownClient&, Town& town) { town.Process([&] { town.Random()->Long(); }); }},
        {"Before", [](TownClient&, Town& town) { town.Coins()->Credit(1); }},
        {"differ", [](TownClient&, Town& town) { ReusePlace(town); }},
        {"differ",
         [](TownClient& client, Town&) {
             std::erase_if(client.unsentCommands,
                           [](const auto& each) { return each->Command().template As<SyncSimUpdateCmd>(); });
         }},
        {"not found", [](TownClient& client, Town&) { client.UsePatch("{}"); }},
    };
    for (const auto& [expectedMessage, spoil] : cCases) {
        Match match(1);
        match.PlayUntil(50);
        match.beforeEachCommand = [&](TownClient& client) { spoil(client, *client.game.store->Load<Town>()); };
        EXPECT_THAT([&] { match.PlayUntil(150); }, ThrowsMessage<Exception>(HasSubstr(expectedMessage)));
    }
}

} // namespace
} // namespace EndToEnd

int main(int argumentCount, char** arguments) {
    testing::InitGoogleMock(&argumentCount, arguments);
    EndToEnd::RegisterTypes();
    Qz::Serialization::TypeRegistry::SetShippedFiles(&EndToEnd::ReadShippedFile);
    Qz::Serialization::TypeRegistry::RunOnceInitialization();
    return RUN_ALL_TESTS();
}
