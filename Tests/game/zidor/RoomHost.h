#pragma once
// The host of a room of bingo, for tests: it decides there, and has a copy of its only player, who connects over the
// network of this machine.
//
//     RoomHost host(content, clock);
//     host.Frame(TimeSpan::FromMilliseconds(16));          // again and again
//     host.HangUp();                                       // the line breaks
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
    RoomHost(const Ref<IProtoResolver>& content, const IClock& clock)
        : _builder(New<ZidorSimBuilder>(content, _stopwatch)),
          _seat(New<ConnectionState>(static_cast<IServer&>(*this), clock)) {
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
        if (const int visitor = ::accept(_listener, nullptr, nullptr); visitor >= 0)
            _seat->CreateConnection(New<Multiplayer::TcpSocket>(visitor), {.cache = _builder->CreateMessageCache()});
        _stopwatch->AddSimTime(delta);
        _seat->HandleReceived();
        if (_seat->RoomSim) _seat->RoomSim->RunBots(_seat->RoomSim->CommandTime());
    }
    void HangUp() { _seat->Connection->Disconnect(); }
    const Ref<ZidorSim>& Copy() const { return _seat->Sim; } // of the player

    std::vector<Ref<Connection::Handshake>> greetings;
    std::function<Ref<ZidorSimDTO>()> fromMatchmaking; // the round of a player who doesn't bring it
    int32_t bots = 0;                                  // who are there when he comes
    bool hasPlayersTime = false;                       // time passes here when he asks for it, as it did for him

private:
    static int Listen() {
        const int listener = ::socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
        sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
        if (::bind(listener, reinterpret_cast<sockaddr*>(&address), sizeof address) != 0 || ::listen(listener, 1) != 0)
            throw Multiplayer::SocketException(errno);
        return listener;
    }
    SimTime Now() const { return SimTime::FromFrame(_stopwatch->ElapsedSimTime().ticks); }

    void HandleData(Connection& connection, ConnectionState& state, const Ref<Connection::Handshake>& hello) override {
        greetings.push_back(hello);
        if (!state.Sim) {
            state.AttachToSim(_builder->CreateNew(hello->SimDTO ? *hello->SimDTO : *fromMatchmaking()));
            state.RoomSim->SetSessionID("a room");
            state.RoomSim->InitiateCommands = true;
            state.RoomSim->SeedBots(20210304);
            for (int32_t bot = 0; bot < bots; ++bot) state.RoomSim->CreateBot(Now());
        }
        state.Sim->SetConnection(RefTo(&connection));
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
        state.Sim->UpdateTo(std::min(command->CommandTime, Now()));
        _player->SetSim(state.Sim);
        _commands->TryGetHandlerAs<ISimCommandHandler>(*command)->Handle(*command);
        _player->SetSim(nullptr);
    }
    void HandleConnectionError(Connection&, ConnectionState&, Connection::Error) override {}
    void HandleDisconnect(Connection& connection, ConnectionState& state, Connection::DisconnectType) override {
        if (state.Connection.Get() != &connection) return;
        state.Connection = nullptr;
        state.Sim->SetConnection(nullptr);
    }

    const int _listener = Listen();
    const Ref<AccumulatedElapsedTimeProvider> _stopwatch = New<AccumulatedElapsedTimeProvider>();
    const Ref<ZidorSimBuilder> _builder;
    const Ref<SimpleSimulationProvider<ZidorSim>> _player = New<SimpleSimulationProvider<ZidorSim>>();
    const Ref<CommandHandlerRegistry> _commands = New<CommandHandlerRegistry>();
    const Ref<ConnectionState> _seat;
    DateTime _lastAsked; // for the time
};

} // namespace Vintrel::Sim::ZidorSim
