// What the lobby does when a button or another screen asks for it by name.
#include "features/events/EventPageDataProvider.h"
#include "features/lobby/MetaGameState.h"
#include "features/minigames/MinigameSelectDataProvider.h"
#include "features/store/StoreDataProvider.h"
#include "game/MetaSimContext.h"
#include "game/segmentation/SegmentationManager.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/ui/messages/MessageBoxDataProviders.h"

namespace Brackwen::Client {

// Returns the name in an action's parameter: a string from code, or a DataKey from a button. Empty if there is neither.
static std::string NameIn(const Value& param) {
    if (param.Is<std::string>()) return param.As<std::string>();
    if (!param.Is<ActionParams>()) return "";
    const ActionParams& sent = param.As<ActionParams>();
    if (const DataKey* key = FirstParam<DataKey>(sent)) return key->ToString();
    const std::string* text = FirstParam<std::string>(sent);
    return text ? *text : "";
}

void MetaGameState::ListenToActions() {
    using Self = MetaGameState;
    _actions.On(UI().UIActionRegistry, this,
                {{"enter_territory_state", &Self::OnEnterTerritory},
                 {"enter_quest_state", &Self::OnEnterQuests},
                 {"exit_quest_state", &Self::OnExitQuests},
                 {"enter_club_state", [](Self& self, const Value& page) { self.EnterClubs(NameIn(page)); }},
                 {"enter_club_state_to_league", [](Self& self) { self.EnterClubs("league"); }},
                 {"enter_slots_select", &Self::OnEnterSlots},
                 {"minigame_select_closed", &Self::OnLeaveSlots},
                 {"enter_store_state", [](Self& self, const Value& category) { self.EnterStore(NameIn(category)); }},
                 {"enter_store_state_to_diamonds", [](Self& self) { self.EnterStore("diamonds"); }},
                 {"enter_store_state_to_chips", [](Self& self) { self.EnterStore("chips"); }},
                 {"close_store", &Self::OnCloseStore},
                 {"open_dialog", &Self::OnOpenDialog},
                 {"event_show_main_page", &Self::OnShowEventPage},
                 {"view_lp_store", &Self::OnViewLPStore},
                 {"popup_queue_done", &Self::OnPopupsDone},
                 {"claim_time_bonus", &Self::OnClaimTimeBonus},
                 {"drevask_strip_rank_up_done", &Self::OnRankUpDone},
                 {"drevask_strip_camera_zoom_out_initiated", &Self::OnZoomOutInitiated}});
}

void MetaGameState::OnEnterTerritory() { ChangeState(MetaGameSubState::Territory); }
void MetaGameState::OnEnterQuests(const Value& page) { ChangeState(MetaGameSubState::Quests, NameIn(page)); }

// If the player came from a casino's rooms or cards, returns there: the map still shows that casino.
void MetaGameState::OnExitQuests() {
    if (_visit->IsInRound()) return;       // its awards may still have to be shown
    if (_visit->IsChoosingCards()) return; // the player is back already
    if (!_visit->HasCasino()) return ChangeState(MetaGameSubState::Territory);
    LeaveSubstate(_currentSubstate);
    _currentSubstate = MetaGameSubState::Territory;
    _data->MetaGameData->ChangeState(_currentSubstate);
    _territory->EnterSubstateForPrebingo();
    Actions().TryTriggerAction("change_sub_state_panel", _currentSubstate);
    Actions().TryTriggerAction("hide_navigationhud");
    Actions().TryTriggerAction("enter_pre_zidor_from_quest_state");
    _visit->Resume();
}

bool MetaGameState::IsOpen(const ProtoMiscellaneous::Requirement& opens, const char* tapTipId) const {
    if (!opens) return true;
    const auto report = opens->GenerateReport(New<MetaSimContext>(Sim()));
    if (report.AllRequirementsMet) return true;
    Services()->Resolve<QzAudioManager>()->PostEvent("Play_ui_cant_do");
    if (report.VisibleRequirementStatuses.empty()) return false;
    const auto tip = New<GenericTapTipIntent>();
    tip->Title = TextOf(report.VisibleRequirementStatuses.front().UserMessage);
    tip->Message = TextOf(report.VisibleRequirementStatuses.front().UserMessageDescription);
    UI().StackPanelManager->ActivateTapTip(tapTipId, tip);
    return false;
}

void MetaGameState::EnterClubs(const std::string& page) {
    if (IsOpen(Misc()->ClubUnlockReqs, "GuildLocked") && _guilds->CanEnter())
        ChangeState(MetaGameSubState::Guild, page);
}

void MetaGameState::OnEnterSlots() {
    if (_visit->IsInRound() || !IsOpen(Misc()->MinigamesUnlockReqs, "SlotsLocked")) return;
    // The club's pages would be visible around the minigames, and could be tapped there.
    if (_currentSubstate == MetaGameSubState::Guild) ChangeState(MetaGameSubState::Territory);
    // A casino's dialogs are closed for the same reason. At the quests they are closed already, and OnExitQuests still
    // has to return to them.
    if (_currentSubstate == MetaGameSubState::Territory) _visit->Leave();
    UI().StackPanelManager->Open<MinigameSelectDataProvider>();
    Actions().TryTriggerAction("enter_slots_state");
}

// The store opens above the dialog from which the player comes.
void MetaGameState::EnterStore(const std::string& category) {
    const auto store = Services()->TryResolve<IStore>();
    if (!store) return;
    store->Open(category, StoreLayer(*UI().StackPanelManager));
    Actions().TryTriggerAction("enter_shop");
}

void MetaGameState::OnOpenDialog(const Value& panel) {
    UI().StackPanelManager->ActivatePanel(NameIn(panel), UILayerId::LocalPopupLayer4,
                                          {{&TypeOf<InfoDialogDataProvider>(), New<InfoDialogIntent>()}});
}

void MetaGameState::OnShowEventPage(const EventPopupParam& param) {
    const auto& [event, entryType, whenClosed] = param;
    const std::string page = PageOf(event);
    if (page.empty()) return;
    const auto intent = New<EventPageIntent>();
    intent->Event = event;
    intent->EntryType = entryType;
    UI().StackPanelManager->ActivatePanel(
        page, UILayerId::LocalPopupLayer4, {{&TypeOf<EventPageDataProvider>(), intent}}, StackInsertPosition::Active,
        [closed = whenClosed](BrackwenStackedPanel& panel) { panel.CloseAction = closed; });
    _news->PlayCue("event_room_hub");
}

void MetaGameState::OnViewLPStore(const Value& what) {
    BrackwenStackPanelManager& panels = *UI().StackPanelManager;
    if (!Misc()->LPStoreActive) {
        panels.ActivateComingSoonMessage();
    } else if (NameIn(what) == "show_ad") {
        _loyaltyAdPanelId = panels.ActivatePanel("LoyaltyAd", UILayerId::LocalPopupLayer6);
    } else if (NameIn(what) == "show_store") {
        panels.DeactivatePanel(UILayerId::LocalPopupLayer6, _loyaltyAdPanelId);
        panels.ActivatePanel("LPStore", UILayerId::LocalPopupLayer6);
        constexpr const char* cSound = "lp_store"; // live events may have their own
        if (!_news->PlayCue(cSound)) Services()->Resolve<QzAudioManager>()->PostEvent(cSound);
    }
}

// A new star may unlock rooms. If the player is choosing a room or cards, the casino's dialogs show that themselves.
void MetaGameState::OnRankUpDone() {
    if (!_visit->IsChoosing()) Actions().TryTriggerAction("check_for_room_unlock_popup");
}

void MetaGameState::OnPopupsDone() {
    if (_currentSubstate == MetaGameSubState::Territory && !_visit->IsInRound()) _visit->ReturnFromPopups();
}

void MetaGameState::OnZoomOutInitiated() {
    Commands().Dispatch(New<EvaluateSegmentationTreesCmd>());
    _visit->ForgetCasino();
}

} // namespace Brackwen::Client
