#pragma once
// One side's view of a round: the connection, the player's simulation and the room. The player's side outlives its
// connections: after a reconnect, the player continues with the same simulation.
//
//     class GameService : public IClient { … };
//     auto state = New<ConnectionState>(service, clock);                    // both have to outlive it
//     state->CreateConnection("203.0.113.7", 7777, {.cache = builder->CreateMessageCache()});
//     state->Connection->Send(handshake);
//     state->HandleReceived();                                              // again and again: calls the service
//
// Received messages wait for HandleReceived(), in order, so only the thread that runs the simulations touches them.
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

    ConnectionState(IClient& client, const IClock& clock) : _side(client), _client(&client), _clock(clock) {}
    ConnectionState(IServer& server, const IClock& clock) : _side(server), _server(&server), _clock(clock) {}
    ~ConnectionState() override; // stops receiving. After that, what the options refer to may be destroyed

    // Replaces the current connection, which ends without notifying this side.
    const Ref<class Connection>& CreateConnection(const std::string& address, int32_t port, Options options);
    const Ref<class Connection>& CreateConnection(Ref<Qz::Multiplayer::TcpSocket> socket, Options options);
    void HandleReceived();
    void HandleDisconnect(class Connection& connection, Connection::DisconnectType type);

    void HandleCommand(RoomCommands::Command& command); // passes it to the room, if that is still there
    void TrySendSimCommand(const Ref<ZidorSimCommand>& command);
    void AttachToSim(const Ref<ZidorSim>& sim);
    // Sets the clocks of both simulations. The response is assumed to have taken half of the round trip.
    void CoordinateTime(const Connection::TimeCoordinationResponse& response, DateTime arrived);
    void CoordinateTime(SimTime now);
    // Returns the current time in the room, if the response took `underWay` to arrive.
    SimTime TimeOfRoom(const Connection::TimeCoordinationResponse& response, DateTime arrived, TimeSpan underWay) const;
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
    // Receiving threads only hold the inbox, never the ConnectionState. So the state and its simulations are always
    // destroyed on the thread that runs the simulations.
    struct Inbox final : Object {
        std::mutex Mutex;
        std::deque<Received> Messages;
    };
    using DataHandler = std::function<void(ConnectionState&, const Received&)>;
    template<class T> static std::pair<const Type* const, DataHandler> ForServer();
    template<class T> static std::pair<const Type* const, DataHandler> ForClient();
    static const DataHandler* FindHandler(const Type& type);
    void Handle(const Received& received);

    IConnection& _side;
    IClient* const _client = nullptr; // either this or `_server` is null
    IServer* const _server = nullptr;
    const IClock& _clock;
    const Ref<Inbox> _inbox = New<Inbox>();
};

} // namespace Vintrel::Sim::ZidorSim
