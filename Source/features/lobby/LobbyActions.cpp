// What the lobby does when a button or another screen asks for it by name.
#include "features/events/EventPageDataProvider.h"
#include "features/lobby/MetaGameState.h"
#include "features/minigames/MinigameSelectDataProvider.h"
#include "game/MetaSimContext.h"
#include "game/segmentation/SegmentationManager.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/ui/messages/MessageBoxDataProviders.h"

namespace Brackwen::Client {

const std::vector<MetaGameState::Listened>& MetaGameState::ListenedActions() {
    using Self = MetaGameState;
    static const std::vector<Listened> sActions = {
        {"enter_territory_state", &Self::OnEnterTerritory},
        {"enter_quest_state", &Self::OnEnterQuests},
        {"exit_quest_state", &Self::OnExitQuests},
        {"enter_club_state", &Self::OnEnterClubs},
        {"enter_club_state_to_league", &Self::OnEnterClubs},
        {"enter_slots_select", &Self::OnEnterSlots},
        {"minigame_select_closed", &Self::OnLeaveSlots},
        {"enter_store_state", &Self::OnEnterStore},
        {"enter_store_state_to_diamonds", &Self::OnEnterStore},
        {"enter_store_state_to_chips", &Self::OnEnterStore},
        {"close_store", &Self::OnCloseStore},
        {"open_dialog", &Self::OnOpenDialog},
        {"event_show_main_page", &Self::OnShowEventPage},
        {"view_lp_store", &Self::OnViewLPStore},
        {"popup_queue_done", &Self::OnPopupsDone},
        {"claim_time_bonus", &Self::OnClaimTimeBonus},
        {"drevask_strip_camera_zoom_out_initiated", &Self::OnZoomOutInitiated},
    };
    return sActions;
}

// Code sends a text, a button a key; empty if there is neither.
static std::string NameIn(const Value& param) {
    if (param.Is<std::string>()) return param.As<std::string>();
    if (!param.Is<ActionParams>()) return "";
    const ActionParams& sent = param.As<ActionParams>();
    if (const DataKey* key = FirstParam<DataKey>(sent)) return key->ToString();
    const std::string* text = FirstParam<std::string>(sent);
    return text ? *text : "";
}

void MetaGameState::OnEnterTerritory(const std::string&, const Value&) {
    if (_currentSubstate != MetaGameSubState::Territory) ChangeState(MetaGameSubState::Territory);
}

void MetaGameState::OnEnterQuests(const std::string&, const Value& page) {
    if (_currentSubstate != MetaGameSubState::Quests) ChangeState(MetaGameSubState::Quests, NameIn(page));
}

// Back to the rooms or cards from which the player came, if he did: the map stands where it stood.
void MetaGameState::OnExitQuests(const std::string&, const Value&) {
    if (_visit->IsInRound()) return; // whose awards may still wait to be shown
    if (!_visit->HasCasino()) return ChangeState(MetaGameSubState::Territory);
    LeaveSubstate(_currentSubstate);
    _currentSubstate = MetaGameSubState::Territory;
    _data->MetaGameData->ChangeState(_currentSubstate);
    _territory->EnterSubstateForPrebingo();
    Actions().TryTriggerAction("change_sub_state_panel", _currentSubstate);
    _hud->MetaHudData->navigationHUDVisible->Set(false);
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

void MetaGameState::OnEnterClubs(const std::string& action, const Value& page) {
    if (_currentSubstate == MetaGameSubState::Guild || !IsOpen(Misc()->ClubUnlockReqs, "GuildLocked") ||
        !_guilds->CanEnter())
        return;
    ChangeState(MetaGameSubState::Guild, action == "enter_club_state" ? NameIn(page) : "league");
    Services()->Resolve<QzAudioManager>()->SetMusic("music_club_zidor");
}

void MetaGameState::OnEnterSlots(const std::string&, const Value&) {
    if (!IsOpen(Misc()->MinigamesUnlockReqs, "SlotsLocked")) return;
    Services()->Resolve<QzAudioManager>()->SetMusic("music_slots_lobby");
    UI().StackPanelManager->ActivatePanel("MinigameSelectDialog", UILayerId::LocalPopupLayer2,
                                          {{&TypeOf<MinigameSelectDataProvider>(), nullptr}});
    Actions().TryTriggerAction("enter_slots_state");
}

// It opens above the dialog from which the player comes.
void MetaGameState::OnEnterStore(const std::string& action, const Value& category) {
    const auto store = ResolveIfThere<IStore>(*Services());
    if (!store) return;
    _hud->MetaHudData->showBuyPip->Set(false);
    const auto isOpen = [&](const char* panel) { return UI().StackPanelManager->IsPanelActive(panel); };
    store->Open(action.ends_with("diamonds") ? "diamonds"
                : action.ends_with("chips")  ? "chips"
                                             : NameIn(category),
                isOpen("LPStore")                    ? UILayerId::LocalPopupLayer5
                : isOpen("PreZidorRoomSelectDialog") ? UILayerId::LocalPopupLayer4
                                                     : UILayerId::LocalPopupLayer3);
    Actions().TryTriggerAction("enter_shop");
}

void MetaGameState::OnOpenDialog(const std::string&, const Value& panel) {
    UI().StackPanelManager->ActivatePanel(NameIn(panel), UILayerId::LocalPopupLayer4,
                                          {{&TypeOf<InfoDialogDataProvider>(), New<InfoDialogIntent>()}});
}

void MetaGameState::OnShowEventPage(const std::string&, const Value& param) {
    if (!param.Is<EventPopupParam>()) return;
    const auto& [event, entryType, whenClosed] = param.As<EventPopupParam>();
    const std::string page = PageOf(event);
    if (page.empty()) return;
    const auto intent = New<EventPageIntent>();
    intent->Event = event;
    intent->EntryType = entryType;
    UI().StackPanelManager->ActivatePanel(page, UILayerId::LocalPopupLayer4,
                                          {{&TypeOf<EventPageDataProvider>(), intent}}, StackInsertPosition::Active,
                                          [&](BrackwenStackedPanel& panel) { panel.CloseAction = whenClosed; });
    _news->PlayCue("event_room_hub");
}

void MetaGameState::OnViewLPStore(const std::string&, const Value& what) {
    BrackwenStackPanelManager& panels = *UI().StackPanelManager;
    if (!Misc()->LPStoreActive) {
        panels.ActivateGenericMessageBox(UILayerId::LocalPopupLayer5, "Coming Soon!", "This feature is coming soon!",
                                         true);
    } else if (NameIn(what) == "show_ad") {
        _loyaltyAdPanelId = panels.ActivatePanel("LoyaltyAd", UILayerId::LocalPopupLayer6);
    } else if (NameIn(what) == "show_store") {
        panels.DeactivatePanel(UILayerId::LocalPopupLayer6, _loyaltyAdPanelId);
        panels.ActivatePanel("LPStore", UILayerId::LocalPopupLayer6);
        Services()->Resolve<QzAudioManager>()->PostEvent("lp_store");
    }
}

void MetaGameState::OnPopupsDone(const std::string&, const Value&) {
    if (_currentSubstate == MetaGameSubState::Territory && !_visit->IsInRound()) _visit->ReturnFromPopups();
}

void MetaGameState::OnZoomOutInitiated(const std::string&, const Value&) {
    Dispatch(New<Sim::Meta::Commands::EvaluateSegmentationTreesCmd>());
    _visit->ForgetCasino();
}

} // namespace Brackwen::Client
