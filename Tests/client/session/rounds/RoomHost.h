#pragma once
// The host of a room of bingo, for tests: it decides there, and has a copy of its only player, who connects over the
// network of this machine.
//
//     RoomHost host(content, clock);
//     host.Frame(TimeSpan::FromMilliseconds(16));          // again and again
//     host.HangUp();                                       // the line breaks
#include "game/zidor/room/ConnectionState.h"
#include "game/zidor/round/ZidorSimBuilder.h"
#include "simulation/ISimulationProvider.h"
#include "simulation/commands/CommandHandlerRegistry.h"

namespace Vintrel::Sim::ZidorSim {

class RoomHost final : public IServer {
public:
    RoomHost(const Ref<IProtoResolver>& content, const IClock& clock);
    ~RoomHost();
    RoomHost(const RoomHost&) = delete;

    int32_t Port() const;
    void Frame(TimeSpan delta);
    void HangUp();
    const Ref<ZidorSim>& Copy() const { return _seat->Sim; } // of the player

    std::vector<Ref<Connection::Handshake>> greetings;
    std::function<Ref<ZidorSimDTO>()> fromMatchmaking; // the round of a player who doesn't bring it

private:
    SimTime Now() const { return SimTime::FromFrame(_stopwatch->ElapsedSimTime().ticks); }
    void HandleData(Connection& connection, ConnectionState& state, const Ref<Connection::Handshake>& hello) override;
    void HandleData(Connection& connection, ConnectionState& state,
                    const Ref<Connection::TimeCoordinationRequest>& request) override;
    void HandleData(Connection& connection, ConnectionState& state, const Ref<ZidorSimCommand>& command) override;
    void HandleConnectionError(Connection&, ConnectionState&, Connection::Error) override {}
    void HandleDisconnect(Connection& connection, ConnectionState& state, Connection::DisconnectType type) override;

    const int _listener;
    const Ref<AccumulatedElapsedTimeProvider> _stopwatch = New<AccumulatedElapsedTimeProvider>();
    const Ref<ZidorSimBuilder> _builder;
    const Ref<SimpleSimulationProvider<ZidorSim>> _player = New<SimpleSimulationProvider<ZidorSim>>();
    const Ref<CommandHandlerRegistry> _commands = New<CommandHandlerRegistry>();
    const Ref<ConnectionState> _seat;
};

} // namespace Vintrel::Sim::ZidorSim
