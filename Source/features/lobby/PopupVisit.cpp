// The part of CasinoVisit that takes the player from a popup to a newly unlocked room, casino or slot machine, or back
// to the previous place.
#include "features/lobby/CasinoVisit.h"
#include "game/adventures/AdventurePoint.h"
#include "screens/ui/toasts/ToasterManager.h"

namespace Brackwen::Client {

void CasinoVisit::ReturnFromPopups() {
    if (!_casino) {
        Trigger("drevask_strip_camera_zoom_out", CameraMoveParam{});
    } else if (!IsChoosingRoomOrCards()) {
        Trigger("zoom_in_casino_instant",
                CameraMoveParam{.CamZoomState = _room ? eCamZoomState::ZoomedInFull : eCamZoomState::ZoomedInPartial,
                                .Casino = _casino,
                                .ZidorRoom = _room});
    }
}

void CasinoVisit::ExpectPopups(bool isInStreet) {
    _hasWaitingPopups = true;
    if (isInStreet) OnBackInTown({});
}

void CasinoVisit::OnBackInTown(const Value&) {
    _hasWaitingPopups = _hasWaitingPopups || _popups->HasDeferred();
    if (_hasWaitingPopups) _sequencer->RunUnsequenced([self = RefTo(this)] { return self->ShowWaitingPopups(); });
}

// Waits until the player has closed all dialogs in the street and the tutorial is idle, then lets the popups open.
// Gives up if the player goes elsewhere. Notices are paused in the meantime, because the first popup would cover them.
Task<> CasinoVisit::ShowWaitingPopups() {
    static constexpr int32_t cCameraReturnTime = 700; // milliseconds
    struct ToasterPause final : Object {};
    const auto pause = New<ToasterPause>(); // toasters resume when `pause` is destroyed
    _services.Lock()->Resolve<ToasterManager>()->PauseToasters(pause);
    const auto tutorial = _services.Lock()->TryResolve<ITutorialState>();
    const int32_t move = _lastMove;
    do co_await _sequencer->ScaledDelay(cCameraReturnTime);
    while (move == _lastMove &&
           (_ui->StackPanelManager->HasAnyActivePanel() || _popups->IsHeld() || (tutorial && tutorial->IsBusy())));
    if (move != _lastMove || HasCasino() || IsInRound()) co_return;
    if (std::exchange(_hasWaitingPopups, false)) Trigger("back_in_town");
}

// If the player follows a popup to a new place, the remaining popups wait until the player is back in the street.
void CasinoVisit::OnRoomUnlockDone(const Value& move) {
    if (!move.Is<CameraMoveParam>()) return;
    _hasWaitingPopups = true;
    OnSelectCasino(move.As<CameraMoveParam>().Casino);
}

// `casino` is an AdventurePoint if the player wants to go there, or empty otherwise.
void CasinoVisit::OnCasinoUnlockDone(const Value& casino) {
    std::vector<Ref<AdventurePoint>>& unlocked = _popups->Lobby()->Unlocks->QueuedCasinoUnlocks;
    if (!unlocked.empty()) Trigger("drevask_strip_show_casino_unlock", std::exchange(unlocked, {}));
    if (!casino.Is<AdventurePoint>()) return;
    _hasWaitingPopups = true;
    OnSelectCasino(casino);
}

void CasinoVisit::OnSlotUnlockDone(const Value& opensSlots) {
    _popups->Lobby()->Unlocks->QueuedSlotUnlocks.clear();
    if (!opensSlots.Is<bool>() || !opensSlots.As<bool>()) return;
    _hasWaitingPopups = true;
    CloseCardSelectDialog(true);
    Trigger("drevask_strip_camera_zoom_out_instant", CameraMoveParam{});
    Trigger("enter_slots_select");
}

} // namespace Brackwen::Client
