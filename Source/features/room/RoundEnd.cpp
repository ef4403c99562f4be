// Implements the end of a round, whatever its cause.
#include "core/events/Publish.h"
#include "core/logging/QzLogger.h"
#include "features/room/ZidorRoomDataProvider.h"
#include "game/EventDomains.h"
#include "game/zidor/round/RoundCommands.h"
#include "screens/BuiltInLocStrings.h"

namespace Brackwen::Client {

static constexpr TimeSpan TIME_OUT_DELAY_SHOW_ROUND_END = TimeSpan::FromSeconds(10);
static constexpr int32_t cResyncTimeout = 500; // milliseconds

bool ZidorRoomDataProvider::IsRoundOver() const {
    const auto room = _round->Room();
    return RoundOver->Value() || !room || (room->TotalBingos() > 0 && room->RemainingBingos() < 1) ||
           (room->HasRoundStart() && room->GetTimeToTarget(room->RoundEndTime()) <= TimeSpan::Zero);
}

void ZidorRoomDataProvider::ZidorRoundEnded(bool userExit, const std::string& reason) {
    if (_round->HasEnded()) {
        QzLogger::LogError(
            "ZidorRoomDataProvider",
            "Call to ZidorRoundEnded when round is already over: \n Previous Reason: {0} \n This Reason: {1}",
            _round->EndReason, reason);
        return;
    }
    _round->EndReason = reason;
    if (!userExit && !_round->IsSingle() && _bingos->IsCelebrating())
        RoundContext::Run(EndAfterCelebration());
    else
        LeaveRound(userExit);
}

// The player's own bingos and jackpots are celebrated first.
Task<> ZidorRoomDataProvider::EndAfterCelebration() {
    const auto sim = _round->Sim();
    while (_bingos->IsCelebrating()) co_await Yield();
    if (OwningService() && _round->Sim() == sim) LeaveRound(false);
}

void ZidorRoomDataProvider::LeaveRound(bool userExit) {
    _round->Trigger("zidor_round_end");
    _round->Audio->StopMusic();
    _round->Audio->PostEvent("Stop_ui_bonus_idle");
    if (!_round->IsSingle()) {
        _round->Audio->PostEvent("Play_stinger_ui_match_end");
        _round->Audio->PostEvent("Play_ambience_crowd_game_end_positive");
    }
    _round->Audio->SetSwitch("ambience_crowd_chatter", userExit ? "excitement_00" : "excitement_01");
    if (userExit) _round->Audio->PostEvent("Stop_ambience_crowd_chatter"); // otherwise, the awards dialog stops it

    _daubs->ClearPendingDaubs();
    _startGameplayEvent.reset();
    // The round may end during the countdown, for example if the player leaves or returns after a long pause.
    ShowWaitingUI->Set(false);
    ShowIntroSequence->Set(false);
    _round->Panels.Lock()->DeactivatePanel(UILayerId::LocalPopupLayer5, _exitQuestion);
    ZidorGameConnection->Cleanup();
    _balls->StopListening();
    const auto sim = _round->Sim();
    PublishGlobal(Sim::ClientEventDomains::Presentation(),
                  ZidorRoundEndEvent{sim ? sim->Now() : SimTime::MaxValue, userExit});
    if (_round->IsSingle() && !userExit)
        RoundContext::Run(ShowRoundOverAfterEffects());
    else
        ShowRoundOver();
}

// Checks HasEnded() instead of the round's simulation, because the simulation may no longer be hosted while the
// winnings are being fetched.
Task<> ZidorRoomDataProvider::ShowRoundOverAfterEffects() {
    if (!co_await _round->WaitUntil([this] { return _items->RunningBingoEffects() == 0; },
                                    TIME_OUT_DELAY_SHOW_ROUND_END))
        QzLogger::LogError("ZidorRoomDataProvider", "{0} :: ZidorRoundEnded :: has been timeout SingleRoomZidor {1}",
                           "ZidorRoomDataProvider", _items->RunningBingoEffects());
    if (_round->HasEnded()) ShowRoundOver(); // otherwise, the next round has already started
}

void ZidorRoomDataProvider::ShowRoundOver() {
    if (const auto data = _round->SingleRoomData()) _round->Audio->PostEvent(data->RoundOverSound);
    RoundOver->Set(true);
}

void ZidorRoomDataProvider::OnExitZidor() {
    if (_round->HasEnded()) return; // the awards are about to be shown
    const auto exit = [self = WeakTo(this)] {
        const auto room = self.Lock();
        if (!room || room->_round->HasEnded()) return; // the round has ended in the meantime
        QzLogger::LogNormal("ZidorRoomDataProvider", "OnExitZidor");
        // Tells the lobby not to explain why the round paid nothing, because the player was warned before leaving.
        room->_round->Preferences->SetText("left_round", room->_round->Room()->SessionID());
        room->ZidorRoundEnded(true, "User Pressed Exit Button");
        RoundContext::Run(room->_round->CheckAndDispatchAsync(New<Vintrel::Sim::ZidorSim::ExitGameCmd>()));
    };
    // The scripted first round pays nothing before its bingo, which ends it.
    const std::string question =
        _round->IsScriptedGame->Value()
            ? Translated("Leave the game early?<br>Your bet is lost.")
            : Translated("Leave the game early?<br>Your bet is lost, but you keep what you have won.");
    _exitQuestion = _round->Panels.Lock()->ActivateGenericMessageBox(
        UILayerId::LocalPopupLayer5, Translated("Are You Sure?"), question, false, StackInsertPosition::Active,
        {{.ButtonText = TextOf(BuiltInLocStrings::YES), .ButtonCallback = exit},
         {.ButtonText = TextOf(BuiltInLocStrings::CANCEL)}});
}

void ZidorRoomDataProvider::ConnectionLostExit() {
    if (!_round->HasEnded()) ZidorRoundEnded(true, "Connection lost - end of game");
}

void ZidorRoomDataProvider::OnZidorSessionEnded(const ZidorSessionEnded&) {
    BingosRemaining->Set(0);
    if (!_round->HasEnded()) ZidorRoundEnded(false, "Received SessionEnded from the server");
}

void ZidorRoomDataProvider::OnHideZidorRoom() {
    _round->Panels.Lock()->CloseAllTapTips();
    ShowDialog->Set(false);
}

void ZidorRoomDataProvider::OnAppStateChanged(const AppStateChangedEvent& event) {
    if (event.StateChange == AppStateChange::Unpaused && !_round->HasEnded() && _round->Sim())
        RoundContext::Run(ResumeRound());
}

Task<> ZidorRoomDataProvider::ResumeRound() {
    if (_round->Service->RequiresReconnect())
        co_await ZidorGameConnection->CheckConnection();
    else
        co_await _round->Service->ResyncTimeAsync(cResyncTimeout);
}

} // namespace Brackwen::Client
