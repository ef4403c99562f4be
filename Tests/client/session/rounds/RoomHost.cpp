#include "client/session/rounds/RoomHost.h"

#include "game/commands/SimCommandHandlers.h"
#include "game/zidor/round/RoundCommands.h"

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

namespace Vintrel::Sim::ZidorSim {

static int Listen() {
    const int listener = ::socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0);
    sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
    if (::bind(listener, reinterpret_cast<sockaddr*>(&address), sizeof address) != 0 || ::listen(listener, 1) != 0)
        throw Multiplayer::SocketException(errno);
    return listener;
}

RoomHost::RoomHost(const Ref<IProtoResolver>& content, const IClock& clock)
    : _listener(Listen()), _builder(New<ZidorSimBuilder>(content, _stopwatch)),
      _seat(New<ConnectionState>(static_cast<IServer&>(*this), clock)) {
    SimCommandHandlers::Populate(*_commands, *content, {.Round = _player});
}
RoomHost::~RoomHost() { ::close(_listener); }

int32_t RoomHost::Port() const {
    sockaddr_in address{};
    socklen_t size = sizeof address;
    ::getsockname(_listener, reinterpret_cast<sockaddr*>(&address), &size);
    return ntohs(address.sin_port);
}

void RoomHost::Frame(TimeSpan delta) {
    if (const int visitor = ::accept(_listener, nullptr, nullptr); visitor >= 0)
        _seat->CreateConnection(New<Multiplayer::TcpSocket>(visitor), {.cache = _builder->CreateMessageCache()});
    _stopwatch->AddSimTime(delta);
    _seat->HandleReceived();
}

void RoomHost::HangUp() { _seat->Connection->Disconnect(); }

void RoomHost::HandleData(Connection& connection, ConnectionState& state, const Ref<Connection::Handshake>& hello) {
    greetings.push_back(hello);
    if (!state.Sim) {
        state.AttachToSim(_builder->CreateNew(hello->SimDTO ? *hello->SimDTO : *fromMatchmaking()));
        state.RoomSim->SetSessionID("a room");
        state.RoomSim->InitiateCommands = true;
    }
    state.Sim->SetConnection(RefTo(&connection));
    state.Sim->SetConnected();
    connection.Send(state.Sim);
}

void RoomHost::HandleData(Connection& connection, ConnectionState&,
                          const Ref<Connection::TimeCoordinationRequest>& request) {
    const auto response = New<Connection::TimeCoordinationResponse>();
    response->RequestTime = request->RequestTime;
    response->Now = Now();
    connection.Send(response);
}

void RoomHost::HandleData(Connection&, ConnectionState& state, const Ref<ZidorSimCommand>& command) {
    state.Sim->UpdateTo(std::min(command->CommandTime, Now()));
    _player->SetSim(state.Sim);
    _commands->TryGetHandlerAs<ISimCommandHandler>(*command)->Handle(*command);
    _player->SetSim(nullptr);
}

void RoomHost::HandleDisconnect(Connection& connection, ConnectionState& state, Connection::DisconnectType) {
    if (state.Connection.Get() != &connection) return;
    state.Connection = nullptr;
    state.Sim->SetConnection(nullptr);
}

} // namespace Vintrel::Sim::ZidorSim
