// Simulates two hundred players at the same time. Some of their calls are damaged, repeated or out of order. No player
// may lose progress, or receive another player's progress.
//
//     QZ_LOAD_SECONDS=60 ./qz_server_tests --gtest_filter='ServerLoadTest.*'
#include "core/random/LCGRandom.h"
#include "game/loot/LootCommands.h"
#include "game/player/Player.h"
#include "game/resources/ResourceInventory.h"
#include "server/GameClient.h"
#include "server/GameService.h"

#include <gmock/gmock.h>

#include <future>
#include <malloc.h>

namespace Brackwen::Server {
namespace {

using std::chrono::steady_clock;
using testing::HasSubstr;

constexpr int32_t cThreads = 8, cPlayersOfThread = 25;

struct LoadedPlayer {
    std::string id, state;
    int32_t chips = 0;
    std::string lastBatch;
};

// The players of one thread, who take turns. Stores their states, as a service does.
class Crowd {
public:
    explicit Crowd(int32_t number) : _random(New<Core::LCGRandom>(number + 1)) {
        for (int32_t i = 0; i < cPlayersOfThread; ++i)
            _players.push_back({.id = std::to_string(1000 * (number + 1) + i)});
        CreatePlayer(_players.front());
        _client.emplace(_players.front().state);
    }

    void PlayUntil(steady_clock::time_point end) {
        static constexpr void (Crowd::*cTurns[])(LoadedPlayer&) = {
            &Crowd::Play,   &Crowd::Play,        &Crowd::Play,           &Crowd::SendInWrongOrder,
            &Crowd::Repeat, &Crowd::SendGarbage, &Crowd::StartNewSession};
        while (steady_clock::now() < end) {
            LoadedPlayer& player = _players[RandomBelow(_players.size())];
            if (player.state.empty()) CreatePlayer(player);
            (this->*cTurns[RandomBelow(std::size(cTurns))])(player);
        }
    }

    void ExpectThatNothingIsLost() {
        for (const LoadedPlayer& player : _players) {
            if (player.state.empty()) continue;
            const JsonValue facts = GameService::Call("GetConflictData", {player.state})["data"];
            EXPECT_EQ(std::to_string(facts["qzid"].As<int64_t>()), player.id);
            EXPECT_EQ(facts["chips"], player.chips) << player.id;
        }
    }

private:
    size_t RandomBelow(size_t end) { return static_cast<size_t>(_random->Int()) % end; }

    static void CreatePlayer(LoadedPlayer& player) {
        player.state = CallOrThrow("CreateNewPlayerSaveData", {"FF", player.id, ""})["data"].As<std::string>();
        StartSession(player);
        player.chips =
            static_cast<int32_t>(GameService::Call("GetConflictData", {player.state})["data"]["chips"].As<int64_t>());
    }
    static void StartSession(LoadedPlayer& player) {
        player.state = CallOrThrow("StartSession", {player.id, player.state, "", ""})["data"].As<std::string>();
    }
    void StartNewSession(LoadedPlayer& player) { StartSession(player); }

    static JsonValue CallOrThrow(const char* entry, const std::vector<std::string>& texts) {
        JsonValue answer = GameService::Call(entry, texts);
        if (!answer["error"].IsNull()) throw InvalidOperationException(answer["error"].As<std::string>());
        return answer;
    }

    std::string MakeBatch(LoadedPlayer& player) {
        for (size_t commands = 1 + RandomBelow(3); commands > 0; --commands) {
            _client->Do(New<IncreaseChipsCmd>(1000));
            player.chips += 1000;
        }
        return player.lastBatch = _client->TakeBatch();
    }
    void Send(LoadedPlayer& player, const std::string& batch) {
        player.state = CallOrThrow("RunSimCommands", {player.state, batch, ""})["data"].As<std::string>();
    }
    static void ExpectRefusal(const LoadedPlayer& player, const std::string& batch) {
        const JsonValue answer = GameService::Call("RunSimCommands", {player.state, batch, ""});
        EXPECT_THAT(answer["error"].ToJson(), HasSubstr("simulation state hashes do not match"));
    }

