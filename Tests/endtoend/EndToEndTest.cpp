// The promise of the whole system, between two processes: a client plays in memory, frame by frame; a server repeats
// each batch of commands on what it has stored; and they never differ by a single byte.
//
// The server runs optimised, the client with the sanitizers. town/Town.h tells what they play.
#include "content/compiler/ProtoIDGen.h"
#include "core/random/LCGRandom.h"
#include "endtoend/ServerProcess.h"
#include "endtoend/town/TownClient.h"
#include "runtime/io/Base64.h"
#include "runtime/io/Files.h"
#include "serialization/SerializationUtil.h"
#include "serialization/registration/RegisterTypes.h"
#include "serialization/tree/ITypeValue.h"
#include "simulation/commands/SyncSimUpdateCmd.h"

#include <gmock/gmock.h>

#include <filesystem>

namespace EndToEnd {
namespace {

using testing::HasSubstr;
using testing::ThrowsMessage;
using namespace Serialization;
using SerializationUtil::SerializeToBase64;

std::optional<std::string> ReadShippedFile(std::string_view name) {
    const auto path = std::filesystem::path(__FILE__).parent_path() / "../../Source/serialization/data" / name;
    if (!FileExists(path)) return {};
    return ReadTextFile(path);
}

// Makes a player's choices. What they are doesn't matter, but that a seed makes the same ones each time.
class Player {
public:
    explicit Player(int64_t seed) : _luck(seed) {}

    void Do(TownClient& client) {
        for (int32_t frames = _luck.Range(0, 40); frames > 0; --frames) client.Frame();
        while (!client.Execute(ChooseCommand(client))) client.Frame();
    }
    int32_t ChooseBatchSize() { return _luck.Range(1, 20); }

private:
    Ref<TownCmd> ChooseCommand(TownClient& client) {
        const int32_t choice = _luck.Range(1, 10);
        if (choice <= 3) return New<HireCmd>(AnyOf<ProtoTrade>(client, "trades"));
        if (choice == 4) return New<DrawPrizeCmd>();
        if (choice == 5) return New<TreatCmd>(_luck.Range(1, 50));
        const auto& workers = client.game.store->Load<Town>()->Workers;
        _selected = std::next(workers.begin(), _luck.Range(1, workers.Count()) - 1)->second;
        if (choice <= 7 && workers.Count() > 3) return New<DismissCmd>(_selected);
        return New<SendOutCmd>(_selected, TimeSpan::FromMilliseconds(_luck.Range(1, 900)));
    }
    template<class T> ProtoRef<T> AnyOf(TownClient& client, const char* category) {
        const auto all = client.game.content->GetByID<ProtoCollection<T>>(ProtoIDGen::FromPath(category))->Values();
        return all[static_cast<size_t>(_luck.Range(1, static_cast<int32_t>(all.size())) - 1)];
    }

    LCGRandom _luck;
    Ref<Worker> _selected; // whom the screen shows, also when he has left the game
};

// One player, his client, and the server. Raises what the server refuses, and any difference between the two states.
class Match {
public:
    explicit Match(int64_t seed) : _player(seed) {
        _client->game.SettleNewTown(seed);
        _server.Ask({{"types", JsonValue::Parse(ReadShippedFile("serialization.json").value())},
                     {"content", EncodeBase64(_content)},
                     {"state", StateOfClient()}});
    }

    std::function<void(TownClient&)> beforeEachCommand = [](TownClient&) {};

    // In batches, each of which the server repeats.
    void PlayUntil(int32_t commands) {
        while (_done < commands) PlayBatch();
    }
    void PatchContent(std::string json) {
        _patch = std::move(json);
        _client->game.PatchContent(_patch);
        _server.Ask({{"patch", _patch}});
    }
    // The player comes back with what the server has.
    void RestartClient() {
        _client = std::make_unique<TownClient>(_clock, _content);
        _client->game.PatchContent(_patch);
        _client->game.store->SetPersistencyData(_state, true);
    }

private:
    void PlayBatch() {
        for (int32_t left = _player.ChooseBatchSize(); left > 0; --left, ++_done) {
            beforeEachCommand(*_client);
            _player.Do(*_client);
        }
        _state = _server.Ask({{"commands", _client->TakeBatch()}});
        if (_state != StateOfClient())
            throw Exception(Format("The states differ after {0} commands: {1}", _done, FindDifference()));
    }

