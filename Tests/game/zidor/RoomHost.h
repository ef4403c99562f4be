#pragma once
// A host of one bingo room, for tests. The host runs the room, and keeps a copy of each player's simulation. Players
// connect over the loopback interface, and the first player opens the room.
//
//     RoomHost host(content, clock);
//     host.Frame(TimeSpan::FromMilliseconds(16)); // must be called regularly
//     host.CloseConnections();                    // breaks all connections
#include "game/commands/SimCommandHandlers.h"
#include "game/zidor/room/ConnectionState.h"
#include "game/zidor/round/RoundCommands.h"
#include "game/zidor/round/ZidorSimBuilder.h"

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

namespace Vintrel::Sim::ZidorSim {

class RoomHost final : public IServer {
public:
    struct Seat {
        Ref<ZidorSim> Copy;                    // copy of the player's simulation
        Ref<ConnectionState> LatestConnection; // the player's latest connection; null after ForgetConnections
        TimeSpan BroadcastsUntil;              // for the rate limit in ExceedsBroadcastLimit
        bool IsPaid = false;                   // the player has a result, so further commands are ignored
        bool IsHere() const {
            return LatestConnection && LatestConnection->Connection && LatestConnection->Connection->Connected();
        }
        // Returns true only after all commands from the connection have been handled.
        bool HasDisconnected() const { return LatestConnection && !LatestConnection->Connection; }
    };

    RoomHost(const Ref<IProtoResolver>& content, const IClock& clock)
        : _clock(clock), _builder(New<ZidorSimBuilder>(content, _stopwatch)) {
        SimCommandHandlers::Populate(*_commands, *content, {.Round = _player});
    }
    ~RoomHost() { ::close(_listener); }
    RoomHost(const RoomHost&) = delete;

    int32_t Port() const {
        sockaddr_in address{};
        socklen_t size = sizeof address;
        ::getsockname(_listener, reinterpret_cast<sockaddr*>(&address), &size);
        return ntohs(address.sin_port);
    }
    void Frame(TimeSpan delta) {
        // Accepts at most ten connections per frame, so that a rush of players doesn't delay the round.
        for (int32_t left = 10, visitor; left > 0 && (visitor = ::accept(_listener, nullptr, nullptr)) >= 0; --left) {
            const auto socket = New<Multiplayer::TcpSocket>(visitor);
            socket->SendTimeout = TimeSpan::Zero; // sending never blocks on a client that doesn't read
            _connections.push_back({New<ConnectionState>(static_cast<IServer&>(*this), _clock), _clock.Elapsed()});
            _connections.back().State->CreateConnection(socket, {.cache = _builder->CreateMessageCache()});
        }
        _stopwatch->AddSimTime(delta);
        for (const OpenConnection& each : std::vector(_connections)) each.State->HandleReceived();
        CloseUnusedConnections();
        if (_room) _room->RunBots(_room->CommandTime());
    }
    void CloseConnections() {
        for (const OpenConnection& each : _connections)
            if (each.State->Connection) each.State->Connection->Disconnect();
    }
    void ForgetConnections() { // leaves all connections open
        for (auto& [id, seat] : _seats) {
            seat.LatestConnection = {};
            seat.Copy->SetConnection(nullptr);
        }
    }
    const Ref<ZidorSim>& Copy() const { // copy of the first player's simulation
        static const Ref<ZidorSim> sNobody;
        return _seats.Count() == 0 ? sNobody : _seats.begin()->second.Copy;
    }
    const Ref<ZidorRoomSim>& Room() const noexcept { return _room; }
    const ZidorSimBuilder& Builder() const noexcept { return *_builder; }
    Dictionary<std::string, Seat>& Seats() noexcept { return _seats; } // by connection id

    std::vector<Ref<Connection::Handshake>> handshakes;
    // Returns the round to use instead of the one in the handshake, or null if the player has no seat here (any more).
    std::function<Ref<ZidorSimDTO>(const Connection::Handshake& hello)> fromMatchmaking;
    // Returns the player's name as displayed to others. If null, the name sent by the client is used.
    std::function<std::string(const ZidorSim& player)> nameOf;
    std::string session{"a room"};
    int32_t bots = 0;                // number of bots that join when the room opens
    TimeSpan botsComeWithin;         // time over which the bots join; if zero, all join immediately
    int64_t botSeed = 20210304;      // different seeds create different bots
    bool followsPlayersTime = false; // whether time requests advance the room's time with the client's clock

private:
    struct OpenConnection { // a connection to a player, or to any other client that found the port
        Ref<ConnectionState> State;
        TimeSpan Opened; // measured by `_clock`, because the room's time may run faster
    };

    static int Listen() {
        const int listener = ::socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
        sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
        if (::bind(listener, reinterpret_cast<sockaddr*>(&address), sizeof address) != 0 || ::listen(listener, 4) != 0)
            throw Multiplayer::SocketException(errno);
        return listener;
    }
    SimTime Now() const { return _room ? _room->CommandTime() : SimTime::Zero; } // zero until the room opens