    void Play(LoadedPlayer& player) {
        _client->Load(player.state);
        EXPECT_EQ(std::to_string(_client->Sim().Player()->QzID()), player.id);
        EXPECT_EQ(_client->Sim().Resources()->Chips()->Current(), player.chips);
        Send(player, MakeBatch(player));
    }
    void SendInWrongOrder(LoadedPlayer& player) {
        _client->Load(player.state);
        const std::string first = MakeBatch(player), second = MakeBatch(player);
        ExpectRefusal(player, second);
        Send(player, first);
        Send(player, second);
    }
    void Repeat(LoadedPlayer& player) {
        if (!player.lastBatch.empty()) ExpectRefusal(player, player.lastBatch);
    }

    std::string Damaged(std::string text) {
        for (size_t letters = 1 + RandomBelow(5); letters > 0; --letters)
            text[RandomBelow(text.size())] = static_cast<char>(' ' + RandomBelow(95));
        return RandomBelow(4) == 0 ? text.substr(0, RandomBelow(text.size())) : text;
    }
    void SendGarbage(LoadedPlayer& player) {
        _client->Load(player.state);
        _client->Do(New<IncreaseChipsCmd>(1000));
        const std::string batch = _client->TakeBatch(), state = Damaged(player.state);
        const std::string page = Damaged(R"({"Currencies": {"stamina": 5}, "Player Level": {"New Level": 3}})");
        const std::pair<const char*, std::vector<std::string>> cCalls[] = {
            {"RunSimCommands", {player.state, Damaged(batch), ""}},
            {"RunSimCommands", {state, batch, ""}},
            {"StartSession", {player.id, state, Damaged(R"({"dynamic_hash": "", "country": "LV"})"), ""}},
            {"UpdateSessionData", {player.state, Damaged(R"({"group": {"type": "guild"}})")}},
            {"DuplicateSimulation", {state, player.state}},
            {"GetPlayerAdminDataDefinition", {state}},
            {"ProcessPlayerAdminDataInteraction", {player.state, page, R"({"qzid": "5"})"}},
            {"ExecuteSharedStateOperation", {Damaged(batch), "", ""}},
        };
        const auto& [entry, texts] = cCalls[RandomBelow(std::size(cCalls))];
        GameService::Call(entry, texts); // throws unless the answer is a JSON object
    }

    const Ref<Core::LCGRandom> _random;
    std::vector<LoadedPlayer> _players;
    std::optional<GameClient> _client;
};

// Returns the number of allocated bytes. With sanitizers, the number never changes, because they replace the allocator.
// They detect leaks themselves.
size_t AllocatedBytes() {
    const auto info = ::mallinfo2();
    return info.uordblks + info.hblkhd;
}

TEST(ServerLoadTest, PlayersKeepTheirProgress) {
    const char* const chosen = std::getenv("QZ_LOAD_SECONDS");
    const std::chrono::seconds duration(chosen ? std::stoi(chosen) : 3);
    GameService service;
    std::vector<std::unique_ptr<Crowd>> crowds(cThreads);
    const auto onEachThread = [&](const std::function<void(int32_t)>& work) {
        std::vector<std::future<void>> threads;
        for (int32_t thread = 0; thread < cThreads; ++thread)
            threads.push_back(std::async(std::launch::async, work, thread));
        for (std::future<void>& thread : threads) thread.get();
    };
    const auto play = [&](std::chrono::milliseconds time) {
        const auto end = steady_clock::now() + time;
        onEachThread([&](int32_t thread) { crowds[static_cast<size_t>(thread)]->PlayUntil(end); });
    };
    onEachThread([&](int32_t thread) { crowds[static_cast<size_t>(thread)] = std::make_unique<Crowd>(thread); });
    play(duration / 3);
    const size_t bytesAtFirst = AllocatedBytes();
    play(duration * 2 / 3);
    EXPECT_LE(AllocatedBytes(), bytesAtFirst + bytesAtFirst / 10);
    for (const auto& crowd : crowds) crowd->ExpectThatNothingIsLost();
}

} // namespace
} // namespace Brackwen::Server
