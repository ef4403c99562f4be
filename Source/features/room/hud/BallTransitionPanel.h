#pragma once
// The panel of the loading screen between the lobby and a room. It triggers "ball_loading_hide_complete" when it has
// been hidden.
#include "screens/ui/panels/BrackwenStackedPanel.h"

namespace Brackwen::Client {

class BallTransitionPanel final : public BrackwenStackedPanel {
public:
    static void Describe(DescriptionOf<BallTransitionPanel>& type);

protected:
    void OnHideComplete() override;
};

} // namespace Brackwen::Client