    void Open(const ZidorSimDTO& first) {
        _room = _builder->CreateRoom(first);
        _room->SetSessionID(session);
        _room->InitiateCommands = true;
        _room->SeedBots(botSeed);
        for (int32_t bot = 0; bot < bots; ++bot)
            _room->CreateBot(Now() + _room->GetFrameTimeSpan(TimeSpan{botsComeWithin.ticks / bots * bot}));
    }
    // Returns whether `state` is the latest connection of a player. Commands from older connections are ignored,
    // because a reconnecting client sends them again.
    bool IsLatest(const ConnectionState& state) { return SeatOf(state) != nullptr; }
    Seat* SeatOf(const ConnectionState& state) {
        const auto isTheirs = [&](const auto& seat) { return seat.second.LatestConnection.Get() == &state; };
        const auto found = std::ranges::find_if(_seats, isTheirs);
        return found == _seats.end() ? nullptr : &found->second;
    }
    // Closes connections that don't belong to a player, because each one occupies a thread and a file descriptor.
    // Clients send a handshake as soon as they are connected, and give up after five seconds without a response. If
    // there are more than cMaxUnused unused connections, the oldest are closed immediately.
    void CloseUnusedConnections() {
        static constexpr TimeSpan cPatience = TimeSpan::FromSeconds(5);
        static constexpr ptrdiff_t cMaxUnused = 50;
        const auto isUnused = [this](const OpenConnection& each) {
            return each.State->Connection && !IsLatest(*each.State);
        };
        ptrdiff_t tooMany = std::ranges::count_if(_connections, isUnused) - cMaxUnused;
        std::erase_if(_connections, [&](const OpenConnection& each) {
            if (!each.State->Connection) return true;
            return isUnused(each) && (tooMany-- > 0 || _clock.Elapsed() - each.Opened > cPatience);
        });
    }
    void HandleData(Connection& connection, ConnectionState& state, const Ref<Connection::Handshake>& hello) override {
        // Further handshakes are refused, because each response is large.
        if (IsLatest(state)) return connection.Send(Connection::Error::TooManyHandshakes);
        handshakes.push_back(hello);
        const Ref<ZidorSimDTO> round = fromMatchmaking ? fromMatchmaking(*hello) : hello->SimDTO;
        const bool isNew = !_seats.Contains(hello->ConnectionID);
        if (!round && (isNew || fromMatchmaking)) return connection.Send(Connection::Error::InvalidConnectionID);
        if (isNew) {
            if (!_room) Open(*round);
            _seats.Add(hello->ConnectionID, {_builder->CreateNew(*round, {}, _room), {}});
        }
        Seat& seat = _seats.At(hello->ConnectionID);
        seat.LatestConnection = RefTo(&state);
        state.AttachToSim(seat.Copy);
        state.Sim->SetConnected();
        connection.Send(state.Sim);
    }
    void HandleData(Connection& connection, ConnectionState&,
                    const Ref<Connection::TimeCoordinationRequest>& request) override {
        const DateTime before = std::exchange(_lastAsked, request->RequestTime);
        if (followsPlayersTime && before != DateTime()) _stopwatch->AddSimTime(_lastAsked - before);
        const auto response = New<Connection::TimeCoordinationResponse>();
        response->RequestTime = request->RequestTime;
        response->Now = Now();
        connection.Send(response);
    }
    void HandleData(Connection&, ConnectionState& state, const Ref<ZidorSimCommand>& command) override {
        Seat* const seat = SeatOf(state);
        if (!seat || ExceedsBroadcastLimit(*seat, *command)) return;
        // Ignores players who have left or already have a result, because they could only take bingos from the others.
        if (seat->IsPaid || _room->HasLeft(state.Sim->QzID())) return;
        const auto join = command.As<JoinRoomCmd>();
        // Ignores players who haven't joined, because the room would refuse their bingos and broadcast each refusal.
        if (!join && !_room->KnowsPlayer(state.Sim->QzID())) return;
        if (join && nameOf) join->PlayerName = nameOf(*state.Sim);
        state.Sim->UpdateTo(std::min(command->CommandTime, Now()));
        _player->SetSim(state.Sim);
        _commands->TryGetHandlerAs<ISimCommandHandler>(*command)->Handle(*command);
        _player->SetSim(nullptr);
    }
    // Returns whether the player joins, leaves or requests refreshes too often. The room broadcasts each response, and
    // hundreds of broadcasts per second would overload and break the other players' connections.
    bool ExceedsBroadcastLimit(Seat& seat, const ZidorSimCommand& command) const {
        static constexpr TimeSpan cEach = TimeSpan::FromSeconds(0.2), cMax = TimeSpan::FromSeconds(1);
        const Type& type = command.GetType();
        if (&type != &TypeOf<JoinRoomCmd>() && &type != &TypeOf<ExitGameCmd>() && &type != &TypeOf<RequestRefreshCmd>())
            return false;
        const TimeSpan now = _clock.Elapsed(), until = std::max(seat.BroadcastsUntil, now) + cEach;
        if (until - now > cMax) return true;
        seat.BroadcastsUntil = until;
        return false;
    }
    void HandleConnectionError(Connection&, ConnectionState&, Connection::Error) override {}
    void HandleDisconnect(Connection& connection, ConnectionState& state, Connection::DisconnectType) override {
        if (state.Connection.Get() != &connection) return;
        state.Connection = nullptr;
        if (IsLatest(state)) state.Sim->SetConnection(nullptr);
    }

    const IClock& _clock;
    const int _listener = Listen();
    const Ref<AccumulatedElapsedTimeProvider> _stopwatch = New<AccumulatedElapsedTimeProvider>();
    const Ref<ZidorSimBuilder> _builder;
    const Ref<SimpleSimulationProvider<ZidorSim>> _player = New<SimpleSimulationProvider<ZidorSim>>();
    const Ref<CommandHandlerRegistry> _commands = New<CommandHandlerRegistry>();
    Ref<ZidorRoomSim> _room;
    Dictionary<std::string, Seat> _seats;
    std::vector<OpenConnection> _connections; // oldest first
    DateTime _lastAsked;                      // the client's time in the latest time request
};

} // namespace Vintrel::Sim::ZidorSim
