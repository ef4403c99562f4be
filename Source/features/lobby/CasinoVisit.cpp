#include "features/lobby/CasinoVisit.h"

#include "core/logging/QzLogger.h"
#include "features/lobby/CityDataProviders.h"
#include "features/prebingo/PreZidorDataProvider.h"
#include "features/prebingo/PreZidorRoomSelectDataProvider.h"
#include "game/adventures/AdventureManager.h"
#include "screens/assets/GearUtils.h"
#include "screens/frame/CommandDispatcher.h"
#include "screens/navigation/Intents.h"

namespace Brackwen::Client {

using DeferredClient::CommandDispatcher;

static constexpr UILayerId cRoomSelectLayer = UILayerId::LocalPopupLayer3,
                           cCardSelectLayer = UILayerId::LocalPopupLayer2;

const CasinoVisit::HandledAction CasinoVisit::cActions[] = {
    {"drevask_strip_select_casino", &CasinoVisit::OnSelectCasino, true},
    {"change_sub_state_panel", &CasinoVisit::OnPageChanged},
    {"enter_pre_zidor_room_select", &CasinoVisit::OnEnterRooms, true},
    {"leaving_pre_zidor_room_select", &CasinoVisit::OnLeaveRooms, true},
    {"close_pre_zidor_room_select_quickly", &CasinoVisit::OnCloseRoomsQuickly},
    {"enter_pre_zidor_room", &CasinoVisit::OnEnterRoom, true},
    {"leaving_pre_zidor_room", &CasinoVisit::OnLeaveRoom, true},
    {"close_pre_zidor_room", &CasinoVisit::OnCloseRoom},
    {"close_pre_zidor_room_quickly", &CasinoVisit::OnCloseRoomQuickly},
    {"start_zidor_game", &CasinoVisit::OnStartGame},
    {"leaving_zidor_room", &CasinoVisit::OnLeaveRound},
    {"gameplay_state_updated_reward_report", &CasinoVisit::OnRewardsReport},
    {"check_for_room_unlock_popup", &CasinoVisit::EndRound},
    {"room_unlock_dialog_done", &CasinoVisit::OnRoomUnlockDone, true},
    {"casino_unlock_dialog_done", &CasinoVisit::OnCasinoUnlockDone, true},
    {"slot_unlock_dialog_done", &CasinoVisit::OnSlotUnlockDone, true},
    {"show_ball_loading", &CasinoVisit::OnShowBallLoading},
    {"hide_ball_loading", &CasinoVisit::OnHideBallLoading},
    {"drevask_strip_camera_zoom_out_initiated", &CasinoVisit::OnBackInTown, true},
};

CasinoVisit::CasinoVisit(const Ref<Container>& services, const Ref<PopupManagerDataProvider>& popups)
    : _services(services), _ui(services->Resolve<UIManager>().Get()),
      _sequencer(services->Resolve<DeferredClient::ISequencer>()), _gameplay(New<GameplaySubstate>(services)),
      _popups(popups) {}

void CasinoVisit::StartListening() {
    _gameplay->StartListening();
    for (const HandledAction& handled : cActions)
        _actions.On(_ui->UIActionRegistry, handled.action, this, [&handled](CasinoVisit& self, const Value& param) {
            if (!(handled.opensDialogs && self.IsInRound())) (self.*handled.handler)(param);
        });
}

void CasinoVisit::StopListening() {
    ++_lastMove; // cancels any move in progress
    _gameplay->StopListening();
    _actions.UnsubscribeAll();
}

Ref<MetaSimulation> CasinoVisit::Sim() const {
    return _services.Lock()->Resolve<ISimulationProvider<MetaSimulation>>()->Sim();
}

bool CasinoVisit::IsRoundHosted() const {
    return static_cast<bool>(_services.Lock()->Resolve<ISimulationProvider<Sim::ZidorSim>>()->Sim());
}

Task<> CasinoVisit::DispatchIfPossible(Ref<ISimCommand> command) const {
    co_await _services.Lock()->Resolve<CommandDispatcher>()->CheckAndDispatchAsync(std::move(command));
}

void CasinoVisit::ShowHud(bool all, bool resources) const {
    Trigger("set_metahud_visible", ActionParams{all, resources});
}

void CasinoVisit::OnSelectCasino(const Value& place) {
    CameraMoveParam goal;
    if (place.Is<CameraMoveParam>()) goal = place.As<CameraMoveParam>();
    if (place.Is<AdventurePoint>()) goal.Casino = place.As<Ref<AdventurePoint>>();
    if (!goal.Casino) return QzLogger::LogError("MetaGameState", "No casinos found to pan to");
    _sequencer->RunUnsequenced([self = RefTo(this), goal] { return self->GoTo(goal); });
}

// Changing the page closes the casino's dialogs, so their IDs are reset.
void CasinoVisit::OnPageChanged(const Value& page) {
    ++_lastMove;
    _cardSelectDialog = _roomSelectDialog = BrackwenStackPanelManager::cNotOpened;
    if (page.Is<MetaGameSubState>() && page.As<MetaGameSubState>() == MetaGameSubState::Territory) OnBackInTown({});
}

void CasinoVisit::ReturnToStreet() {
    ++_lastMove;
    if (IsChoosingCards()) Trigger("leaving_pre_zidor_room");
    if (_casino) Trigger("drevask_strip_camera_zoom_out_instant", CameraMoveParam{});
    CloseCardSelectDialog(true);
    CloseRoomSelectDialog(true);
}

// Closes all open panels and takes the player to the casino. If `place.Time` is set, the camera moves there first.
Task<> CasinoVisit::GoTo(CameraMoveParam place) {
    ReturnToStreet();
    Trigger("enter_territory_state");
    ++_departures; // keeps popups from opening in the street until the player has arrived
    const struct Arrival {
        Ref<CasinoVisit> visit;
        ~Arrival() { --visit->_departures; }
    } arrival{RefTo(this)};
    _ui->StackPanelManager->DeactivateAllPanels();
    _room = nullptr;
    const int32_t move = ++_lastMove;
    Trigger("show_strip_scene"); // the camera can't move while minigames hide the scene
    co_await Yield();
    if (place.Time > 0) {
        Trigger("hide_navigationhud"); // hidden while the camera moves to the casino
        Trigger("drevask_strip_camera_move_to", place);
        co_await _sequencer->ScaledDelay(TimeSpan::FromSeconds(place.Time));
    }
    if (move != _lastMove) co_return; // superseded by a newer request
    const Ref<Container> services = _services.Lock();
    if (!place.Casino->IsOpen()) {
        Trigger("show_navigationhud");
        OnBackInTown({});
        co_return ShowLockedTip(MetaServices(*services), Translated(place.Casino->Proto()->FriendlyName));
    }
    const auto rooms = services->Resolve<GearUtils>()->GetListActiveRoomHasFinishedToDownloadAB(*place.Casino);
    if (rooms.empty())
        QzLogger::LogWarning("warning", "Something strange: The activeZidorRoom < 1 at casino {0}",
                             place.Casino->Proto()->ProtoPath());
    if (rooms.size() == 1) co_return co_await EnterRoom(place.Casino, rooms.front().Proto()); // nothing to choose from
    if (std::ranges::count(rooms, GearUtils::Room(place.ZidorRoom)) &&
        place.ZidorRoom->UnlockRequirement->CheckRequirements(New<UnlockableRoomContext>(place.Casino)))
        co_return co_await EnterRoom(place.Casino, place.ZidorRoom);
    Trigger("drevask_strip_camera_zoom_in",
            CameraMoveParam{.CamZoomState = eCamZoomState::ZoomedInPartial, .Casino = place.Casino});
}

Task<> CasinoVisit::EnterRoom(Ref<AdventurePoint> casino, Ref<ProtoZidorRoom> room) {
    const int32_t move = _lastMove;
    co_await _services.Lock()->Resolve<IZidorChoices>()->ReportRoom(room);
    if (move != _lastMove) co_return;
    Trigger("drevask_strip_camera_zoom_in",
            CameraMoveParam{.CamZoomState = eCamZoomState::ZoomedInFull, .Casino = casino, .ZidorRoom = room});
}

void CasinoVisit::OnEnterRooms(const Value& move) {
    if (move.Is<CameraMoveParam>()) ShowRoomSelectDialog(move.As<CameraMoveParam>().Casino);
}

Ref<AdventurePoint> CasinoVisit::LatestVersionOf(const Ref<AdventurePoint>& casino) const {
    if (casino->Sim()) return casino;
    const auto successors = Sim()->AdventureManager()->GetAdventurePoints(casino->Proto());
    return successors.empty() ? casino : successors.front();
}

// If the casino has only one room, opens that room's card select dialog instead.
void CasinoVisit::ShowRoomSelectDialog(Ref<AdventurePoint> casino) {
    if (!casino)
        return QzLogger::LogError("MetaGameState", "ShowRoomSelectDialog called with a null AdventurePoint, ignoring.");
    casino = LatestVersionOf(casino);
    _isBackFromRound = false;
    CloseCardSelectDialog(true);
    CloseRoomSelectDialog(true);
    const auto rooms = _services.Lock()->Resolve<GearUtils>()->GetListActiveRoomHasFinishedToDownloadAB(*casino);
    if (rooms.empty()) {
        _ui->StackPanelManager->ActivateComingSoonMessage();
        Trigger("drevask_strip_camera_zoom_out", CameraMoveParam{});
        return;
    }
    if (rooms.size() == 1)
        return _sequencer->RunUnsequenced(
            [self = RefTo(this), casino, room = rooms.front().Proto()] { return self->EnterRoom(casino, room); });
    _casino = casino;
    Trigger("hide_territory_ui");
    const auto intent = New<PreZidorIntent>();
    intent->AdventurePoint = casino;
    _roomSelectDialog = _ui->StackPanelManager->ActivatePanel("PreZidorRoomSelectDialog", cRoomSelectLayer,
                                                              {{&TypeOf<PreZidorRoomSelectDataProvider>(), intent}});
}

void CasinoVisit::OnEnterRoom(const Value& move) {
    if (!move.Is<CameraMoveParam>()) return;
    const auto& [state, casino, room, time, isForced] = move.As<CameraMoveParam>();
    ShowCardSelectDialog(casino, room,
                         _isBackFromRound ? ShowPreZidorPlacement::AfterZidorGame : ShowPreZidorPlacement::Normal);
}

void CasinoVisit::ShowCardSelectDialog(Ref<AdventurePoint> casino, const Ref<ProtoZidorRoom>& room,
                                       ShowPreZidorPlacement placement) {
    if (!casino || !room)
        return QzLogger::LogError("MetaGameState", "ShowCardSelectDialog called with a null {0}, ignoring.",
                                  casino ? "ZidorRoom" : "AdventurePoint");
    casino = LatestVersionOf(casino);
    if (!casino->ActiveZidorRooms.Contains(room)) { // the room's live event has ended in the meantime
        OnLeaveRoom({});
        Trigger("drevask_strip_camera_zoom_in",
                CameraMoveParam{.CamZoomState = eCamZoomState::ZoomedInPartial, .Casino = casino});
        return;
    }
    if (IsChoosingCards() && casino == _casino) return;
    _isBackFromRound = false;
    CloseCardSelectDialog(true);
    CloseRoomSelectDialog(false);
    // The previous round's room may still be loaded.
    if (room != _room) _gameplay->ShutdownZidorRoom();
    _casino = casino;
    _room = room;
    Trigger("hide_territory_ui");
    const auto intent = New<PreZidorIntent>();
    intent->AdventurePoint = casino;
    intent->ZidorRoomProto = room;
    intent->Placement = placement;
    _cardSelectDialog = _ui->StackPanelManager->ActivatePanel(room->PreZidorDialogTemplate, cCardSelectLayer,
                                                              {{&TypeOf<PreZidorDataProvider>(), intent}});
    _sequencer->RunUnsequenced([self = RefTo(this)] { return self->EndWaitForStarEvent(); });
}

// Waits ten frames, then triggers "star_event_complete" to end the wait for a celebration of new stars. Does nothing if
// the tutorial becomes busy in the meantime.
Task<> CasinoVisit::EndWaitForStarEvent() {
    const Ref<Container> services = _services.Lock();
    const auto tutorial = services->TryResolve<ITutorialState>();
    for (int32_t frames = 0; frames < 10; ++frames) {
        co_await Yield();
        if (tutorial && tutorial->IsBusy()) co_return;
    }
    Trigger("star_event_complete");
}

void CasinoVisit::CloseRoomSelectDialog(bool isInstant) {
    _ui->StackPanelManager->DeactivatePanel(
        cRoomSelectLayer, std::exchange(_roomSelectDialog, BrackwenStackPanelManager::cNotOpened), isInstant);
}

// Also closes the powerup dialog, because it stays open behind the store if the player goes there.
void CasinoVisit::CloseCardSelectDialog(bool isInstant) {
    _services.Lock()->Resolve<IPrebingoDialogs>()->ClosePowerupRolls();
    _ui->StackPanelManager->DeactivatePanel(
        cCardSelectLayer, std::exchange(_cardSelectDialog, BrackwenStackPanelManager::cNotOpened), isInstant);
}

// Closes the whole layer, because dialogs queued behind the card select dialog, such as the mailbox, would cover the
// round.
void CasinoVisit::OnCloseRoomQuickly(const Value&) {
    _ui->StackPanelManager->DeactivateAllPanels(cCardSelectLayer);
    CloseCardSelectDialog(true);
}

void CasinoVisit::OnLeaveRoom(const Value&) {
    _gameplay->ShutdownZidorRoom();
    Trigger("re_enter_pre_zidor");
    _room = nullptr;
}

void CasinoVisit::ReopenDialogs() {
    if (_room)
        ShowCardSelectDialog(_casino, _room, ShowPreZidorPlacement::Quest);
    else
        ShowRoomSelectDialog(_casino);
}

} // namespace Brackwen::Client
