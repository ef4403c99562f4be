// A round that is played at a distance: the room and a copy of each player are with a host, and the player's own
// simulation hears from it some daubs later.
#include "game/zidor/RoundWorld.h"
#include "game/zidor/room/ConnectionState.h"
#include "runtime/time/ManualClock.h"
#include "serialization/SerializationUtil.h"

#include <deque>
#include <thread>

#include <sys/socket.h>

namespace Vintrel::Sim::ZidorSim {
namespace {

using Multiplayer::TcpSocket;
using testing::ElementsAre;

// Has the room. Its players send their commands, and get what becomes of them.
class Host final : public IServer {
public:
    explicit Host(RoundWorld& world) : world(world) {}

    void HandleData(Connection& connection, ConnectionState& state, const Ref<Connection::Handshake>& hello) override {
        if (!state.Sim) {
            state.AttachToSim(world.builder->CreateNew(*hello->SimDTO, {}, room));
            state.Sim->SetConnected();
        }
        state.Sim->SetConnection(RefTo(&connection));
        connection.Send(state.Sim);
    }
    void HandleData(Connection& connection, ConnectionState&,
                    const Ref<Connection::TimeCoordinationRequest>& request) override {
        const auto response = New<Connection::TimeCoordinationResponse>();
        response->RequestTime = request->RequestTime;
        response->Now = world.Now();
        connection.Send(response);
    }
    void HandleData(Connection&, ConnectionState& state, const Ref<ZidorSimCommand>& command) override {
        state.Sim->UpdateTo(std::min(command->CommandTime, world.Now()));
        world.Handle(state.Sim, command);
    }
    void HandleConnectionError(Connection&, ConnectionState&, Connection::Error) override {}
    void HandleDisconnect(Connection&, ConnectionState& state, Connection::DisconnectType) override {
        state.Connection = nullptr;
        state.Sim->SetConnection(nullptr);
    }

    RoundWorld& world;
    Ref<ZidorRoomSim> room;
};

// Applies what he does at once, and what he hears from the room late.
class Player final : public IClient {
public:
    Player(RoundWorld& world, ManualClock& clock) : world(world), state(New<ConnectionState>(*this, clock)) {}

    void HandleData(Connection&, ConnectionState& self, const Ref<ZidorSim>& sim) override { self.AttachToSim(sim); }
    void HandleData(Connection&, ConnectionState& self, const Ref<Connection::TimeCoordinationResponse>& response,
                    DateTime arrived) override {
        self.CoordinateTime(*response, arrived);
        ++answers;
    }
    void HandleData(Connection&, ConnectionState&, const Ref<RoomCommands::Command>& command) override {
        news.push_back({daubs, command});
    }
    void HandleConnectionError(Connection&, ConnectionState&, Connection::Error) override {}
    void HandleDisconnect(Connection&, ConnectionState& self, Connection::DisconnectType) override {
        self.Connection = nullptr;
    }

    void Do(const Ref<ZidorSimCommand>& command) {
        world.Do(state->Sim, command);
        state->TrySendSimCommand(command);
    }
    void HearNews(int32_t daubsAgo) {
        for (; !news.empty() && news.front().first <= daubs - daubsAgo; news.pop_front())
            state->HandleCommand(*news.front().second);
    }

    RoundWorld& world;
    Ref<ConnectionState> state;
    std::deque<std::pair<int32_t, Ref<RoomCommands::Command>>> news; // with the number of daubs when it came
    int32_t daubs = 0, answers = 0;
};

struct OnlineRoundTest : testing::Test {
    RoundWorld world, phone; // each with a stopwatch of its own
    ManualClock clock{DateTime({2021, 3, 4}, DateTimeKind::Utc)};
    Host host{world};
    Player player{phone, clock};
    Ref<ConnectionState> seat = New<ConnectionState>(host, clock);
    const Ref<ZidorSimDTO> dto = RoundWorld::NewRound(2, "paris");

