#pragma once
// The daily reward dialog. Its steps are the box, the reward, the bonus for consecutive days, and the total. The action
// "claim_daily_reward" advances to the next step. Steps can share an object, such as a total that includes the reward
// and the bonus.
//
//     {"type": "DailyRewardDialog", "ClosesOn": ["close_daily_reward"], "BackAction": "claim_daily_reward", "Box": "Box",
//      "DailyReward": "Daily", "StreakReward": "Streak", "Summary": "Summary"}
#include "features/ActionDialog.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

class DailyRewardDialog final : public ActionDialog {
public:
    static void Describe(DescriptionOf<DailyRewardDialog>& type);

    Handle<SceneObject> Box, DailyReward, StreakReward, Summary; // one is visible at a time

    void Show() override;

protected:
    void ReleaseAll() override;

private:
    void OnAdvance();
    void ShowStep(const Handle<SceneObject>& step);
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
