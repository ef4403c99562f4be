// An online round. The host runs the room and a copy of the player. The player's own simulation runs in another
// process, and receives the room's answers three daubs late.
#include "core/hashing/FNVHasher.h"
#include "game/zidor/RoomHost.h"
#include "game/zidor/RoundWorld.h"
#include "runtime/time/ManualClock.h"
#include "serialization/FreshProcess.h"
#include "serialization/SerializationUtil.h"

#include <deque>
#include <future>
#include <thread>

namespace Vintrel::Sim::ZidorSim {
namespace {

using Multiplayer::SocketConnection;

// Describes what the player's simulation and the host's copy must agree on after the round.
std::string OutcomeOf(ZidorSim& player) {
    const auto hash = [](const auto& value) {
        return Core::Hashing::HashingExt::FNVHash(Serialization::SerializationUtil::SerializeToBase64(value));
    };
    const auto result = New<EndOfGameMessage>(*player.GetEndOfGameMessageForOffline(&player));
    result->RoomData = {}; // only the host knows all players
    return Format("random numbers at {0}, cards {1}, {2} daubs, {3} places, result {4}", player.Random()->PeekCurrent(),
                  hash(player.GetZidorCards()), result->NumberOfDaubs, result->ZidorLeaderboardAwards.Count(),
                  hash(result));
}

// Applies the player's own actions immediately, and the room's news late.
class Player final : public IClient {
public:
    explicit Player(int32_t port) : _port(port) {}

    // Waits until both sides have handled all messages: the answer to this request comes after everything sent before
    // it.
    void Settle() {
        const int32_t before = _answers;
        state->Connection->Send(New<Connection::TimeCoordinationRequest>(_clock.UtcNow()));
        const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(2);
        while (_answers == before) {
            if (std::chrono::steady_clock::now() > end) throw TimeoutException("The host doesn't answer.");
            state->HandleReceived();
            std::this_thread::yield();
        }
    }
    void Connect() {
        state->CreateConnection("127.0.0.1", _port, {.cache = _world.builder->CreateMessageCache()});
        const auto hello = New<Connection::Handshake>();
        hello->SimDTO = dto;
        hello->ReconnectAttempt = state->Sim != nullptr;
        state->Connection->Send(hello);
        Settle();
    }
    void Pass(TimeSpan time) {
        _world.Pass(time);
        _clock.Advance(time);
        Settle();
    }
    void Do(const Ref<ZidorSimCommand>& command) {
        _world.Do(state->Sim, command);
        state->TrySendSimCommand(command);
    }
    void Daub(int32_t card, int32_t space) {
        Do(CommandFor<DaubSpaceCmd>(card, space));
        ++_daubs;
        if (state->Sim->CanActivatePowerup()) Do(New<ActivatePowerupCmd>());
        Settle();
        HearNews(3);
    }
    void HearNews(int32_t daubsAgo) {
        for (; !_news.empty() && _news.front().first <= _daubs - daubsAgo; _news.pop_front())
            state->HandleCommand(*_news.front().second);
    }
    bool HasToHearOfBingo() const { return !_news.empty() && _news.back().second.As<RoomCommands::CallZidor>(); }

    const Ref<ZidorSimDTO> dto = RoundWorld::NewRound(2, "paris");

private:
    void HandleData(Connection&, ConnectionState& self, const Ref<ZidorSim>& sim) override { self.AttachToSim(sim); }
    void HandleData(Connection&, ConnectionState& self, const Ref<Connection::TimeCoordinationResponse>& response,
                    DateTime arrived) override {
        self.CoordinateTime(*response, arrived);
        ++_answers;
    }
    void HandleData(Connection&, ConnectionState&, const Ref<RoomCommands::Command>& command) override {
        _news.push_back({_daubs, command});
    }
    void HandleConnectionError(Connection&, ConnectionState&, Connection::Error) override {}
    void HandleDisconnect(Connection&, ConnectionState& self, Connection::DisconnectType) override {
        self.Connection = nullptr;
    }

