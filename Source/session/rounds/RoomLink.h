#pragma once
// The line between the player's round and its room, if that is somewhere else. The room's host sends him the simulation
// of his round once; later connections go on with the one that he has.
//
//     link->Reset();                                                          // for a new round
//     if (Ref<ZidorSim> sim = co_await link->ConnectAsync(seat, round, 5000)) …
//     link->Send(command);                                                    // as soon as there is a connection
//     while (const auto news = link->Receive()) …                             // once a frame; in its turn: Apply(*news)
//     if (link->RequiresReconnect()) co_await link->ReconnectAsync(2000, false);
//     link->End();
//
// A line may be dead for a while before anybody notices, and swallow what is sent. So the link remembers what counts of
// it, and sends it once more to a host who doesn't know of it.
//
// Everything here happens on the main thread, but for the waiting for a connection.
#include "core/events/DirectEventDispatcher.h"
#include "game/zidor/room/ConnectionState.h"
#include "game/zidor/round/RoundCommands.h"
#include "game/zidor/round/ZidorSimBuilder.h"
#include "runtime/tasks/ThreadPool.h"
#include "session/rounds/IZidorGameService.h"

namespace Brackwen::Client {

using Sim::ZidorSim;
using Vintrel::Sim::ZidorSim::ZidorSimBuilder;
using Vintrel::Sim::ZidorSim::ZidorSimCommand;
using Vintrel::Sim::ZidorSim::ZidorSimDTO;
using RoomCommand = Vintrel::Sim::ZidorSim::RoomCommands::Command;

// Something that happened in the room, on its way to the player's copy of it.
struct RoomNews final : Object, ISimCommand {
    explicit RoomNews(Ref<RoomCommand> command) : Command(std::move(command)) {}
    explicit RoomNews(Ref<ZidorSim> player) : Player(std::move(player)) {}
    const Ref<RoomCommand> Command; // or, after a reconnect,
    const Ref<ZidorSim> Player;     // what the room's host knows of him
};

class RoomLink final : public Object, private Vintrel::Sim::ZidorSim::IClient {
public:
    static constexpr std::string_view LogChannel = "ZidorMultiplayer";

    struct Services {
        IClock& Clock; // outlives the link, as the thread does
        SynchronizationContext& MainThread;
        Ref<DirectEventDispatcher> Presentation; // hears when the room's host ends the session
        Ref<ZidorSimBuilder> Rounds;
        std::function<bool()> IsNetworkReachable;
        std::function<void(const std::exception_ptr&)> Report; // gets failures that the player needn't see
    };
    struct Seat { // where the player finds his room, and by what it knows him
        std::string IP;
        int32_t Port = 0;
        std::string PlayerSessionID;
        int64_t QzID = 0;
    };

    explicit RoomLink(Services services) : _services(std::move(services)) { Reset(); }

    void Reset(); // nothing is left of the round before, whether it was sent or not
    void End();

    // Times are in milliseconds. Empty if the room didn't answer. It gets the round's data, unless it has them already.
    Task<Ref<ZidorSim>> ConnectAsync(Seat seat, Ref<ZidorSimDTO> round, int32_t timeout);
    Task<bool> ReconnectAsync(int32_t timeout, bool evenIfConnected);
    Task<bool> ResyncTimeAsync(int32_t timeout); // true also if the player is in no room
    bool RequiresReconnect() const;
    bool IsConnected() const { return _services.IsNetworkReachable() && !RequiresReconnect(); }

    void Send(const Ref<ZidorSimCommand>& command); // later, if there is no connection
    void SendKept();
    Ref<RoomNews> Receive(); // the next of the room; empty if there are none yet
    void Apply(const RoomNews& news);
    // The player's bingos that he learnt of only by a reconnect. They are given once.
    std::vector<LocalPlayerCalledZidorEvent> TakeMissedBingos() { return std::exchange(_missedBingos, {}); }

    const Ref<ZidorSim>& Sim() const noexcept { return _state->Sim; } // empty before the room has sent it

private:
    using Connection = Vintrel::Sim::ZidorSim::Connection;
    using ConnectionState = Vintrel::Sim::ZidorSim::ConnectionState;

    Task<bool> OpenAsync(Ref<ZidorSimDTO> round, bool isReconnect, int32_t timeout);
    Task<> GreetAsync(Ref<ZidorSimDTO> round, bool isReconnect);
    Task<bool> WaitForTime(int32_t timeout);
    void SendAgain(Connection& connection, const ZidorSim& copy) const;
    void Disconnect();
    void OnFailure(const std::exception_ptr& failure);

    void HandleData(Connection& connection, ConnectionState& state, const Ref<ZidorSim>& sim) override;
    void HandleData(Connection& connection, ConnectionState& state,
                    const Ref<Connection::TimeCoordinationResponse>& response, DateTime arrived) override;
    void HandleData(Connection& connection, ConnectionState& state, const Ref<RoomCommand>& command) override;
    void HandleConnectionError(Connection& connection, ConnectionState& state, Connection::Error error) override;
    void HandleDisconnect(Connection& connection, ConnectionState& state, Connection::DisconnectType type) override;

    const Services _services;
    std::optional<Seat> _seat;
    Ref<ConnectionState> _state; // a new one for each round
    int32_t _attempt = 0;        // to connect. What comes of an earlier one doesn't count
    bool _requiresReconnect = false;
    bool _knowsTime = false;    // since it was last asked for
    bool _isCatchingUp = false; // the host hasn't said yet what he knows of the player
    std::deque<Ref<RoomNews>> _received;
    std::deque<Ref<ZidorSimCommand>> _kept;  // until they can be sent
    std::vector<Ref<ZidorSimCommand>> _sent; // that he came, and his daubs and powerups
    std::vector<LocalPlayerCalledZidorEvent> _missedBingos;
    ThreadPool _connector{1}; // goes first
};

} // namespace Brackwen::Client
