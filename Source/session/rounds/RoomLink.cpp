#include "session/rounds/RoomLink.h"

#include "core/events/Publish.h"
#include "core/logging/QzLogger.h"
#include "game/zidor/round/PowerupManager.h"
#include "screens/frame/TaskExtensions.h"

namespace Brackwen::Client {

using Qz::Multiplayer::TcpSocket;
using Vintrel::Sim::ZidorSim::ActivatePowerupCmd;
using Vintrel::Sim::ZidorSim::DaubSpaceCmd;
using Vintrel::Sim::ZidorSim::JoinRoomCmd;

void RoomLink::Reset() {
    _attempt.Cancel();
    _seat.reset();
    _state = New<ConnectionState>(static_cast<IClient&>(*this), _services.Clock);
    _requiresReconnect = false;
    _isCatchingUp = false;
    _received.clear();
    _kept.clear();
    _sent.clear();
    _missedBingos.clear();
}

// Tells the host if the player leaves during a round. Otherwise, the host would wait for the player to come back.
void RoomLink::End() {
    if (_state->Sim && !_state->RoomSim->IsRoundOver()) Send(New<Vintrel::Sim::ZidorSim::ExitGameCmd>());
    Disconnect();
    _seat.reset();
}

void RoomLink::Disconnect() {
    _attempt.Cancel();
    _requiresReconnect = true;
    if (const Ref<Connection> connection = _state->Connection) connection->EndConnection();
}

// Connecting.

Task<Ref<ZidorSim>> RoomLink::ConnectAsync(Seat seat, Ref<ZidorSimDTO> round, int32_t timeout) {
    _seat = std::move(seat);
    if (co_await OpenAsync(std::move(round), false, timeout)) co_return _state->Sim;
    co_return {};
}

Task<bool> RoomLink::ReconnectAsync(int32_t timeout, bool evenIfConnected) {
    if (!_seat || !_state->Sim) co_return false;
    if (!evenIfConnected && !RequiresReconnect()) co_return static_cast<bool>(_state->Connection);
    co_return co_await OpenAsync({}, true, timeout);
}

Task<bool> RoomLink::ResyncTimeAsync(int32_t timeout) {
    const Ref<Connection> connection = _state->Connection;
    if (!_state->Sim || !connection || !connection->Connected()) co_return !_seat;
    _knowsTime = false;
    _questionsLeft = cMaxQuestions;
    connection->Send(New<Connection::TimeCoordinationRequest>(_services.Clock.UtcNow()));
    co_return co_await WaitForTime(timeout, connection);
}

Task<bool> RoomLink::OpenAsync(Ref<ZidorSimDTO> round, bool isReconnect, int32_t timeout) {
    _knowsTime = false;
    _questionsLeft = cMaxQuestions;
    DeferredClient::ForgetTask(GreetAsync(std::move(round), isReconnect));
    co_return co_await WaitForTime(timeout);
}

Task<> RoomLink::GreetAsync(Ref<ZidorSimDTO> round, bool isReconnect) {
    _attempt.Cancel(); // otherwise, the new attempt would wait until the earlier one has ended
    _attempt = {};
    const CancellationToken attempt = _attempt.GetToken();
    const auto onFailure = [self = WeakTo(this), attempt](const std::exception_ptr& failure) {
        if (const Ref<RoomLink> link = self.Lock(); link && !attempt.IsCancellationRequested())
            link->OnFailure(failure);
    };
    const auto hello = New<Connection::Handshake>();
    hello->ConnectionID = std::to_string(_seat->QzID);
    hello->PlayerSessionID = _seat->PlayerSessionID;
    hello->SimDTO = std::move(round);
    hello->ReconnectAttempt = isReconnect;
    try {
        const Ref<TcpSocket> socket = co_await _connector.Run(
            [ip = _seat->IP, port = _seat->Port, attempt] { return TcpSocket::Connect(ip, port, attempt); });
        if (attempt.IsCancellationRequested()) co_return;
        // Ends the old connection without a goodbye, even if it still works: once the round is over, the host pays
        // players who say goodbye, and doesn't let them back in.
        if (_state->Connection) _state->Connection->Disconnect();
        _state->CreateConnection(
            socket,
            {.cache = _services.Rounds->CreateMessageCache(),
             .handleLog = [](const std::string& line) { QzLogger::LogVerbose("SocketConnection", "{0}", line); },
             .handleError =
                 [&main = _services.MainThread, onFailure](const std::exception_ptr& failure) {
                     main.Post([onFailure, failure] { onFailure(failure); });
                 }});
        _isCatchingUp = isReconnect;
        _state->Connection->Send(hello);
        _waitingSince = _services.Clock.Elapsed();
        _requiresReconnect = false;
    } catch (...) {
        onFailure(std::current_exception());
    }
}

// Waits for the room's time, the last answer that a round needs before it can begin or continue. `asked` is the
// connection that requested the time: if it has ended, the answer can't come any more, and the wait ends.
// The timeout applies to each of the room's answers: over a slow line, one may take seconds.
Task<bool> RoomLink::WaitForTime(int32_t timeout, Ref<Connection> asked) {
    const auto isLost = [&] { return asked && (asked != _state->Connection || !asked->Connected()); };
    const TimeSpan patience = TimeSpan::FromMilliseconds(timeout);
    _waitingSince = _services.Clock.Elapsed();
    while (!_knowsTime && !isLost() && _services.Clock.Elapsed() - _waitingSince < patience) {
        co_await Yield();
        _state->HandleReceived();
    }
    if (!_knowsTime && !isLost()) {
        if (_state->Connection) _state->Connection->Disconnect(); // without a goodbye: the player will be back
        Disconnect();
    }
    co_return _knowsTime;
}

bool RoomLink::RequiresReconnect() const {
    return _requiresReconnect || (_state->Connection && !_state->Connection->Connected());
}

void RoomLink::OnFailure(const std::exception_ptr& failure) {
    _requiresReconnect = true;
    _services.Report(failure);
}

// The player's actions.

void RoomLink::Send(const Ref<ZidorSimCommand>& command) {
    if (!_seat || !_state->Sim) return; // the player plays alone
    command->CommandTime = _state->Sim->Now();
    _kept.push_back(command);
    SendKept();
}

void RoomLink::SendKept() {
    while (!_kept.empty() && !_isCatchingUp && _state->Connection && IsConnected()) {
        const Ref<ZidorSimCommand> command = _kept.front();
        _state->TrySendSimCommand(command);
        if (!_state->Connection->Socket()->Connected()) return;
        _kept.pop_front();
        if (command.As<DaubSpaceCmd>() || command.As<ActivatePowerupCmd>() || command.As<JoinRoomCmd>())
            _sent.push_back(command);
    }
}

void RoomLink::SendAgain(Connection& connection, const ZidorSim& copy) const {
    int32_t powerup = 0;
    const auto isKnown = [&](const Ref<ZidorSimCommand>& command) {
        if (const auto daub = command.As<DaubSpaceCmd>())
            return copy.GetZidorCard(daub->CardIndex)->GetSpace(daub->Index)->IsDaubed();
        if (command.As<JoinRoomCmd>()) return copy.RoomSim()->KnowsPlayer(copy.QzID());
        return powerup++ < copy.PowerupManager()->CurrentPowerupIndex();
    };
    for (const Ref<ZidorSimCommand>& command : _sent)
        if (!isKnown(command)) connection.Send(command);
}

// The room's messages.

// Requests the room's time if the player's round has fallen behind. This happens because a frame advances the round by
// a quarter of a second at most, and not at all while a command waits for the server. Without the room's time, the
// balls would come late from then on.
void RoomLink::KeepUp() {
    static constexpr TimeSpan cMostBehind = TimeSpan::FromMilliseconds(500);
    if (!_knowsTime || !_state->Sim || !_state->Connection || ClockAhead() - _clockAhead < cMostBehind) return;
    _clockAhead = ClockAhead();
    _state->Connection->Send(New<Connection::TimeCoordinationRequest>(_services.Clock.UtcNow()));
}

Ref<RoomNews> RoomLink::Receive() {
    KeepUp();
    if (_received.empty()) _state->HandleReceived();
    if (_received.empty()) return {};
    Ref<RoomNews> next = std::move(_received.front());
    _received.pop_front();
    return next;
}

void RoomLink::Apply(const RoomNews& news) {
    if (news.Command) return _state->HandleCommand(*news.Command);
    if (!_state->Sim) return;
    for (LocalPlayerCalledZidorEvent& bingo : _state->Sim->CatchUp(*news.Player))
        _missedBingos.push_back(std::move(bingo));
}

void RoomLink::HandleData(Connection& connection, ConnectionState& state, const Ref<ZidorSim>& sim) {
    if (!sim->RoomSim()) throw InvalidOperationException("The host has sent a round without a room.");
    const bool isReconnect = static_cast<bool>(state.Sim);
    if (isReconnect) {
        SendAgain(connection, *sim);
        _received.push_back(New<RoomNews>(sim)); // queued after the old connection's messages
    }
    state.AttachToSim(sim);
    _isCatchingUp = false;
    SendKept();
    connection.Send(New<Connection::TimeCoordinationRequest>(_services.Clock.UtcNow()));
    _waitingSince = _services.Clock.Elapsed();
}

// Usually, an answer is assumed to have taken half of the round trip. But after an interruption, the request may have
// arrived late. The player's round would then be ahead of the room, which refuses daubs of balls that it hasn't called
// yet. So a slow answer only gives bounds for the room's time. The round's time is clamped to them, which keeps the
// balls on the screen if possible, and the room is asked again.
void RoomLink::HandleData(Connection& connection, ConnectionState& state,
                          const Ref<Connection::TimeCoordinationResponse>& response, DateTime arrived) {
    static constexpr TimeSpan cSlow = TimeSpan::FromMilliseconds(500);
    if (!state.Sim) return;
    const TimeSpan underWay = arrived - response->RequestTime;
    if (underWay <= cSlow) {
        state.CoordinateTime(*response, arrived);
    } else {
        const SimTime earliest = state.TimeOfRoom(*response, arrived, TimeSpan{cSlow.ticks / 2}),
                      latest = state.TimeOfRoom(*response, arrived, underWay);
        state.CoordinateTime(std::clamp(state.Sim->Now(), earliest, latest));
        if (_questionsLeft-- > 0) connection.Send(New<Connection::TimeCoordinationRequest>(_services.Clock.UtcNow()));
    }
    _clockAhead = ClockAhead();
    _knowsTime = true;
}

void RoomLink::HandleData(Connection&, ConnectionState&, const Ref<RoomCommand>& command) {
    _received.push_back(New<RoomNews>(command));
}

void RoomLink::HandleConnectionError(Connection&, ConnectionState&, Connection::Error error) {
    if (error == Connection::Error::SessionEnded || error == Connection::Error::InvalidConnectionID)
        return PublishGlobal(_services.Presentation, ZidorSessionEnded{});
    _services.Report(std::make_exception_ptr(InvalidOperationException(Format("HandleConnectionError: {0}", error))));
}

void RoomLink::HandleDisconnect(Connection& connection, ConnectionState& state, Connection::DisconnectType type) {
    QzLogger::LogNormal(LogChannel, "DISCONNECT {0}", type);
    if (state.Connection.Get() != &connection) return;
    _attempt.Cancel();
    state.Connection = nullptr;
    _requiresReconnect = type == Connection::DisconnectType::Local;
    if (type == Connection::DisconnectType::Remote) PublishGlobal(_services.Presentation, ZidorSessionEnded{});
}

} // namespace Brackwen::Client
