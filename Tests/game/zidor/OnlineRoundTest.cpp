// Tests online rounds. The host runs the room and a copy of the player's simulation. The player's own simulation runs
// in another process, and receives the room's responses three daubs late.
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

// Returns a summary of the round that must be the same for the player's simulation and the host's copy.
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

// A client that applies the player's own actions immediately and the room's commands with a delay.
class Player final : public IClient {
public:
    explicit Player(int32_t port) : _port(port) {}

    // Waits until both sides have handled all messages. The response to the time request arrives after all earlier
    // messages.
    void WaitForHost() {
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
        WaitForHost();
    }
    void AdvanceTime(TimeSpan time) {
        _world.AdvanceTime(time);
        _clock.Advance(time);
        WaitForHost();
    }
    void Do(const Ref<ZidorSimCommand>& command) {
        _world.Do(state->Sim, command);
        state->TrySendSimCommand(command);
    }
    void Daub(int32_t card, int32_t space) {
        Do(CommandFor<DaubSpaceCmd>(card, space));
        ++_daubs;
        if (state->Sim->CanActivatePowerup()) Do(New<ActivatePowerupCmd>());
        WaitForHost();
        HandleRoomCommands(3);
    }
    void HandleRoomCommands(int32_t daubsAgo) {
        for (; !_roomCommands.empty() && _roomCommands.front().first <= _daubs - daubsAgo; _roomCommands.pop_front())
            state->HandleCommand(*_roomCommands.front().second);
    }
    bool HasUnhandledBingo() const {
        return !_roomCommands.empty() && _roomCommands.back().second.As<RoomCommands::CallZidor>();
    }

    const Ref<ZidorSimDTO> dto = RoundWorld::NewRound(2, "paris");

private:
    void HandleData(Connection&, ConnectionState& connectionState, const Ref<ZidorSim>& sim) override {
        connectionState.AttachToSim(sim);
    }
    void HandleData(Connection&, ConnectionState& connectionState,
                    const Ref<Connection::TimeCoordinationResponse>& response, DateTime arrived) override {
        connectionState.CoordinateTime(*response, arrived);
        ++_answers;
    }
    void HandleData(Connection&, ConnectionState&, const Ref<RoomCommands::Command>& command) override {
        _roomCommands.push_back({_daubs, command});
    }
    void HandleConnectionError(Connection&, ConnectionState&, Connection::Error) override {}
    void HandleDisconnect(Connection&, ConnectionState& connectionState, Connection::DisconnectType) override {
        connectionState.Connection = nullptr;
    }

    const int32_t _port;
    RoundWorld _world;
    ManualClock _clock{DateTime({2021, 3, 4}, DateTimeKind::Utc)};
    // Unhandled commands from the room, each with the value of `_daubs` at its arrival.
    std::deque<std::pair<int32_t, Ref<RoomCommands::Command>>> _roomCommands;
    int32_t _daubs = 0, _answers = 0;

public:
    const Ref<ConnectionState> state = New<ConnectionState>(static_cast<IClient&>(*this), _clock);
};

TEST(OnlineRoundTest, PlayerAndHostReachTheSameOutcome) {
    const ManualClock clock;
    RoomHost host(CompiledGameContent().root, clock);
    host.bots = 1;
    host.followsPlayersTime = true;
    std::future<std::string> player = std::async(std::launch::async, [&] {
        return Serialization::AskFreshProcess("OnlineRoundTest.DISABLED_PlayerProcess", std::to_string(host.Port()));
    });
    while (player.wait_for(std::chrono::microseconds(100)) != std::future_status::ready) host.Frame(TimeSpan::Zero);
    ASSERT_TRUE(host.Copy());
    EXPECT_EQ(player.get(), OutcomeOf(*host.Copy()));
    EXPECT_EQ(host.Copy()->RoomSim()->GetEndOfGameData(host.Copy().Get()).TopPlayers.size(), 2u);
}

std::string Play(Player& player) {
    player.dto->Powerups.assign(6, GameContent<ProtoPowerup>("power_ups.surprise")); // each turns into another powerup
    player.Connect();
    const Ref<ZidorSim> sim = player.state->Sim;
    player.Do(New<JoinRoomCmd>());
    player.WaitForHost();
    player.HandleRoomCommands(0);
    EXPECT_TRUE(sim->RoomSim()->HasRoundStart());

    int32_t reconnects = 0;
    for (int32_t ball = 0; ball < sim->RoomSim()->TotalBallCount() && !sim->RoomSim()->IsRoundOver(); ++ball) {
        const ZidorRoomSim& room = *sim->RoomSim();
        player.AdvanceTime(room.GetElapsedTime(room.GetBallCallTime(ball), room.CommandTime()) + cTenthOfASecond);
        const int32_t number = room.Balls()[static_cast<size_t>(ball)];
        for (const Ref<ZidorCardData>& card : sim->GetZidorCards())
            if (const Ref<SpaceData> space = card->GetSpaceByNumber(number); space && !space->IsDaubed())
                player.Daub(card->CardIndex(), space->Index());
        if (reconnects == 2 || !player.HasUnhandledBingo()) continue;
        ++reconnects; // simulates a lost connection
        player.state->Connection->EndConnection();
        player.Connect();
        EXPECT_EQ(player.state->Sim, sim);
        EXPECT_EQ(player.state->RoomSim, sim->RoomSim());
    }
    player.WaitForHost();
    player.HandleRoomCommands(0);
    EXPECT_GT(reconnects, 0);
    EXPECT_GT(sim->PowerupManager()->CurrentPowerupIndex(), 2);
    return OutcomeOf(*sim);
}

TEST(OnlineRoundTest, DISABLED_PlayerProcess) {
    Serialization::AnswerParent([](const std::string& port) {
        Player player(std::stoi(port));
        return Play(player);
    });
}

Ref<SocketConnection> ConnectTo(const RoomHost& host) {
    const auto connection = New<SocketConnection>(
        Multiplayer::TcpSocket::Connect("127.0.0.1", host.Port()), [](SocketConnection&, const Value&) {},
        Multiplayer::SocketConnectionOptions{.cache = host.Builder().CreateMessageCache()});
    connection->Start();
    return connection;
}

bool IsClosed(SocketConnection& connection) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(2);
    while (connection.Connected() && std::chrono::steady_clock::now() < end) std::this_thread::yield();
    return !connection.Connected();
}

TEST(OnlineRoundTest, HostDisconnectsClientsThatAnnounceHugeMessages) {
    const ManualClock clock;
    RoomHost host(CompiledGameContent().root, clock);
    const auto stranger = ConnectTo(host);
    constexpr uint8_t cLongMessage[] = {0, 0, 0, 3}; // announces a message of 50 MB
    stranger->Socket()->Send(cLongMessage);
    host.Frame(TimeSpan::Zero);
    EXPECT_TRUE(IsClosed(*stranger));
}

// The host must close unused connections, because each one occupies a thread and a file descriptor.
TEST(OnlineRoundTest, HostClosesConnectionsWithoutAHandshake) {
    ManualClock clock;
    RoomHost host(CompiledGameContent().root, clock);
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
