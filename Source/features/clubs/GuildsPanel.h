#pragma once
// The screen of the clubs. While the player is there the HUD has a button that leads back to the city, and so does the
// device's.
#include "screens/ui/actions/ActionParams.h"
#include "screens/ui/panels/BrackwenPanel.h"

namespace Brackwen::Client {

class GuildsPanel final : public BrackwenPanel, public IBackHandler {
public:
    static void Describe(DescriptionOf<GuildsPanel>& type) {
        type.Base<BrackwenPanel>();
        type.Constructor<>();
    }
    void OnBackButtonPressed() override { _uiActionReg->TryTriggerAction("enter_territory_state"); }

    // It stays for as long as the lobby does, and is switched on when the player comes here.
    void Enabled() override {
        BrackwenPanel::Enabled();
        _uiActionReg->TryTriggerAction("add_back_button_state", BackButtonState{.Visible = true, .Owner = RefTo(this)});
        AddBackHandler();
    }
    void Disabled() override {
        RemoveBackHandler();
        _uiActionReg->TryTriggerAction("remove_back_button_state", RefTo(this));
    }

protected:
    bool ManuallyAddBackHandler() const override { return true; }
};

} // namespace Brackwen::Client
