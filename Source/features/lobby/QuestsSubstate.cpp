#include "features/lobby/QuestsSubstate.h"

#include "core/logging/QzLogger.h"
#include "features/quests/QuestsDataProvider.h"

namespace Brackwen::Client {

QuestsSubstate::QuestsSubstate(const Ref<Container>& services)
    : PanelSubstate("QuestsSubstate", {"Quests"}, services, {{&TypeOf<QuestsDataProvider>(), New<QuestsIntent>()}}) {}

static QuestsDataModel::Category PageOf(const std::string& name) {
    using enum QuestsDataModel::Category;
    for (const auto page : {Weekly, Achievement, Event})
        if (name == TextOf(page)) return page;
    return Daily;
}

void QuestsSubstate::EnterSubstate(const std::string& page) {
    const auto quests = _ui->DataProvidingService->GetDataProvider<QuestsDataProvider>();
    if (!quests) return QzLogger::LogError("QuestsSubstate", "No QuestsDataProvider found");
    quests->SetActiveTab(PageOf(page));
    quests->Refresh();
    ShowPanels();
}

void QuestsSubstate::LeaveSubstate() { HidePanels(); }

} // namespace Brackwen::Client
