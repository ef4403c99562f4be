#pragma once
// The connection between the player's round and a room on a remote host. The host sends the simulation of the round
// when the player connects, and an updated copy after each reconnect.
//
//     link->Reset();                                                          // for a new round
//     if (Ref<ZidorSim> sim = co_await link->ConnectAsync(seat, round, 5000)) …
//     link->Send(command);                                                    // sent once there is a connection
//     while (const auto news = link->Receive()) …                             // every frame; queue it for Apply(*news)
//     if (link->RequiresReconnect()) co_await link->ReconnectAsync(2000, false);
//     link->End();
//
// It may take a while to notice that a connection is dead, and commands sent in the meantime are lost. So the link
// remembers the important commands. After a reconnect, it resends those that the host hasn't received.
//
// All functions must be called on the main thread.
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

// A message from the room. It is queued with the player's commands until RoomLink::Apply() handles it.
struct RoomNews final : Object, ISimCommand {
    explicit RoomNews(Ref<RoomCommand> command) : Command(std::move(command)) {}
    explicit RoomNews(Ref<ZidorSim> player) : Player(std::move(player)) {}
    const Ref<RoomCommand> Command; // null after a reconnect
    const Ref<ZidorSim> Player;     // set after a reconnect: the host's copy of the player
};

class RoomLink final : public Object, private Vintrel::Sim::ZidorSim::IClient {
public:
    static constexpr std::string_view LogChannel = "ZidorMultiplayer";

    struct Services {
        IClock& Clock; // must outlive the link, like MainThread
        SynchronizationContext& MainThread;
        Ref<DirectEventDispatcher> Presentation; // receives an event when the room's host ends the session
        Ref<ZidorSimBuilder> Rounds;
        std::function<bool()> IsNetworkReachable;
        std::function<void(const std::exception_ptr&)> Report; // called with failures that aren't shown to the player
    };
    struct Seat { // the room's address, and the ids by which it knows the player
        std::string IP;
        int32_t Port = 0;
        std::string PlayerSessionID;
        int64_t QzID = 0;
    };

    explicit RoomLink(Services services) : _services(std::move(services)) { Reset(); }

    void Reset(); // forgets the previous round, including its unsent commands
    void End();

    // Timeouts are in milliseconds, and apply to each message from the room. ConnectAsync() returns null if the room
    // doesn't answer in time. `round` may be null if the room already has the round's data.
    Task<Ref<ZidorSim>> ConnectAsync(Seat seat, Ref<ZidorSimDTO> round, int32_t timeout);
    Task<bool> ReconnectAsync(int32_t timeout, bool evenIfConnected);
    Task<bool> ResyncTimeAsync(int32_t timeout); // also returns true if the round has no remote room
    bool RequiresReconnect() const;
    bool IsConnected() const { return _services.IsNetworkReachable() && !RequiresReconnect(); }
    // Returns whether another thread may be reading a message. That thread looks up content, so the content mustn't
    // change in the meantime.
    bool IsListening() const { return static_cast<bool>(_state->Connection); }

    void Send(const Ref<ZidorSimCommand>& command); // sends the command later if there is no connection
    void SendUnsent();
    Ref<RoomNews> Receive(); // returns the room's next message, or null if there is none yet
    void Apply(const RoomNews& news);
    // Returns the player's bingos that were missed while disconnected. Each bingo is returned only once.
    std::vector<LocalPlayerCalledZidorEvent> TakeMissedBingos() { return std::exchange(_missedBingos, {}); }

    const Ref<ZidorSim>& Sim() const noexcept { return _state->Sim; } // null until the room has sent it

private:
    static constexpr int32_t cMaxTimeRequests = 5;

    using Connection = Vintrel::Sim::ZidorSim::Connection;
    using ConnectionState = Vintrel::Sim::ZidorSim::ConnectionState;

    Task<bool> OpenAsync(Ref<ZidorSimDTO> round, bool isReconnect, int32_t timeout);
    Task<> SendHandshakeAsync(Ref<ZidorSimDTO> round, bool isReconnect);
    Task<bool> WaitForTime(int32_t timeout, Ref<Connection> requester = {});
    void ResendMissing(Connection& connection, const ZidorSim& copy) const;
    void RequestTimeIfBehind();
    TimeSpan ClockAheadOfRound() const {
        return _services.Clock.Elapsed() - _state->Sim->GetElapsedTime(_state->Sim->CommandTime());
    }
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
    Ref<ConnectionState> _state;      // replaced for each round
    CancellationTokenSource _attempt; // the latest attempt to connect: results of earlier ones are ignored
    bool _requiresReconnect = false;
    bool _knowsTime = false;       // false while the link waits for the room's time
    int32_t _timeRequestsLeft = 0; // how many more times to request the room's time after slow responses
    TimeSpan _clockAhead;          // ClockAheadOfRound() when the round's time was last set or requested
    TimeSpan _waitingSince;        // when the link started to wait for the room's next message
    bool _isCatchingUp = false;    // whether the link is waiting for the host's copy of the player
    std::deque<Ref<RoomNews>> _received;
    std::deque<Ref<ZidorSimCommand>> _unsent; // commands that can't be sent yet
    std::vector<Ref<ZidorSimCommand>> _sent;  // sent joins, daubs and powerups, in case they get lost
    std::vector<LocalPlayerCalledZidorEvent> _missedBingos;
    ThreadPool _connector{1}; // destroyed first
};

} // namespace Brackwen::Client
