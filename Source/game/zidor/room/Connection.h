#pragma once
// The messages between players and the hosts of their rooms. The player's side sends a Handshake, and receives its
// simulation with the room in it. Then it asks for the room's time. After that, the player's commands go to the host,
// and the room's commands come back.
//
// ConnectionState.h creates connections, and passes on what they receive.
#include "game/zidor/round/ZidorSimDTO.h"
#include "simulation/time/SimTime.h"
#include "simulation/transport/SocketConnection.h"

namespace Vintrel::Sim::ZidorSim {

class ConnectionState;

class Connection final : public Qz::Multiplayer::SocketConnectionOf<WeakRef<ConnectionState>> {
public:
    enum class Error : int32_t {
        RemoteDisconnect, // no error: the other side has gone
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
    enum class DisconnectType : int32_t { Local, Remote }; // who ended it

    class Handshake final : public Object {
    public:
        static void Describe(DescriptionOf<Handshake>& type);

        std::string ConnectionID;
        std::string PlayerSessionID; // from the matchmaking
        Ref<ZidorSimDTO> SimDTO;
        bool ReconnectAttempt = false;
    };

    class TimeCoordinationRequest final : public Object {
    public:
        explicit TimeCoordinationRequest(DateTime now = {}) : RequestTime(now) {}
        static void Describe(DescriptionOf<TimeCoordinationRequest>& type);

        DateTime RequestTime; // by the player's clock
    };

    class TimeCoordinationResponse final : public Object {
    public:
        static void Describe(DescriptionOf<TimeCoordinationResponse>& type);

        DateTime RequestTime; // as it was in the request
        SimTime Now;          // in the room
    };

    using SocketConnectionOf::SocketConnectionOf;

    // Notifies the other side, and then the ConnectionState. Nothing is received after that.
    void EndConnection();
};
void Describe(DescriptionOf<Connection::Error>& type);
void Describe(DescriptionOf<Connection::DisconnectType>& type);

} // namespace Vintrel::Sim::ZidorSim
