#pragma once
// The host of a room of bingo, for tests. It decides what happens there, and has a copy of each player. Players connect
// over the network of this machine, and the first one opens the room.
//
//     RoomHost host(content, clock);
//     host.Frame(TimeSpan::FromMilliseconds(16));          // regularly
//     host.HangUp();                                       // breaks all connections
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
        Ref<ZidorSim> Copy;        // the copy of the player
        Ref<ConnectionState> Line; // the player's latest connection; null if it was lost
        TimeSpan ToldUntil;        // see IsTellingTooMuch
        bool IsPaid = false;       // the player has a result, so further commands are ignored
        bool IsHere() const { return Line && Line->Connection && Line->Connection->Connected(); }
        bool HasSaidGoodbye() const { return Line && !Line->Connection; } // closed, after all commands were handled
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
        // Accepts at most ten connections in a frame, so that a crowd doesn't hold up the round.
        for (int32_t left = 10, visitor; left > 0 && (visitor = ::accept(_listener, nullptr, nullptr)) >= 0; --left) {
            const auto socket = New<Multiplayer::TcpSocket>(visitor);
            socket->Patience = TimeSpan::Zero; // nobody waits for a player who doesn't read what is sent
            _lines.push_back({New<ConnectionState>(static_cast<IServer&>(*this), _clock), _clock.Elapsed()});
            _lines.back().State->CreateConnection(socket, {.cache = _builder->CreateMessageCache()});
        }
        _stopwatch->AddSimTime(delta);
        for (const Line& line : std::vector(_lines)) line.State->HandleReceived();
        CloseUnused();
        if (_room) _room->RunBots(_room->CommandTime());
    }
    void HangUp() {
        for (const Line& line : _lines)
            if (line.State->Connection) line.State->Connection->Disconnect();
    }
    void ForgetConnections() { // all connections stay open
        for (auto& [id, seat] : _seats) {
            seat.Line = {};
            seat.Copy->SetConnection(nullptr);
        }
    }
    const Ref<ZidorSim>& Copy() const { // the copy of the first player
        static const Ref<ZidorSim> sNobody;
        return _seats.Count() == 0 ? sNobody : _seats.begin()->second.Copy;
    }
    const Ref<ZidorRoomSim>& Room() const noexcept { return _room; }
    const ZidorSimBuilder& Builder() const noexcept { return *_builder; }
    Dictionary<std::string, Seat>& Seats() noexcept { return _seats; } // by the connections' ids

    std::vector<Ref<Connection::Handshake>> greetings;
    // Returns the player's round, which is used instead of the one in the handshake. Null if the player has no seat
    // here, or no longer has one.
    std::function<Ref<ZidorSimDTO>(const Connection::Handshake& hello)> fromMatchmaking;
    // Returns the name that others see. If this isn't set, the name that the player's own game sends is used.
    std::function<std::string(const ZidorSim& player)> nameOf;
    std::string session{"a room"};
    int32_t bots = 0;            // how many bots join when the room opens
    TimeSpan botsComeWithin;     // if set, the bots join one by one within this time
    int64_t botSeed = 20210304;  // another seed makes other bots
    bool hasPlayersTime = false; // each time request makes the room's time catch up with the player's

