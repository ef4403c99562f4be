#pragma once
// The clubs' screen. The clubs' pages open on top of it, and the back button leads to the city.
#include "screens/ui/panels/BrackwenPanel.h"

namespace Brackwen::Client {

class GuildsPanel final : public BrackwenPanel, public IBackHandler {
public:
    static void Describe(DescriptionOf<GuildsPanel>& type) {
        type.Base<BrackwenPanel>();
        type.Constructor<>();
    }
    void OnBackButtonPressed() override { _uiActionReg->TryTriggerAction("enter_territory_state"); }

    // The panel exists as long as the lobby, and is enabled whenever the player opens the clubs' screen.
    void Enabled() override {
        BrackwenPanel::Enabled();
        AddBackHandler();
    }
    void Disabled() override { RemoveBackHandler(); }

protected:
    bool ManuallyAddBackHandler() const override { return true; }
};

} // namespace Brackwen::Client
