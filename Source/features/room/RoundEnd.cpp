// However a round ends for the player, it ends here, and once.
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
    const auto room = Room();
    return RoundOver->Value() || !room || (room->TotalBingos() > 0 && room->RemainingBingos() < 1) ||
           room->GetTimeToTarget(room->RoundEndTime()) <= TimeSpan::Zero;
}

void ZidorRoomDataProvider::ZidorRoundEnded(bool userExit, const std::string& reason) {
    if (!_roundOverReason.empty()) {
        QzLogger::LogError(
            "ZidorRoomDataProvider",
            "Call to ZidorRoundEnded when round is already over: \n Previous Reason: {0} \n This Reason: {1}",
            _roundOverReason, reason);
        return;
    }
    _roundOverReason = reason;
    Trigger("zidor_round_end");
    _audio->StopMusic();
    _audio->PostEvent("Stop_ui_bonus_idle");
    if (!IsSingle()) {
        _audio->PostEvent("Play_stinger_ui_match_end");
        _audio->PostEvent("Play_ambience_crowd_game_end_positive");
    }
    _audio->SetSwitch("ambience_crowd_chatter", userExit ? "excitement_00" : "excitement_01");
    if (userExit) _audio->PostEvent("Stop_ambience_crowd_chatter"); // else the awards let the crowd go

    _pendingDaubs.clear();
    _heldDaubs.clear();
    _startGameplayEvent.reset();
    ZidorGameConnection->Cleanup();
    _ballCallManager->Cleanup();
    _audioManager->Cleanup();
    const auto sim = Sim();
    PublishGlobal(Sim::ClientEventDomains::Presentation(),
                  ZidorRoundEndEvent{sim ? sim->Now() : SimTime::MaxValue, userExit});
    if (IsSingle() && !userExit)
        Run(ShowRoundOverAfterEffects());
    else
        ShowRoundOver();
}

Task<> ZidorRoomDataProvider::ShowRoundOverAfterEffects() {
    const auto sim = Sim();
    if (!co_await WaitUntil([this] { return _zidorEffects == 0; }, TIME_OUT_DELAY_SHOW_ROUND_END))
        QzLogger::LogError("ZidorRoomDataProvider", "ZidorRoundEnded: {0} bingo effects have not ended", _zidorEffects);
    if (Sim() == sim) ShowRoundOver();
}

void ZidorRoomDataProvider::ShowRoundOver() {
    if (const auto data = SingleRoomData()) _audio->PostEvent(data->RoundOverSound);
    RoundOver->Set(true);
}

void ZidorRoomDataProvider::OnExitZidor() {
    const auto exit = [self = WeakTo(this)] {
        const auto room = self.Lock();
        if (!room || !room->_roundOverReason.empty()) return; // it has ended meanwhile
        QzLogger::LogNormal("ZidorRoomDataProvider", "OnExitZidor");
        room->ZidorRoundEnded(true, "User Pressed Exit Button");
        room->Run(room->CheckAndDispatchAsync(New<Vintrel::Sim::ZidorSim::ExitGameCmd>()));
    };
    _panels.Lock()->ActivateGenericMessageBox(UILayerId::LocalPopupLayer5, "Are You Sure?", "Leave the game early?",
                                              false, StackInsertPosition::Active,
                                              {{.ButtonText = TextOf(BuiltInLocStrings::YES), .ButtonCallback = exit},
                                               {.ButtonText = TextOf(BuiltInLocStrings::CANCEL)}});
}

void ZidorRoomDataProvider::ConnectionLostExit() {
    if (_roundOverReason.empty()) ZidorRoundEnded(true, "Connection lost - end of game");
}

void ZidorRoomDataProvider::OnZidorSessionEnded(const ZidorSessionEnded&) {
    BingosRemaining->Set(0);
    if (_roundOverReason.empty()) ZidorRoundEnded(false, "Received SessionEnded from the server");
}

void ZidorRoomDataProvider::OnHideZidorRoom() {
    _panels.Lock()->CloseAllTapTips();
    ShowDialog->Set(false);
}

void ZidorRoomDataProvider::OnAppStateChanged(const AppStateChangedEvent& event) {
    if (event.StateChange == AppStateChange::Unpaused && _roundOverReason.empty() && Sim()) Run(ResumeRound());
}

Task<> ZidorRoomDataProvider::ResumeRound() {
    if (_zidorService->RequiresReconnect())
        co_await ZidorGameConnection->CheckConnection();
    else
        co_await _zidorService->ResyncTimeAsync(cResyncTimeout);
}

Task<bool> ZidorRoomDataProvider::WaitUntil(std::function<bool()> isOver, TimeSpan limit) const {
    const TimeSpan start = _clock->Elapsed();
    while (!isOver()) {
        if (_clock->Elapsed() - start > limit) co_return false;
        co_await Yield();
    }
    co_return true;
}

} // namespace Brackwen::Client
