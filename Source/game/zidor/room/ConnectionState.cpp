#include "game/zidor/room/ConnectionState.h"

#include "core/logging/QzLogger.h"
#include "game/zidor/room/ZidorRoomSim.h"
#include "game/zidor/round/RoundCommands.h"
#include "game/zidor/round/ZidorSim.h"

namespace Vintrel::Sim::ZidorSim {

using Multiplayer::TcpSocket;

// Limits for each player's messages at the room's host, so that no player can slow the host down for the others. A
// round normally has only a few messages per second.
static constexpr int32_t cMaxMessagesPerFrame = 10;
static constexpr size_t cMaxWaitingMessages = 1'000;
static constexpr int32_t cMaxMessageSize = 16 << 10; // in bytes; a Handshake has a few hundred bytes

ConnectionState::~ConnectionState() {
    if (Connection) Connection->Stop();
}

const Ref<Connection>& ConnectionState::CreateConnection(const std::string& address, int32_t port, Options options) {
    return CreateConnection(TcpSocket::Connect(address, port), std::move(options));
}

const Ref<Connection>& ConnectionState::CreateConnection(Ref<TcpSocket> socket, Options options) {
    if (const Ref<class Connection> old = std::exchange(Connection, nullptr)) {
        old->SetState({});
        old->EndConnection();
    }
    const size_t max = _server ? cMaxWaitingMessages : SIZE_MAX;
    const auto queue = [box = WeakTo(_inbox.Get()), &clock = _clock, max](auto& from, auto state, const Value& value) {
        if (const Ref<Inbox> inbox = box.Lock()) {
            const std::lock_guard lock(inbox->Mutex);
            inbox->Messages.push_back({RefTo(static_cast<class Connection*>(&from)), value, clock.UtcNow()});
            if (inbox->Messages.size() > max) from.Disconnect();
        }
        return state;
    };
    if (_server) {
        options.maxMessageBytes = cMaxMessageSize;
        options.limitsReferences = true;
    }
    Connection = New<class Connection>(std::move(socket), WeakTo(this), queue, std::move(options));
    Connection->Start();
    return Connection;
}

void ConnectionState::HandleReceived() {
    for (int32_t left = _server ? cMaxMessagesPerFrame : INT32_MAX; left > 0; --left) {
        Received next;
        {
            const std::lock_guard lock(_inbox->Mutex);
            if (_inbox->Messages.empty()) return;
            next = std::move(_inbox->Messages.front());
            _inbox->Messages.pop_front();
        }
        try {
            HandleMessage(next);
        } catch (...) { // later messages must still be handled
            QzLogger::LogError("SocketConnection", "Connection {0}: unable to handle {1}: {2}", next.From->ID(),
                               Connection::GetTypeID(next.Data), std::current_exception());
        }
    }
}

void ConnectionState::HandleMessage(const Received& received) {
    using Error = Connection::Error;
    class Connection& from = *received.From;
    const Type& type = received.Data.GetType();
    // After a reconnect, commands from the old connection are still handled, but its other messages are ignored.
    const bool isCommand = received.Data.Is<RoomCommands::Command>() || received.Data.Is<ZidorSimCommand>();
    if (received.From != Connection && !isCommand) return;
    if (&type == &TypeOf<Error>()) {
        const Error error = received.Data.As<Error>();
        if (error == Error::RemoteDisconnect) return HandleDisconnect(from, Connection::DisconnectType::Remote);
        return _callbacks.HandleConnectionError(from, *this, error);
    }
    if (const DataHandler* handler = FindHandler(type)) return (*handler)(*this, received);
    from.Send(Error::InvalidDataType);
    QzLogger::LogError("SocketConnection", "Connection {0}: no data handler defined for type {1}", from.ID(),
                       type.FullName());
}

void ConnectionState::HandleDisconnect(class Connection& connection, Connection::DisconnectType type) {
    connection.Stop(); // still running if the other side disconnected
    connection.SetState({});
    _callbacks.HandleDisconnect(connection, *this, type);
}

template<class T> std::pair<const Type* const, ConnectionState::DataHandler> ConnectionState::ForServer() {
    return {&TypeOf<T>(), [](ConnectionState& self, const Received& received) {
                if (!self._server)
                    throw InvalidOperationException(
                        Format("no server system to handle data of type {0}", TypeOf<T>().FullName()));
                self._server->HandleData(*received.From, self, received.Data.As<Ref<T>>());
            }};
}

template<class T> std::pair<const Type* const, ConnectionState::DataHandler> ConnectionState::ForClient() {
    return {&TypeOf<T>(), [](ConnectionState& self, const Received& received) {
                if (!self._client)
                    throw InvalidOperationException(
                        Format("no client system to handle data of type {0}", TypeOf<T>().FullName()));
                const Ref<T> data = received.Data.As<Ref<T>>();
                if constexpr (std::is_same_v<T, RoomCommands::Command>) data->Room = self.RoomSim;
                if constexpr (std::is_same_v<T, Connection::TimeCoordinationResponse>)
                    self._client->HandleData(*received.From, self, data, received.Arrived);
                else
                    self._client->HandleData(*received.From, self, data);
            }};
}

// Returns the handler for `type` or its closest base class. Returns null if there is none.
const ConnectionState::DataHandler* ConnectionState::FindHandler(const Type& type) {
    static const Dictionary<const Type*, DataHandler> sHandlers{
        ForServer<Connection::Handshake>(), ForServer<Connection::TimeCoordinationRequest>(),
        ForServer<ZidorSimCommand>(),       ForClient<ZidorSim>(),
        ForClient<RoomCommands::Command>(), ForClient<Connection::TimeCoordinationResponse>()};
    for (const Type* each = &type; each; each = each->Base())
        if (const DataHandler* handler = sHandlers.Find(each)) return handler;
    return nullptr;
}

// Commands that arrived before a reconnect go to the old copy of the room, because the new copy already includes them.
void ConnectionState::HandleCommand(RoomCommands::Command& command) {
    if (RoomSim) return (command.Room ? command.Room : RoomSim)->HandleCommand(command);
    QzLogger::LogWarning("ZidorMultiplayer",
                         "received room sim command of type {0} after room has already been disposed",
                         command.GetType().Name());
}

void ConnectionState::TrySendSimCommand(const Ref<ZidorSimCommand>& command) {
    if (!command) return QzLogger::LogError("ZidorMultiplayer", "no valid sim command to send");
    if (Connection) Connection->Send(command);
}

void ConnectionState::AttachToSim(const Ref<ZidorSim>& sim) {
    if (Sim && Sim != sim) { // keeps the player's simulation, because it has the daubs made while disconnected
        Sim->AttachToRoomSim(sim->RoomSim());
        sim->DetachFromRoomSim();
    } else {
        Sim = sim;
    }
    Sim->SetConnection(Connection);
    RoomSim = Sim->RoomSim();
}

SimTime ConnectionState::TimeOfRoom(const Connection::TimeCoordinationResponse& response, DateTime arrived,
                                    TimeSpan travelTime) const {
    return response.Now + Sim->GetFrameTimeSpan(travelTime + (_clock.UtcNow() - arrived));
}

void ConnectionState::CoordinateTime(const Connection::TimeCoordinationResponse& response, DateTime arrived) {
    CoordinateTime(TimeOfRoom(response, arrived, TimeSpan{(arrived - response.RequestTime).ticks >> 1}));
}

void ConnectionState::CoordinateTime(SimTime now) {
    Sim->CoordinateTime(now);
    RoomSim->CoordinateTime(now);
}

void ConnectionState::Reset() {
    Connection = nullptr;
    RoomSim = nullptr;
    Sim = nullptr;
}

} // namespace Vintrel::Sim::ZidorSim
