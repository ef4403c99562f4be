#pragma once
// The connection between the player's round and its room, if the room isn't on this phone. The room's host sends the
// simulation of the round, with which the player continues after each reconnect.
//
//     link->Reset();                                                          // for a new round
//     if (Ref<ZidorSim> sim = co_await link->ConnectAsync(seat, round, 5000)) …
//     link->Send(command);                                                    // as soon as there is a connection
//     while (const auto news = link->Receive()) …                             // once a frame; queue it for Apply(*news)
//     if (link->RequiresReconnect()) co_await link->ReconnectAsync(2000, false);
//     link->End();
//
// A connection may be dead for a while before this is noticed, and lose what is sent. So the link remembers the
// commands that matter, and sends them again to a host that doesn't know of them.
//
// Everything here happens on the main thread, except for waiting for a connection.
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

// News from the room, which are queued like the player's commands until RoomLink::Apply handles them.
struct RoomNews final : Object, ISimCommand {
    explicit RoomNews(Ref<RoomCommand> command) : Command(std::move(command)) {}
    explicit RoomNews(Ref<ZidorSim> player) : Player(std::move(player)) {}
    const Ref<RoomCommand> Command; // null after a reconnect
    const Ref<ZidorSim> Player;     // set after a reconnect: what the room's host knows of the player
};

class RoomLink final : public Object, private Vintrel::Sim::ZidorSim::IClient {
public:
    static constexpr std::string_view LogChannel = "ZidorMultiplayer";

    struct Services {
        IClock& Clock; // must outlive the link, and so must MainThread
        SynchronizationContext& MainThread;
        Ref<DirectEventDispatcher> Presentation; // is told when the room's host ends the session
        Ref<ZidorSimBuilder> Rounds;
        std::function<bool()> IsNetworkReachable;
        std::function<void(const std::exception_ptr&)> Report; // gets failures that the player needn't see
    };
    struct Seat { // where the room is, and how it identifies the player
        std::string IP;
        int32_t Port = 0;
        std::string PlayerSessionID;
        int64_t QzID = 0;
    };

    explicit RoomLink(Services services) : _services(std::move(services)) { Reset(); }

    void Reset(); // forgets the previous round, including commands that weren't sent
    void End();

    // Timeouts are in milliseconds, and apply to each of the room's answers. ConnectAsync returns null if the room
    // didn't answer. `round` is null if the room has the round's data already.
    Task<Ref<ZidorSim>> ConnectAsync(Seat seat, Ref<ZidorSimDTO> round, int32_t timeout);
    Task<bool> ReconnectAsync(int32_t timeout, bool evenIfConnected);
    Task<bool> ResyncTimeAsync(int32_t timeout); // true also if the player is in no room
    bool RequiresReconnect() const;
    bool IsConnected() const { return _services.IsNetworkReachable() && !RequiresReconnect(); }
    // Whether another thread may be reading a message. That thread looks up content, which mustn't change in the
    // meantime.
    bool IsListening() const { return static_cast<bool>(_state->Connection); }

    void Send(const Ref<ZidorSimCommand>& command); // sends the command later if there is no connection
    void SendKept();
    Ref<RoomNews> Receive(); // returns the room's next message, or null if there is none yet
    void Apply(const RoomNews& news);
    // Returns the player's bingos that only became known through a reconnect, each of them once.
    std::vector<LocalPlayerCalledZidorEvent> TakeMissedBingos() { return std::exchange(_missedBingos, {}); }

    const Ref<ZidorSim>& Sim() const noexcept { return _state->Sim; } // null before the room has sent it

private:
    static constexpr int32_t cMaxQuestions = 5;

    using Connection = Vintrel::Sim::ZidorSim::Connection;
    using ConnectionState = Vintrel::Sim::ZidorSim::ConnectionState;

    Task<bool> OpenAsync(Ref<ZidorSimDTO> round, bool isReconnect, int32_t timeout);
    Task<> GreetAsync(Ref<ZidorSimDTO> round, bool isReconnect);
    Task<bool> WaitForTime(int32_t timeout, Ref<Connection> asked = {});
    void SendAgain(Connection& connection, const ZidorSim& copy) const;
    void KeepUp();
    TimeSpan ClockAhead() const {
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
    Ref<ConnectionState> _state;      // a new one for each round
    CancellationTokenSource _attempt; // the latest attempt to connect: results of earlier ones are ignored
    bool _requiresReconnect = false;
    bool _knowsTime = false;    // false while the link waits for the room's time
    int32_t _questionsLeft = 0; // how often to ask for the room's time again if its answers are slow
    TimeSpan _clockAhead;       // ClockAhead() when the round's time was last set or requested
    TimeSpan _waitingSince;     // when the wait for the room's next answer began
    bool _isCatchingUp = false; // the host hasn't said yet what it knows of the player
    std::deque<Ref<RoomNews>> _received;
    std::deque<Ref<ZidorSimCommand>> _kept;  // commands that can't be sent yet
    std::vector<Ref<ZidorSimCommand>> _sent; // commands that join, daub or use powerups
    std::vector<LocalPlayerCalledZidorEvent> _missedBingos;
    ThreadPool _connector{1}; // destroyed first
};

} // namespace Brackwen::Client
