#include "features/room/ZidorGameConnectionModel.h"

#include "core/logging/QzLogger.h"
#include "game/EventDomains.h"
#include "runtime/tasks/Delay.h"
#include "screens/frame/TaskExtensions.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(ZidorGameConnectionModel, NamedModelCollection, ConnectivityModel)

static constexpr TimeSpan cShortestAttempt = TimeSpan::FromMilliseconds(100);
static constexpr TimeSpan cMaxOfflineTimeBeforeRound = TimeSpan::FromSeconds(15);

void ZidorGameConnectionModel::Initialize(Round round) {
    Cleanup();
    _round = std::move(round);
    _roundOver = false;
    _callsWithoutConnection = 0;
    _timeWithoutConnection = {};
    _lastBallCall = _round.Clock->Elapsed();
    // When the session ends, ZidorRoomDataProvider ends the round, so there is no need to reconnect.
    _subscriber.SubscribeGlobal(
        Sim::ClientEventDomains::Presentation(),
        {this, [](ZidorGameConnectionModel& self, const ZidorSessionEnded&) { self._roundOver = true; }});
    _actions.On(_round.ActionRegistry, "new_zidor_ball", this, &ZidorGameConnectionModel::HandleNewBall);
    ConnectivityModel->Initialize(_round.Clock, _round.Config->ZidorGameCheckConnectionConfig, RefTo(this));
    ConnectivityModel->Start();
}

void ZidorGameConnectionModel::Cleanup() {
    _roundOver = true;
    _subscriber.UnsubscribeAll();
    ConnectivityModel->Stop();
    _actions.UnsubscribeAll();
    _round = {};
    _isReconnectingManually = _isReconnectingInBackground = false;
}

bool ZidorGameConnectionModel::HasConnection() const {
    return _round.IsLocal || (_round.Service && _round.Service->IsConnected());
}

bool ZidorGameConnectionModel::AllowNoConnectionPlay() const {
    if (_roundOver || !_round.Config->ZidorGameOfflineAllowPlay) return false;
    // No balls are called before the start of the round is announced, so a time limit applies instead.
    if (_round.IsAwaited() && _timeWithoutConnection >= cMaxOfflineTimeBeforeRound) return false;
    return _callsWithoutConnection < _round.Config->ZidorGameOfflineMaxBallCount ||
           _round.Clock->Elapsed() - _lastBallCall <
               TimeSpan::FromMilliseconds(_round.Config->ZidorGameOfflineBallTimeout);
}

void ZidorGameConnectionModel::HandleNewBall() {
    _lastBallCall = _round.Clock->Elapsed();
    _callsWithoutConnection = HasConnection() ? 0 : _callsWithoutConnection + 1;
}

Task<bool> ZidorGameConnectionModel::CheckConnection() {
    if (_roundOver || HasConnection()) co_return true;
    if (AllowNoConnectionPlay()) {
        StartReconnectingInBackground();
        co_return true;
    }
    int32_t timeout = _round.Config->ZidorGameAutoReconnectTimeout;
    while (true) {
        co_await TryReconnect(timeout, false);
        if (_roundOver || HasConnection()) break;
        const Choice choice = co_await AskPlayer();
        if (_roundOver || HasConnection()) break;
        HandleChoice(choice);
        if (_roundOver || choice != Choice::Retry) break;
        timeout = _round.Config->ZidorGameManualReconnectTimeout;
    }
    co_return HasConnection();
}

Task<> ZidorGameConnectionModel::TryReconnect(int32_t timeout, bool forceReconnect) {
    if (_roundOver || (!forceReconnect && !_round.Service->RequiresReconnect())) co_return;
    co_await _round.Service->ReconnectAsync(timeout, forceReconnect);
    if (!_roundOver && HasConnection()) OnConnected();
}

// All callers share one dialog and get the same answer.
Task<ZidorGameConnectionModel::Choice> ZidorGameConnectionModel::AskPlayer() {
    if (!_round.Dialogs) co_return Choice::ExitToLobby;
    if (!_question || _question.HasEnded())
        _question = _round.Dialogs->DuringGameFail([self = WeakTo(this)] {
            if (const auto connection = self.Lock()) connection->HandleChoice(Choice::RetrySpecial);
        });
    co_return co_await _question;
}