private:
    struct Line { // a connection to a player, or to anybody else who has found the port
        Ref<ConnectionState> State;
        TimeSpan Opened; // by `_clock`, because the room's own time may run faster
    };

    static int Listen() {
        const int listener = ::socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
        sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
        if (::bind(listener, reinterpret_cast<sockaddr*>(&address), sizeof address) != 0 || ::listen(listener, 4) != 0)
            throw Multiplayer::SocketException(errno);
        return listener;
    }
    SimTime Now() const { return _room ? _room->CommandTime() : SimTime::Zero; } // zero until the first player comes

    void Open(const ZidorSimDTO& first) {
        _room = _builder->CreateRoom(first);
        _room->SetSessionID(session);
        _room->InitiateCommands = true;
        _room->SeedBots(botSeed);
        for (int32_t bot = 0; bot < bots; ++bot)
            _room->CreateBot(Now() + _room->GetFrameTimeSpan(TimeSpan{botsComeWithin.ticks / bots * bot}));
    }
    // A player who connects again repeats the commands that the host doesn't know. They would count twice if they still
    // arrived over the old connection as well, so only the latest connection counts.
    bool IsLatest(const ConnectionState& state) { return SeatOf(state) != nullptr; }
    Seat* SeatOf(const ConnectionState& state) {
        const auto isTheirs = [&](const auto& seat) { return seat.second.Line.Get() == &state; };
        const auto found = std::ranges::find_if(_seats, isTheirs);
        return found == _seats.end() ? nullptr : &found->second;
    }
    // Closes connections that belong to no player, because each takes a thread and a file descriptor of the service.
    // Players send a handshake as soon as they are connected, and give up after five seconds without an answer. If
    // there are more than cMaxUnused such connections, the oldest are closed immediately.
    void CloseUnused() {
        static constexpr TimeSpan cPatience = TimeSpan::FromSeconds(5);
        static constexpr ptrdiff_t cMaxUnused = 50;
        const auto isUnused = [this](const Line& line) { return line.State->Connection && !IsLatest(*line.State); };
        ptrdiff_t tooMany = std::ranges::count_if(_lines, isUnused) - cMaxUnused;
        std::erase_if(_lines, [&](const Line& line) {
            if (!line.State->Connection) return true;
            return isUnused(line) && (tooMany-- > 0 || _clock.Elapsed() - line.Opened > cPatience);
        });
    }
    void HandleData(Connection& connection, ConnectionState& state, const Ref<Connection::Handshake>& hello) override {
        if (IsLatest(state)) return connection.Send(Connection::Error::TooManyHandshakes); // the answers are large
        greetings.push_back(hello);
        const Ref<ZidorSimDTO> round = fromMatchmaking ? fromMatchmaking(*hello) : hello->SimDTO;
        const bool isNew = !_seats.Contains(hello->ConnectionID);
        if (!round && (isNew || fromMatchmaking)) return connection.Send(Connection::Error::InvalidConnectionID);
        if (isNew) {
            if (!_room) Open(*round);
            _seats.Add(hello->ConnectionID, {_builder->CreateNew(*round, {}, _room), {}});
        }
        Seat& seat = _seats.At(hello->ConnectionID);
        seat.Line = RefTo(&state);
        state.AttachToSim(seat.Copy);
        state.Sim->SetConnected();
        connection.Send(state.Sim);
    }
    void HandleData(Connection& connection, ConnectionState&,
                    const Ref<Connection::TimeCoordinationRequest>& request) override {
        const DateTime before = std::exchange(_lastAsked, request->RequestTime);
        if (hasPlayersTime && before != DateTime()) _stopwatch->AddSimTime(_lastAsked - before);
        const auto response = New<Connection::TimeCoordinationResponse>();
        response->RequestTime = request->RequestTime;
        response->Now = Now();
        connection.Send(response);
    }
    void HandleData(Connection&, ConnectionState& state, const Ref<ZidorSimCommand>& command) override {
        Seat* const seat = SeatOf(state);
        if (!seat || IsTellingTooMuch(*seat, *command)) return;
        // Players who have a result, or are about to get it, could only take bingos away from the others.
        if (seat->IsPaid || _room->HasLeft(state.Sim->QzID())) return;
        const auto join = command.As<JoinRoomCmd>();
        // The room refuses the bingos of players who haven't joined, and tells everybody each time.
        if (!join && !_room->KnowsPlayer(state.Sim->QzID())) return;
        if (join && nameOf) join->PlayerName = nameOf(*state.Sim);
        state.Sim->UpdateTo(std::min(command->CommandTime, Now()));
        _player->SetSim(state.Sim);
        _commands->TryGetHandlerAs<ISimCommandHandler>(*command)->Handle(*command);
        _player->SetSim(nullptr);
    }
    // Limits how often a player joins, leaves or asks for a refresh, because the answers go to everybody. Hundreds of
    // answers in a second would fill the other players' connections, and break them.
    bool IsTellingTooMuch(Seat& seat, const ZidorSimCommand& command) const {
        static constexpr TimeSpan cEach = TimeSpan::FromSeconds(0.2), cMax = TimeSpan::FromSeconds(1);
        const Type& type = command.GetType();
        if (&type != &TypeOf<JoinRoomCmd>() && &type != &TypeOf<ExitGameCmd>() && &type != &TypeOf<RequestRefreshCmd>())
            return false;
        const TimeSpan now = _clock.Elapsed(), until = std::max(seat.ToldUntil, now) + cEach;
        if (until - now > cMax) return true;
        seat.ToldUntil = until;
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
    std::vector<Line> _lines; // the oldest first
    DateTime _lastAsked;      // the player's time in the latest time request
};

} // namespace Vintrel::Sim::ZidorSim
