// The game over real HTTP: the client signs in at a server of this process, and plays.
#include "client/frame/ClientFixtures.h"
#include "client/session/HeadlessClient.h"
#include "client/session/SessionEvents.h"
#include "client/session/online/OnlineSession.h"
#include "engine/LoopbackServer.h"
#include "game/loyalty/Loyalty.h"
#include "game/player/Player.h"
#include "game/player/PlayerCommands.h"
#include "game/resources/ResourceInventory.h"
#include "game/rewards/DailyRewards.h"
#include "runtime/text/Parse.h"
#include "runtime/time/ManualClock.h"
#include "simulation/persistency/StateDifference.h"

#include <mutex>

namespace Brackwen::Client {
namespace {

using namespace Sim;
using Engine::Testing::LoopbackServer;
using testing::ElementsAre;
using testing::HasSubstr;
using Testing::HeadlessClient;

std::string Unescape(std::string_view text) {
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i)
        if (text[i] == '%')
            plain +=
                static_cast<char>(std::stoi(std::string(text.substr(std::exchange(i, i + 2) + 1, 2)), nullptr, 16));
        else
            plain += text[i];
    return plain;
}

// Does what the service around the game's server does: it keeps the player, and talks to the client.
class GameService {
public:
    explicit GameService(IClock& clock) : _clock(clock), _host(clock) {}

    std::string Url() const { return _http.Url(); }
    std::string State() {
        const std::lock_guard lock(_mutex);
        return _state;
    }
    void SetState(std::string state) {
        const std::lock_guard lock(_mutex);
        _state = std::move(state);
    }
    std::vector<std::string> Received() { // the batches
        const std::lock_guard lock(_mutex);
        return _received;
    }
    std::atomic<int32_t> HangUps = 0; // so many answers don't come
    std::string Headers;              // with each

private:
    std::string Reply(const LoopbackServer::Request& request) {
        const std::lock_guard lock(_mutex);
        Dictionary<std::string, std::string> form;
        for (const std::string_view field : Split(request.Content, '&')) {
            const size_t end = std::min(field.find('='), field.size());
            form[std::string(field.substr(0, end))] = Unescape(field.substr(std::min(end + 1, field.size())));
        }
        const std::string path(Split(request.Line, ' ')[1]);
        const std::string content =
            path == "/now" ? std::to_string(_clock.UtcNow().Ticks()) : JsonValue(Answer(path, form)).ToJson();
        return HangUps > 0 && HangUps-- > 0 ? "" : LoopbackServer::Answer(200, content, "Qz-Version: 5\r\n" + Headers);
    }

    JsonObject Answer(const std::string& path, const Dictionary<std::string, std::string>& form) {
        if (path == "/game/create_session") return CreateSession(form);
        _received.push_back(path + " " + form.At("batch_id"));
        if (form.At("batch_id") == _lastBatch) return {};
        const SimResult result(_host.RunSimCommands(_state, form.At("commands"), Fetched(form)));
        if (!result.Success()) return {{"error", result.ErrorOrFailure()}};
        _state = result.Data.As<std::string>();
        _lastBatch = form.At("batch_id");
        return result.ResponseMap;
    }
    static std::string Fetched(const Dictionary<std::string, std::string>& form) {
        const std::string* fetch = form.Find("fetch");
        return fetch ? R"({"fetch": )" + *fetch + "}" : "";
    }
    JsonObject CreateSession(const Dictionary<std::string, std::string>& form) {
        if (_state.empty()) {
            const std::vector<uint8_t> content = Testing::GameFiles().LoadStreamingAssetBytes("protoData_app.bytes");
            _host.Start(JsonObject{{"enable_debug_session", true}}, content, "1a2b");
            _state = SimResult(_host.CreateNewPlayerSaveData("FF", "7", "{}")).Data.As<std::string>();
        }
        const JsonValue data = JsonObject{{"time_coord", JsonValue::Parse(form.At("time_coord"))}};
        _state = SimResult(_host.StartSession("7", _state, data.ToJson(), "")).Data.As<std::string>();
        _lastBatch.clear();
        return {{"session_token", "token"}, {"sid", "sid"}, {"game_state", _state}, {"enable_debug_session", true}};
    }

