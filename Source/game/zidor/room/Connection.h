#pragma once
// The connection between a player and the host of the room, and its messages. The client sends a Handshake, and
// receives the player's simulation, including the room. Then the client requests the room's time. After that, the
// client sends the player's commands, and the host sends the room's commands.
//
// ConnectionState.h creates connections, and dispatches the messages that they receive.
#include "game/zidor/round/ZidorSimDTO.h"
#include "simulation/time/SimTime.h"
#include "simulation/transport/SocketConnection.h"

namespace Vintrel::Sim::ZidorSim {

class ConnectionState;

class Connection final : public Qz::Multiplayer::SocketConnectionOf<WeakRef<ConnectionState>> {
public:
    enum class Error : int32_t {
        RemoteDisconnect, // not an error: the other side has ended the connection
        InvalidDataType,
        InvalidSimCommandType,
        InvalidConnectionID,
        MissingGameState,
        MissingHandshake,
        TooManyHandshakes,
        OutOfSync,
        ServerShutDown,
        SessionEnded,
    };
    enum class DisconnectType : int32_t { Local, Remote }; // which side ended the connection

    class Handshake final : public Object {
    public:
        static void Describe(DescriptionOf<Handshake>& type);

        std::string ConnectionID;
        std::string PlayerSessionID; // assigned by the matchmaking
        Ref<ZidorSimDTO> SimDTO;
        bool ReconnectAttempt = false;
    };

    class TimeCoordinationRequest final : public Object {
    public:
        explicit TimeCoordinationRequest(DateTime now = {}) : RequestTime(now) {}
        static void Describe(DescriptionOf<TimeCoordinationRequest>& type);

        DateTime RequestTime; // time on the player's clock
    };

    class TimeCoordinationResponse final : public Object {
    public:
        static void Describe(DescriptionOf<TimeCoordinationResponse>& type);

        DateTime RequestTime; // copied from the request
        SimTime Now;          // time in the room
    };

    using SocketConnectionOf::SocketConnectionOf;

    // Notifies the other side, disconnects, and notifies the ConnectionState. No messages are received afterwards.
    void EndConnection();
};
void Describe(DescriptionOf<Connection::Error>& type);
void Describe(DescriptionOf<Connection::DisconnectType>& type);

} // namespace Vintrel::Sim::ZidorSim