void ZidorGameConnectionModel::HandleChoice(Choice choice) {
    if (_roundOver) return;
    switch (choice) {
    case Choice::None:
    case Choice::Retry: return;
    case Choice::ExitToLobby: return ExitGame();
    case Choice::RetrySpecial: return DeferredClient::ForgetTask(ReconnectManually());
    case Choice::RestartApp: _roundOver = true; return _round.Dialogs->RestartAppDueToBadGameState();
    case Choice::Init: QzLogger::LogWarning("ZidorRoomDataProvider", "Unsupported action type: Init");
    }
}

void ZidorGameConnectionModel::ConnectionChanged() {
    if (_roundOver) return;
    if (HasConnection())
        OnConnected();
    else
        OnLostConnection();
}

void ZidorGameConnectionModel::OnConnected() {
    _round.ActionRegistry->TryTriggerAction("zidor_connection_success");
    if (_isReconnectingManually) _round.ActionRegistry->TryTriggerAction("zidor_reconnection_success");
    _isReconnectingManually = _isReconnectingInBackground = false;
    _callsWithoutConnection = 0;
    _timeWithoutConnection = {};
    _round.Service->TryProcessOfflineCommands();
}

void ZidorGameConnectionModel::OnLostConnection() {
    _round.ActionRegistry->TryTriggerAction(_isReconnectingManually ? "zidor_reconnection_failed"
                                                                    : "zidor_connection_failed");
    if (!TryExitIfOfflineAndRoundOver() && AllowNoConnectionPlay()) StartReconnectingInBackground();
}

void ZidorGameConnectionModel::StartReconnectingInBackground() {
    if (!_isReconnectingInBackground) DeferredClient::ForgetTask(ReconnectInBackground());
}

// Exits to the lobby if the round must be over by now, so that the player doesn't wait for a pointless reconnection.
// Returns whether the round is over.
bool ZidorGameConnectionModel::TryExitIfOfflineAndRoundOver() {
    if (_roundOver) return true;
    if (HasConnection() || !_round.IsOver()) return false;
    ExitGame();
    return true;
}

void ZidorGameConnectionModel::ExitGame() {
    if (std::exchange(_roundOver, true)) return;
    _round.ActionRegistry->TryTriggerAction("zidor_connection_game_over");
    const auto exit = _round.ExitToLobby; // a copy, because the call resets `_round`
    exit();
}

// Tries to reconnect for as long as the player may continue without a connection.
Task<> ZidorGameConnectionModel::ReconnectInBackground() {
    _isReconnectingInBackground = true;
    while (!_roundOver && !HasConnection() && AllowNoConnectionPlay() && !TryExitIfOfflineAndRoundOver()) {
        const TimeSpan start = _round.Clock->Elapsed();
        const int32_t timeout = _round.Config->ZidorGameBackgroundReconnectTimeout;
        co_await TryReconnect(timeout, false);
        if (!_roundOver && _round.Clock->Elapsed() - start < cShortestAttempt)
            co_await Delay(*_round.Clock, cShortestAttempt);
        if (_roundOver || HasConnection()) break;
        _timeWithoutConnection += std::min(_round.Clock->Elapsed() - start, TimeSpan::FromMilliseconds(timeout));
    }
    if (_isReconnectingInBackground) ConnectionChanged();
    _isReconnectingInBackground = false;
}

// Called when the player requests another attempt. The dialog stays open in the meantime.
Task<> ZidorGameConnectionModel::ReconnectManually() {
    if (_isReconnectingManually) co_return;
    _isReconnectingManually = true;
    const TimeSpan start = _round.Clock->Elapsed();
    const TimeSpan limit = TimeSpan::FromMilliseconds(_round.Config->ZidorGameManualReconnectTimeout);
    while (!_roundOver && !HasConnection() && _round.Clock->Elapsed() - start < limit &&
           !TryExitIfOfflineAndRoundOver()) {
        const TimeSpan attempt = _round.Clock->Elapsed();
        co_await TryReconnect(static_cast<int32_t>(limit.TotalMilliseconds()), true);
        if (!_roundOver && _round.Clock->Elapsed() - attempt < cShortestAttempt)
            co_await Delay(*_round.Clock, cShortestAttempt);
    }
    if (_isReconnectingManually) ConnectionChanged();
    _isReconnectingManually = false;
}

} // namespace Brackwen::Client