    const int32_t _port;
    RoundWorld _world;
    ManualClock _clock{DateTime({2021, 3, 4}, DateTimeKind::Utc)};
    std::deque<std::pair<int32_t, Ref<RoomCommands::Command>>> _news; // each with the value of `_daubs` when it arrived
    int32_t _daubs = 0, _answers = 0;

public:
    const Ref<ConnectionState> state = New<ConnectionState>(static_cast<IClient&>(*this), _clock);
};

TEST(OnlineRoundTest, ComesOutAlikeOnBothSides) {
    const ManualClock clock;
    RoomHost host(GameContentFolder().root, clock);
    host.bots = 1;
    host.hasPlayersTime = true;
    std::future<std::string> player = std::async(std::launch::async, [&] {
        return Serialization::AskFreshProcess("OnlineRoundTest.DISABLED_IsPlayedThere", std::to_string(host.Port()));
    });
    while (player.wait_for(std::chrono::microseconds(100)) != std::future_status::ready) host.Frame(TimeSpan::Zero);
    ASSERT_TRUE(host.Copy());
    EXPECT_EQ(player.get(), OutcomeOf(*host.Copy()));
    EXPECT_EQ(host.Copy()->RoomSim()->GetEndOfGameData(host.Copy().Get()).TopPlayers.size(), 2u);
}

std::string Play(Player& player) {
    player.dto->Powerups.assign(6, GameContent<ProtoPowerup>("power_ups.surprise")); // each turns into another powerup
    player.Connect();
    const Ref<ZidorSim> mine = player.state->Sim;
    player.Do(New<JoinRoomCmd>());
    player.Settle();
    player.HearNews(0);
    EXPECT_TRUE(mine->RoomSim()->HasRoundStart());

    int32_t reconnects = 0;
    for (int32_t ball = 0; ball < mine->RoomSim()->TotalBallCount() && !mine->RoomSim()->IsRoundOver(); ++ball) {
        const ZidorRoomSim& room = *mine->RoomSim();
        player.Pass(room.GetElapsedTime(room.GetBallCallTime(ball), room.CommandTime()) + cTenth);
        const int32_t number = room.Balls()[static_cast<size_t>(ball)];
        for (const Ref<ZidorCardData>& card : mine->GetZidorCards())
            if (const Ref<SpaceData> space = card->GetSpaceByNumber(number); space && !space->IsDaubed())
                player.Daub(card->CardIndex(), space->Index());
        if (reconnects == 2 || !player.HasToHearOfBingo()) continue;
        ++reconnects; // the connection breaks
        player.state->Connection->EndConnection();
        player.Connect();
        EXPECT_EQ(player.state->Sim, mine);
        EXPECT_EQ(player.state->RoomSim, mine->RoomSim());
    }
    player.Settle();
    player.HearNews(0);
    EXPECT_GT(reconnects, 0);
    EXPECT_GT(mine->PowerupManager()->CurrentPowerupIndex(), 2);
    return OutcomeOf(*mine);
}

TEST(OnlineRoundTest, DISABLED_IsPlayedThere) {
    Serialization::AnswerParent([](const std::string& port) {
        Player player(std::stoi(port));
        return Play(player);
    });
}

Ref<SocketConnection> ConnectTo(const RoomHost& host) {
    const auto line = New<SocketConnection>(
        Multiplayer::TcpSocket::Connect("127.0.0.1", host.Port()), [](SocketConnection&, const Value&) {},
        Multiplayer::SocketConnectionOptions{.cache = host.Builder().CreateMessageCache()});
    line->Start();
    return line;
}

bool IsClosed(SocketConnection& line) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(2);
    while (line.Connected() && std::chrono::steady_clock::now() < end) std::this_thread::yield();
    return !line.Connected();
}

TEST(OnlineRoundTest, NobodyFillsTheMemoryOfTheHost) {
    const ManualClock clock;
    RoomHost host(GameContentFolder().root, clock);
    const auto stranger = ConnectTo(host);
    constexpr uint8_t cLongMessage[] = {0, 0, 0, 3}; // announces a message of 50 MB
    stranger->Socket()->Send(cLongMessage);
    host.Frame(TimeSpan::Zero);
    EXPECT_TRUE(IsClosed(*stranger));
}

// The host must close unused connections, because each takes a thread and a file descriptor.
TEST(OnlineRoundTest, OnlyPlayersKeepTheirLines) {
    ManualClock clock;
    RoomHost host(GameContentFolder().root, clock);
    host.fromMatchmaking = [](const Connection::Handshake&) { return RoundWorld::NewRound(2, "paris"); };
    const auto player = ConnectTo(host), stranger = ConnectTo(host);
    host.Frame(TimeSpan::Zero);
    clock.Advance(TimeSpan::FromSeconds(4)); // the player's network is slow
    player->Send(New<Connection::Handshake>());
    while (host.Seats().Count() == 0) host.Frame(TimeSpan::Zero);
    EXPECT_TRUE(stranger->Connected());
    clock.Advance(TimeSpan::FromSeconds(2));
    host.Frame(TimeSpan::Zero);
    EXPECT_TRUE(IsClosed(*stranger));

    std::vector<Ref<SocketConnection>> crowd;
    for (int32_t each = 0; each < 60; ++each) {
        crowd.push_back(ConnectTo(host));
        host.Frame(TimeSpan::Zero);
    }
    EXPECT_TRUE(IsClosed(*crowd.front()));
    EXPECT_TRUE(crowd.back()->Connected());
    EXPECT_TRUE(player->Connected());
}

} // namespace
} // namespace Vintrel::Sim::ZidorSim
