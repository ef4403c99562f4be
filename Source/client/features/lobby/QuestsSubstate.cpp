#include "client/features/lobby/QuestsSubstate.h"

#include "client/features/hud/MetaHUDDataProvider.h"
#include "client/features/quests/QuestsDataProvider.h"
#include "core/logging/QzLogger.h"

namespace Brackwen::Client {

QuestsSubstate::QuestsSubstate(const Ref<Container>& services)
    : PanelSubstate("QuestsSubstate", {"Quests"}, services, {{&TypeOf<QuestsDataProvider>(), New<QuestsIntent>()}}) {}

static QuestsDataModel::Category PageOf(const std::string& name) {
    using enum QuestsDataModel::Category;
    for (const auto page : {Weekly, Achievement, Event})
        if (name == TextOf(page)) return page;
    return Daily;
}

// The navigation bar leads on from here, so there is no way back in the HUD.
void QuestsSubstate::EnterSubstate(const std::string& page) {
    const auto quests = _ui->DataProvidingService->GetDataProvider<QuestsDataProvider>();
    if (!quests) return QzLogger::LogError("QuestsSubstate", "No QuestsDataProvider found");
    if (const auto hud = _ui->DataProvidingService->GetDataProvider<MetaHUDDataProvider>()) {
        _hadBackButton = hud->MetaHudData->showBackButtonModel->Value();
        hud->MetaHudData->showBackButtonModel->Set(false);
    }
    quests->SetActiveTab(PageOf(page));
    quests->Refresh();
    ShowPanels();
}

void QuestsSubstate::LeaveSubstate() {
    HidePanels();
    if (const auto hud = _ui->DataProvidingService->GetDataProvider<MetaHUDDataProvider>())
        hud->MetaHudData->showBackButtonModel->Set(_hadBackButton);
}

} // namespace Brackwen::Client
