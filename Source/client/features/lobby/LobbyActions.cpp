// What the lobby does when a button or another screen asks for it by name.
#include "client/audio/QzAudioManager.h"
#include "client/features/lobby/MetaGameState.h"
#include "client/features/quests/QuestsDataProvider.h"
#include "client/ui/messages/MessageBoxIntents.h"
#include "game/MetaSimContext.h"
#include "game/settings/ProtoMiscellaneous.h"

namespace Brackwen::Client {

const std::vector<MetaGameState::Listened>& MetaGameState::ListenedActions() {
    using Self = MetaGameState;
    static const std::vector<Listened> sActions = {
        {"enter_territory_state", &Self::OnEnterTerritory},
        {"enter_quest_state", &Self::OnEnterQuests},
        {"exit_quest_state", &Self::OnExitQuests},
        {"enter_club_state", &Self::OnEnterClubs},
        {"drevask_strip_camera_zoom_out_initiated", &Self::OnZoomOutInitiated},
    };
    return sActions;
}

void MetaGameState::OnEnterTerritory(const std::string&, const Value&) {
    if (_currentSubstate != MetaGameSubState::Territory) ChangeState(MetaGameSubState::Territory);
}

// A page of the quests by its name; the daily ones by default.
static QuestsDataModel::Category QuestPageIn(const Value& param) {
    std::string name;
    if (param.Is<std::string>())
        name = param.As<std::string>();
    else if (const DataKey* key = param.Is<ActionParams>() ? FirstParam<DataKey>(param.As<ActionParams>()) : nullptr)
        name = key->ToString();
    using enum QuestsDataModel::Category;
    for (const auto page : {Weekly, Achievement, Event})
        if (name == TextOf(page)) return page;
    return Daily;
}

void MetaGameState::OnEnterQuests(const std::string&, const Value& page) {
    if (_currentSubstate == MetaGameSubState::Quests) return;
    const auto quests = UI().DataProvidingService->GetDataProvider<QuestsDataProvider>();
    quests->SetActiveTab(QuestPageIn(page));
    quests->Refresh();
    ChangeState(MetaGameSubState::Quests);
}

// Back to the rooms or cards from which the player came, if he did: the map stands where it stood.
void MetaGameState::OnExitQuests(const std::string&, const Value&) {
    if (!_visit->HasCasino()) return ChangeState(MetaGameSubState::Territory);
    LeaveSubstate(_currentSubstate);
    _currentSubstate = MetaGameSubState::Territory;
    _data->MetaGameData->ChangeState(_currentSubstate);
    _territory->EnterSubstateForPrebingo();
    Actions().TryTriggerAction("change_sub_state_panel", _currentSubstate);
    _visit->Resume();
}

void MetaGameState::OnEnterClubs(const std::string&, const Value&) {
    if (_currentSubstate == MetaGameSubState::Guild) return;
    const auto audio = Services()->Resolve<QzAudioManager>();
    if (const auto unlocked = Misc()->ClubUnlockReqs) {
        const auto report = unlocked->GenerateReport(New<Sim::MetaSimContext>(Sim()));
        if (!report.AllRequirementsMet) {
            audio->PostEvent("Play_ui_cant_do");
            if (report.VisibleRequirementStatuses.empty()) return;
            const auto tip = New<GenericTapTipIntent>();
            tip->Title = TextOf(report.VisibleRequirementStatuses.front().UserMessage);
            tip->Message = TextOf(report.VisibleRequirementStatuses.front().UserMessageDescription);
            return UI().StackPanelManager->ActivateTapTip("GuildLocked", tip);
        }
    }
    ChangeState(MetaGameSubState::Guild);
    audio->SetMusic("music_club_zidor");
}

} // namespace Brackwen::Client
