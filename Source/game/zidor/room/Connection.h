#pragma once
// What players and the hosts of their rooms tell each other. A player sends a Handshake, and gets his simulation with
// the room in it; he asks what time it is there; then his commands go to the host, and those of the room come back.
//
// ConnectionState.h makes connections, and hands on what they receive.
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

    // Tells the other side, and then the state. Nothing is received any more.
    void EndConnection();
};
void Describe(DescriptionOf<Connection::Error>& type);
void Describe(DescriptionOf<Connection::DisconnectType>& type);

} // namespace Vintrel::Sim::ZidorSim
