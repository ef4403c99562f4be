#pragma once
// One side's state of a player's round: the connection, the player's simulation and the room. On the client, the state
// outlives its connections, so the player continues with the same simulation after a reconnect.
//
//     class GameService : public IClient { … };
//     auto state = New<ConnectionState>(service, clock);                    // both must outlive the state
//     state->CreateConnection("203.0.113.7", 7777, {.cache = builder->CreateMessageCache()});
//     state->Connection->Send(handshake);
//     state->HandleReceived();                                              // call regularly; notifies the service
//
// Received messages are queued for HandleReceived(), so only the thread that runs the simulations handles them.
#include "game/zidor/room/Connection.h"
#include "game/zidor/room/RoomCommands.h"
#include "runtime/time/Clock.h"

#include <deque>

namespace Vintrel::Sim::ZidorSim {

class ZidorRoomSim;
class ZidorSimCommand;

class IConnection {
public:
    virtual ~IConnection() = default;
    virtual void HandleConnectionError(Connection& connection, ConnectionState& state, Connection::Error error) = 0;
    virtual void HandleDisconnect(Connection& connection, ConnectionState& state, Connection::DisconnectType type) = 0;
};

class IClient : public IConnection {
public:
    virtual void HandleData(Connection& connection, ConnectionState& state, const Ref<ZidorSim>& sim) = 0;
    virtual void HandleData(Connection& connection, ConnectionState& state,
                            const Ref<Connection::TimeCoordinationResponse>& response, DateTime arrived) = 0;
    virtual void HandleData(Connection& connection, ConnectionState& state,
                            const Ref<RoomCommands::Command>& command) = 0;
};

class IServer : public IConnection {
public:
    virtual void HandleData(Connection& connection, ConnectionState& state,
                            const Ref<Connection::Handshake>& handshake) = 0;
    virtual void HandleData(Connection& connection, ConnectionState& state,
                            const Ref<Connection::TimeCoordinationRequest>& request) = 0;
    virtual void HandleData(Connection& connection, ConnectionState& state, const Ref<ZidorSimCommand>& command) = 0;
};

class ConnectionState final : public Object {
public:
    using Options = Qz::Multiplayer::SocketConnectionOptions;

    ConnectionState(IClient& client, const IClock& clock) : _callbacks(client), _client(&client), _clock(clock) {}
    ConnectionState(IServer& server, const IClock& clock) : _callbacks(server), _server(&server), _clock(clock) {}
    ~ConnectionState() override; // stops receiving; afterwards, objects used by the options may be destroyed

    // Replaces the current connection. The old connection ends without calling HandleDisconnect on this side.
    const Ref<class Connection>& CreateConnection(const std::string& address, int32_t port, Options options);
    const Ref<class Connection>& CreateConnection(Ref<Qz::Multiplayer::TcpSocket> socket, Options options);
    void HandleReceived();
    void HandleDisconnect(class Connection& connection, Connection::DisconnectType type);

    void HandleCommand(RoomCommands::Command& command); // passes the command to the room, if it still exists
    void TrySendSimCommand(const Ref<ZidorSimCommand>& command);
    void AttachToSim(const Ref<ZidorSim>& sim);
    // Sets the clocks of both simulations, assuming that the response took half of the round-trip time.
    void CoordinateTime(const Connection::TimeCoordinationResponse& response, DateTime arrived);
    void CoordinateTime(SimTime now);
    // Returns the current time in the room, assuming that the response took `travelTime` to arrive.
    SimTime TimeOfRoom(const Connection::TimeCoordinationResponse& response, DateTime arrived,
                       TimeSpan travelTime) const;
    void Reset();

    Ref<class Connection> Connection;
    Ref<ZidorRoomSim> RoomSim;
    Ref<ZidorSim> Sim;

private:
    struct Received {
        Ref<class Connection> From;
        Value Data;
        DateTime Arrived;
    };
    // Receiving threads only hold references to the inbox, never to the ConnectionState. Therefore, the state and its
    // simulations are always destroyed on the thread that runs the simulations.
    struct Inbox final : Object {
        std::mutex Mutex;
        std::deque<Received> Messages;
    };
    using DataHandler = std::function<void(ConnectionState&, const Received&)>;
    template<class T> static std::pair<const Type* const, DataHandler> ForServer();
    template<class T> static std::pair<const Type* const, DataHandler> ForClient();
    static const DataHandler* FindHandler(const Type& type);
    void HandleMessage(const Received& received);

    IConnection& _callbacks;
    IClient* const _client = nullptr; // either `_client` or `_server` is null
    IServer* const _server = nullptr;
    const IClock& _clock;
    const Ref<Inbox> _inbox = New<Inbox>();
};

} // namespace Vintrel::Sim::ZidorSim