    void Connect() {
        int ends[2];
        ASSERT_EQ(socketpair(AF_UNIX, SOCK_STREAM, 0, ends), 0);
        seat->CreateConnection(New<TcpSocket>(ends[0]), {.cache = world.builder->CreateMessageCache()});
        player.state->CreateConnection(New<TcpSocket>(ends[1]), {.cache = phone.builder->CreateMessageCache()});
        const auto hello = New<Connection::Handshake>();
        hello->SimDTO = dto;
        hello->ReconnectAttempt = player.state->Sim != nullptr;
        player.state->Connection->Send(hello);
        Settle();
    }
    // Until both have handled all that was sent: an answer comes after everything that was there before it.
    void Settle() {
        const int32_t before = player.answers;
        player.state->Connection->Send(New<Connection::TimeCoordinationRequest>(clock.UtcNow()));
        const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(2);
        while (player.answers == before) {
            ASSERT_LT(std::chrono::steady_clock::now(), end);
            seat->HandleReceived();
            player.state->HandleReceived();
            std::this_thread::yield();
        }
    }
    void Pass(TimeSpan time) {
        world.Pass(time);
        phone.Pass(time);
        clock.Advance(time);
    }
};

template<class T> std::string Stored(const T& value) {
    return Serialization::SerializationUtil::SerializeToBase64(value);
}

TEST_F(OnlineRoundTest, ComesOutAlikeOnBothSides) {
    dto->Powerups.assign(6, GameContent<ProtoPowerup>("power_ups.surprise")); // each is another one in the end
    host.room = world.builder->CreateRoom(*dto);
    host.room->InitiateCommands = true;
    host.room->SetExpectedPlayerCount(2);
    phone.Pass(TimeSpan::FromSeconds(1000));
    Connect();
    const Ref<ZidorSim> mine = player.state->Sim;
    ASSERT_TRUE(mine);
    const Ref<ZidorSim> copy = seat->Sim;
    EXPECT_EQ(mine->CommandTime(), copy->CommandTime());

    // Another player is with the host himself.
    const Ref<ZidorSimDTO> otherDto = RoundWorld::NewRound(1, "paris");
    otherDto->ExternalIDs.QzID = 43;
    otherDto->SimSeed = 7;
    const Ref<ZidorSim> other = world.builder->CreateNew(*otherDto, {}, host.room);
    world.Do(other, New<JoinRoomCmd>());
    player.Do(New<JoinRoomCmd>());
    Settle();
    player.HearNews(0);
    EXPECT_EQ(mine->RoomSim()->RoundStartTime(), host.room->RoundStartTime());

    int32_t reconnects = 0;
    for (int32_t ball = 0; !host.room->IsRoundOver(); ++ball) {
        Pass(host.room->GetElapsedTime(host.room->GetBallCallTime(ball), world.Now()) + cTenth);
        const int32_t number = host.room->Balls()[static_cast<size_t>(ball)];
        world.DaubBall(other, number);
        for (const Ref<ZidorCardData>& card : mine->GetZidorCards()) {
            const Ref<SpaceData> space = card->GetSpaceByNumber(number);
            if (!space || space->IsDaubed()) continue;
            player.Do(CommandFor<DaubSpaceCmd>(card->CardIndex(), space->Index()));
            ++player.daubs;
            if (mine->CanActivatePowerup()) player.Do(New<ActivatePowerupCmd>());
            Settle();
            player.HearNews(3);
        }
        // The line breaks when he hasn't yet heard of the last bingo.
        if (reconnects < 2 && !player.news.empty() && player.news.back().second.As<RoomCommands::CallZidor>()) {
            ++reconnects;
            player.state->Connection->EndConnection();
            Connect();
            EXPECT_EQ(player.state->Sim, mine);
            EXPECT_EQ(player.state->RoomSim, mine->RoomSim());
        }
    }
    Settle();
    player.HearNews(0);

    EXPECT_EQ(mine->Random()->PeekCurrent(), copy->Random()->PeekCurrent());
    EXPECT_EQ(Stored(mine->GetZidorCards()), Stored(copy->GetZidorCards()));
    other->SetPlayerRankValues();
    const Ref<EndOfGameMessage> result = copy->GetEndOfGameMessageForOffline(copy.Get());
    const Ref<EndOfGameMessage> seen = mine->GetEndOfGameMessageForOffline(mine.Get());
    EXPECT_GT(reconnects, 0);
    EXPECT_GT(result->ZidorLeaderboardAwards.Count(), 0u);
    EXPECT_GT(mine->PowerupManager()->CurrentPowerupIndex(), 2);
    EXPECT_EQ(result->RoomData.TopPlayers.size(), 2u);
    seen->RoomData = result->RoomData; // only the host knows all players
    EXPECT_EQ(Stored(seen), Stored(result));
}

} // namespace
} // namespace Vintrel::Sim::ZidorSim
