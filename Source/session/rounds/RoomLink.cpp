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
    _unsent.clear();
    _sent.clear();
    _missedBingos.clear();
}

// Notifies the host if the player leaves during a round. Otherwise, the host would wait for the player to come back.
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
    _timeRequestsLeft = cMaxTimeRequests;
    connection->Send(New<Connection::TimeCoordinationRequest>(_services.Clock.UtcNow()));
    co_return co_await WaitForTime(timeout, connection);
}

Task<bool> RoomLink::OpenAsync(Ref<ZidorSimDTO> round, bool isReconnect, int32_t timeout) {
    _knowsTime = false;
    _timeRequestsLeft = cMaxTimeRequests;
    DeferredClient::ForgetTask(SendHandshakeAsync(std::move(round), isReconnect));
    co_return co_await WaitForTime(timeout);
}

Task<> RoomLink::SendHandshakeAsync(Ref<ZidorSimDTO> round, bool isReconnect) {
    _attempt.Cancel(); // otherwise, the new attempt would wait until the earlier one has ended
    _attempt = {};
    const CancellationToken attempt = _attempt.GetToken();
    const auto onFailure = [self = WeakTo(this), attempt](const std::exception_ptr& failure) {
        if (const Ref<RoomLink> link = self.Lock(); link && !attempt.IsCancellationRequested())
            link->OnFailure(failure);
    };
    const auto handshake = New<Connection::Handshake>();
    handshake->ConnectionID = std::to_string(_seat->QzID);
    handshake->PlayerSessionID = _seat->PlayerSessionID;
    handshake->SimDTO = std::move(round);
    handshake->ReconnectAttempt = isReconnect;
    try {
        const Ref<TcpSocket> socket = co_await _connector.Run(
            [ip = _seat->IP, port = _seat->Port, attempt] { return TcpSocket::Connect(ip, port, attempt); });
        if (attempt.IsCancellationRequested()) co_return;
        // Disconnects without notifying the host, even if the old connection still works. Once the round is over, the
        // host pays players who end their connection, and doesn't let them back in.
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
        _state->Connection->Send(handshake);
        _waitingSince = _services.Clock.Elapsed();
        _requiresReconnect = false;
    } catch (...) {
        onFailure(std::current_exception());
    }
}

// Waits for the room's time, the last message that a round needs before it can start or continue. `requester` is the
// connection that has requested the time. If it is lost, the wait ends, because there will be no response. The timeout
// applies to each message from the room, because one may take seconds over a slow connection.
Task<bool> RoomLink::WaitForTime(int32_t timeout, Ref<Connection> requester) {
    const auto isLost = [&] { return requester && (requester != _state->Connection || !requester->Connected()); };
    const TimeSpan maxWait = TimeSpan::FromMilliseconds(timeout);
    _waitingSince = _services.Clock.Elapsed();
    while (!_knowsTime && !isLost() && _services.Clock.Elapsed() - _waitingSince < maxWait) {
        co_await Yield();
        _state->HandleReceived();
    }
    if (!_knowsTime && !isLost()) {
        if (_state->Connection) _state->Connection->Disconnect(); // without notifying the host: the player will be back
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
    if (!_seat || !_state->Sim) return; // a round on this phone has no host
    command->CommandTime = _state->Sim->Now();
    _unsent.push_back(command);
    SendUnsent();
}

void RoomLink::SendUnsent() {
    while (!_unsent.empty() && !_isCatchingUp && _state->Connection && IsConnected()) {
        const Ref<ZidorSimCommand> command = _unsent.front();
        _state->TrySendSimCommand(command);
        if (!_state->Connection->Socket()->Connected()) return;
        _unsent.pop_front();
        if (command.As<DaubSpaceCmd>() || command.As<ActivatePowerupCmd>() || command.As<JoinRoomCmd>())
            _sent.push_back(command);
    }
}

void RoomLink::ResendMissing(Connection& connection, const ZidorSim& copy) const {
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
// at most a quarter of a second, and doesn't advance it at all while a command waits for the server. Without the room's
// time, all later balls would appear late.
void RoomLink::RequestTimeIfBehind() {
    static constexpr TimeSpan cMaxBehind = TimeSpan::FromMilliseconds(500);
    if (!_knowsTime || !_state->Sim || !_state->Connection || ClockAheadOfRound() - _clockAhead < cMaxBehind) return;
    _clockAhead = ClockAheadOfRound();
    _state->Connection->Send(New<Connection::TimeCoordinationRequest>(_services.Clock.UtcNow()));
}

Ref<RoomNews> RoomLink::Receive() {
    RequestTimeIfBehind();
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
        ResendMissing(connection, *sim);
        _received.push_back(New<RoomNews>(sim)); // queued after the old connection's messages
    }
    state.AttachToSim(sim);
    _isCatchingUp = false;
    SendUnsent();
    connection.Send(New<Connection::TimeCoordinationRequest>(_services.Clock.UtcNow()));
    _waitingSince = _services.Clock.Elapsed();
}

// Normally, the response is assumed to have taken half of the round trip. After an interruption, however, the request
// may have arrived late. The player's round would then be ahead of the room, and the room refuses daubs of balls that
// it hasn't called yet. So a slow response only provides bounds for the room's time. The round's time is clamped to
// these bounds, so that called balls stay on the screen if possible, and the time is requested again.
void RoomLink::HandleData(Connection& connection, ConnectionState& state,
                          const Ref<Connection::TimeCoordinationResponse>& response, DateTime arrived) {
    static constexpr TimeSpan cSlow = TimeSpan::FromMilliseconds(500);
    if (!state.Sim) return;
    const TimeSpan roundTrip = arrived - response->RequestTime;
    if (roundTrip <= cSlow) {
        state.CoordinateTime(*response, arrived);
    } else {
        const SimTime earliest = state.TimeOfRoom(*response, arrived, TimeSpan{cSlow.ticks / 2}),
                      latest = state.TimeOfRoom(*response, arrived, roundTrip);
        state.CoordinateTime(std::clamp(state.Sim->Now(), earliest, latest));
        if (_timeRequestsLeft-- > 0)
            connection.Send(New<Connection::TimeCoordinationRequest>(_services.Clock.UtcNow()));
    }
    _clockAhead = ClockAheadOfRound();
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
