// Where popups lead the player: to a room or casino that was just unlocked, or back to the previous place.
#include "features/lobby/CasinoVisit.h"
#include "game/adventures/AdventurePoint.h"
#include "screens/ui/toasts/ToasterManager.h"

namespace Brackwen::Client {

void CasinoVisit::ReturnFromPopups() {
    if (!_casino) {
        Try("drevask_strip_camera_zoom_out", CameraMoveParam{});
    } else if (!IsChoosing()) {
        Try("zoom_in_casino_instant",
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
    if (_hasWaitingPopups) _sequencer->RunUnsequenced([self = RefTo(this)] { return self->ShowWhatHasWaited(); });
}

// Waits until the player has closed everything that was opened in the street, and the tutorial is quiet. Gives up if
// the player goes to another place. Notices wait as long, because the first popup would cover them.
Task<> CasinoVisit::ShowWhatHasWaited() {
    static constexpr int32_t cRest = 700; // milliseconds, in which the camera comes back to the street
    struct Quiet final : Object {};
    const auto quiet = New<Quiet>();
    _services.Lock()->Resolve<ToasterManager>()->PauseToasters(quiet);
    const auto tutorial = _services.Lock()->TryResolve<ITutorialState>();
    const int32_t move = _lastMove;
    do co_await _sequencer->ScaledDelay(cRest);
    while (move == _lastMove && (_ui->StackPanelManager->HasAnyActivePanel() || (tutorial && tutorial->IsBusy())));
    if (move != _lastMove || HasCasino() || IsInRound()) co_return;
    if (std::exchange(_hasWaitingPopups, false)) Try("back_in_town");
}

// If the player follows a popup, the popups that would have come after it wait until the player is back in the street.
void CasinoVisit::OnRoomUnlockDone(const Value& move) {
    if (!move.Is<CameraMoveParam>()) return;
    _hasWaitingPopups = true;
    OnSelectCasino(move.As<CameraMoveParam>().Casino);
}

// `casino` is an AdventurePoint if the player wants to go there, and otherwise empty.
void CasinoVisit::OnCasinoUnlockDone(const Value& casino) {
    std::vector<Ref<AdventurePoint>>& unlocked = _popups->Lobby()->Unlocks->QueuedCasinoUnlocks;
    if (!unlocked.empty()) Try("drevask_strip_show_casino_unlock", std::exchange(unlocked, {}));
    if (!casino.Is<AdventurePoint>()) return;
    _hasWaitingPopups = true;
    OnSelectCasino(casino);
}

void CasinoVisit::OnSlotUnlockDone(const Value& goesThere) {
    _popups->Lobby()->Unlocks->QueuedSlotUnlocks.clear();
    if (!goesThere.Is<bool>() || !goesThere.As<bool>()) return;
    _hasWaitingPopups = true;
    CloseCardSelectDialog(true);
    Try("drevask_strip_camera_zoom_out_instant", CameraMoveParam{});
    Try("enter_slots_select");
}

} // namespace Brackwen::Client
