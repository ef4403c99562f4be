#include "features/room/hud/BallTransitionPanel.h"

#include "engine/ui/DescribeComponent.h"

namespace Brackwen::Client {

QZ_COMPONENT(BallTransitionPanel, BrackwenStackedPanel)

void BallTransitionPanel::OnHideComplete() {
    const Ref<UIActionRegistry> actions = _uiActionReg;
    BrackwenStackedPanel::OnHideComplete();
    actions->TryTriggerAction("ball_loading_hide_complete");
}

} // namespace Brackwen::Client
