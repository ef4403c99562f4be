#include "features/rewards/DailyRewardDialog.h"

#include "engine/ui/DescribeComponent.h"
#include "features/rewards/DailyRewardDataProvider.h"

namespace Brackwen::Client {

QZ_COMPONENT(DailyRewardDialog, ActionDialog, Box, DailyReward, StreakReward, Summary)

void DailyRewardDialog::Show() {
    ActionDialog::Show();
    _actions.On(_uiActionReg, "claim_daily_reward", this, &DailyRewardDialog::OnAdvance);
    ShowStep(Box);
}

void DailyRewardDialog::ReleaseAll() {
    _actions.UnsubscribeAll();
    ActionDialog::ReleaseAll();
}

void DailyRewardDialog::ShowStep(const Handle<SceneObject>& step) {
    for (const Handle<SceneObject>& each : {Box, DailyReward, StreakReward, Summary})
        if (each) each->SetActive(each == step);
}

void DailyRewardDialog::OnAdvance() {
    const auto data = GetDataProvider<DailyRewardDataProvider>();
    if (Box->IsActive())
        ShowStep(DailyReward);
    else if (DailyReward->IsActive() && data && data->HasStreak())
        ShowStep(StreakReward);
    else
        ShowStep(Summary);
}

} // namespace Brackwen::Client