    IClock& _clock;
    std::mutex _mutex;
    Server::ServerHost _host;
    std::string _state, _lastBatch;
    std::vector<std::string> _received;
    const LoopbackServer _http{[this](const LoopbackServer::Request& request) { return Reply(request); }};
};

struct OnlinePlayTest : testing::Test {
    ManualClock clock{DateTime({2021, 3, 4}, DateTimeKind::Utc)}; // both sides stand still between commands
    GameService service{clock};
    HeadlessClient client{clock, true};

    OnlinePlayTest() { SignIn(); }

    void SignIn() {
        const SynchronizationContext::Scope scope(client.main);
        auto config = New<Config::QzConfig>(JsonObject{{"appUrl", service.Url()}, {"client", "test"}});
        client.Play(client.Await(CreateOnlineSession(
            {.Clock = clock,
             .Http = New<Engine::HttpClient>(),
             .Config = config,
             .AuthData = {"access", 7},
             .Preferences = New<Engine::Preferences>(testing::TempDir() + "online.json", clock, client.main),
             .Content = client.game.Content,
             .Store = client.game.Shared.Store,
             .Presentation = client.game.Presentation})));
    }
    void Flush() {
        const SynchronizationContext::Scope scope(client.main);
        client.Await(client.game.Batch->FlushPendingBatchAsync());
    }
    bool Rename(std::string name) {
        auto command = New<SetPlayerNameCmd>();
        command->Name = std::move(name);
        return client.Do(command);
    }
    std::string Difference() {
        const auto shared = [](const std::string& state) {
            return LazyPersistencyStore::FilterEncodedPersistencyData(
                state, PersistenceFlags::None, PersistenceFlags::SessionData | PersistenceFlags::Unsynchronized);
        };
        return FindDifference(shared(client.game.Shared.Store->RetrievePersistencyData()), shared(service.State()));
    }
};

TEST_F(OnlinePlayTest, ComesToTheServersState) {
    EXPECT_TRUE(Rename("Ann"));
    EXPECT_TRUE(client.Do(New<EnableDailyRewardsCmd>()));
    EXPECT_TRUE(client.Do(New<ClaimDailyRewardCmd>()));
    EXPECT_THAT(service.Received(), ElementsAre());
    EXPECT_TRUE(client.Do(New<FetchCorvathPlayerStateCmd>()));
    EXPECT_THAT(service.Received(), ElementsAre("/game/simulate 0", "/game/simulate/server 1"));
    EXPECT_EQ(Difference(), "");
}

TEST_F(OnlinePlayTest, IsHeardOnceHoweverOftenItIsSent) {
    DeferredClient::Testing::LogWatch log;
    Rename("Ann");
    service.HangUps = 1;
    const Task<> sent = client.game.Batch->FlushPendingBatchAsync();
    for (; !sent.HasEnded(); client.Frame()) clock.Advance(TimeSpan::FromMilliseconds(1));
    Rename("Bo");
    Flush();
    EXPECT_THAT(service.Received(), ElementsAre("/game/simulate 0", "/game/simulate 0", "/game/simulate 1"));
    EXPECT_EQ(Difference(), "");
}

TEST_F(OnlinePlayTest, StartsAnewFromTheServersStateWhenItIsAnother) {
    const std::string gift = service.State();
    Rename("Ann");
    client.Do(New<EnableDailyRewardsCmd>());
    client.Do(New<ClaimDailyRewardCmd>());
    Flush();
    service.SetState(gift); // without the chips
    Rename("Bo");
    const SynchronizationContext::Scope scope(client.main);
    const Task<> sent = client.game.Batch->FlushPendingBatchAsync();
    while (!sent.HasEnded()) client.Frame();
    EXPECT_THROW(sent.ThrowUnlessSucceeded(), OutOfSyncException);
    EXPECT_THAT(MessageOf(sent.Failure()), HasSubstr("failed_cmd_batch"));
    EXPECT_THAT(service.Received(), ElementsAre("/game/simulate 0", "/game/simulate 1"));
}

TEST_F(OnlinePlayTest, HearsWhatElseTheServerWants) {
    int32_t resets = 0;
    Subscriber subscriber;
    subscriber.SubscribeGlobal(client.game.Presentation, [&](const SessionResetRequestEvent&) { ++resets; });
    service.Headers = "Qz-Version-Reset: 1\r\n";
    Rename("Ann");
    Flush();
    EXPECT_EQ(resets, 1);
}

} // namespace
} // namespace Brackwen::Client
