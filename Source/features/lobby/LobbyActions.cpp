// The part of MetaGameState that handles actions. Buttons and other screens trigger them by name.
#include "features/events/EventPageDataProvider.h"
#include "features/lobby/MetaGameState.h"
#include "features/minigames/MinigameSelectDataProvider.h"
#include "features/store/StoreDataProvider.h"
#include "game/MetaSimContext.h"
#include "game/offers/GiftOfTheDay.h"
#include "game/segmentation/SegmentationManager.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/ui/messages/MessageBoxDataProviders.h"

namespace Brackwen::Client {

// Returns the name in an action's parameter (a string from code, or a DataKey from a button), or "" if there is none.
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

// If the player came from a casino's room or card selection, reopens it. The map still shows that casino.
void MetaGameState::OnExitQuests() {
    if (_visit->IsInRound()) return;       // the awards may not have been shown yet
    if (_visit->IsChoosingCards()) return; // the player has already returned
    if (!_visit->HasCasino()) return ChangeState(MetaGameSubState::Territory);
    LeaveSubstate(_currentSubstate);
    _currentSubstate = MetaGameSubState::Territory;
    _data->MetaGameData->ChangeState(_currentSubstate);
    _territory->EnterSubstateForPrebingo();
    Actions().TryTriggerAction("change_sub_state_panel", _currentSubstate);
    Actions().TryTriggerAction("hide_navigationhud");
    Actions().TryTriggerAction("enter_pre_zidor_from_quest_state");
    _visit->ReopenDialogs();
}

bool MetaGameState::CheckUnlocked(const ProtoMiscellaneous::Requirement& requirement, const char* tapTipId) const {
    if (!requirement) return true;
    const auto report = requirement->GenerateReport(New<MetaSimContext>(Sim()));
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
    if (CheckUnlocked(Misc()->ClubUnlockReqs, "GuildLocked") && _guilds->CanEnter())
        ChangeState(MetaGameSubState::Guild, page);
}

void MetaGameState::OnEnterSlots() {
    if (_visit->IsInRound() || !CheckUnlocked(Misc()->MinigamesUnlockReqs, "SlotsLocked")) return;
    // Otherwise, the club's pages would be visible around the minigames and would respond to taps.
    if (_currentSubstate == MetaGameSubState::Guild) ChangeState(MetaGameSubState::Territory);
    // The casino's dialogs are closed for the same reason. While the quests are open, the dialogs are already closed,
    // and OnExitQuests must still be able to reopen them.
    if (_currentSubstate == MetaGameSubState::Territory) _visit->ReturnToStreet();
    UI().StackPanelManager->Open<MinigameSelectDataProvider>();
    Actions().TryTriggerAction("enter_slots_state");
}

// Opens the store above the dialog that the player came from. The category "gift" stands for the tab that has a gift
// for the player, or for the chips if there is none.
void MetaGameState::EnterStore(const std::string& category) {
    const auto store = Services()->TryResolve<IStore>();
    if (!store) return;
    std::string tab = category == "gift" ? Sim::Meta::FindGiftTab(Sim()) : category;
    if (category == "gift" && tab.empty()) tab = "chips";
    store->Open(tab, StoreLayer(*UI().StackPanelManager));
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

void MetaGameState::OnViewLPStore(const Value& request) {
    BrackwenStackPanelManager& panels = *UI().StackPanelManager;
    if (!Misc()->LPStoreActive) {
        panels.ActivateComingSoonMessage();
    } else if (NameIn(request) == "show_ad") {
        _loyaltyAdPanelId = panels.ActivatePanel("LoyaltyAd", UILayerId::LocalPopupLayer6);
    } else if (NameIn(request) == "show_store") {
        panels.DeactivatePanel(UILayerId::LocalPopupLayer6, _loyaltyAdPanelId);
        panels.ActivatePanel("LPStore", UILayerId::LocalPopupLayer6);
        constexpr const char* cSound = "lp_store"; // live events may have their own sound for the store
        if (!_news->PlayCue(cSound)) Services()->Resolve<QzAudioManager>()->PostEvent(cSound);
    }
}

// A new star may unlock rooms. During room or card selection, the casino's dialogs announce these rooms themselves.
void MetaGameState::OnRankUpDone() {
    if (!_visit->IsChoosingRoomOrCards()) Actions().TryTriggerAction("check_for_room_unlock_popup");
}

void MetaGameState::OnPopupsDone() {
    if (_currentSubstate == MetaGameSubState::Territory && !_visit->IsInRound()) _visit->ReturnFromPopups();
}

void MetaGameState::OnZoomOutInitiated() {
    Commands().Dispatch(New<EvaluateSegmentationTreesCmd>());
    _visit->ForgetCasino();
}

} // namespace Brackwen::Client