    std::string StateOfClient() const { return _client->game.store->RetrievePersistencyData(); }
    std::string FindDifference() const {
        TownGame server(_clock, _content, LoadType::Direct);
        server.store->SetPersistencyData(_state, true);
        SerializationContext context;
        const auto read = [&](const TownGame& game) {
            Reader reader(context, DecodeBase64(SerializeToBase64(game.store->Load<Town>())));
            return ValueTree::Read(reader);
        };
        const auto report = read(_client->game)->FindDifferences(*read(server));
        return report ? report->ToString()
                      : "the towns are alike, but not the chronicles, or what leads into the towns";
    }

    ManualClock _clock{DateTime({2021, 3, 4}, DateTimeKind::Utc)};
    const std::vector<uint8_t> _content = ContentCompiler().Compile()->SaveToBinary();
    std::unique_ptr<TownClient> _client = std::make_unique<TownClient>(_clock, _content);
    ServerProcess _server;
    Player _player;
    int32_t _done = 0;
    std::string _state, _patch = "{}"; // what the server has
};

class EndToEndTest : public testing::TestWithParam<int64_t> {};
INSTANTIATE_TEST_SUITE_P(Seeds, EndToEndTest, testing::Values(1, 2, 3, 4));

TEST_P(EndToEndTest, ClientAndServerComeToTheSameState) {
    Match match(GetParam());
    match.PlayUntil(150);
    match.PatchContent(R"({
        "trades": {
            "baker": {"price": 15, "wage": "Helpers * 0.3"},
            "singer": {"price": 1, "wage": "7", "apprentice": "trades.singer"}
        },
        "prizes": {
            "singer": {"weight": 9, "winner": "trades.singer"},
            "purse": {"weight": 6, "coins": 90}
        }
    })");
    match.PlayUntil(250);
    match.RestartClient();
    match.PlayUntil(350);
    match.PatchContent(R"({"trades": {"helper": {"price": 4, "wage": "2"}}})"); // the singers lose their trade
    match.PlayUntil(500);
}

// Puts the newest worker where somebody moved out.
void ReusePlace(Town& town) {
    Dictionary<int32_t, Ref<Worker>> others = std::exchange(town.Workers, {});
    const auto newest = std::next(others.begin(), others.Count() - 1);
    town.Workers.Add(newest->first, newest->second);
    for (const auto& [house, worker] : others) town.Workers.TryAdd(house, worker);
}

TEST(EndToEndTest, ShowsWhatDiffers) {
    const struct {
        const char* shows;
        std::function<void(TownClient& client, Town& town)> spoil;
    } cCases[] = {
        {"Before", [](TownClient&, Town& town) { town.Process([&] { town.Random()->Long(); }); }},
        {"Before", [](TownClient&, Town& town) { town.Coins()->Credit(1); }},
        {"differ", [](TownClient&, Town& town) { ReusePlace(town); }},
        {"differ",
         [](TownClient& client, Town&) {
             std::erase_if(client.done,
                           [](const auto& each) { return each->Command().template As<SyncSimUpdateCmd>(); });
         }},
    };
    for (const auto& [shows, spoil] : cCases) {
        Match match(1);
        match.PlayUntil(50);
        match.beforeEachCommand = [&](TownClient& client) { spoil(client, *client.game.store->Load<Town>()); };
        EXPECT_THAT([&] { match.PlayUntil(150); }, ThrowsMessage<Exception>(HasSubstr(shows)));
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
