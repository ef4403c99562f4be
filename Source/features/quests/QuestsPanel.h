#pragma once
// The quests screen. The device's back button returns to the city. Unfinished parts of the screen show a "coming soon"
// message when they are tapped:
//
//     {"type": "ButtonControl", "Result": "Action", "ActionName": "show_coming_soon"}
//     {"type": "TapTipButton", "Pressed": [{"target": ":QuestsPanel", "method": "ShowComingSoon"}]}
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/panels/BrackwenPanel.h"
#include "screens/ui/panels/BrackwenStackPanelManager.h"

namespace Brackwen::Client {

class QuestsPanel final : public BrackwenPanel, public IBackHandler {
public:
    static void Describe(DescriptionOf<QuestsPanel>& type) {
        type.Base<BrackwenPanel>();
        type.Constructor<>();
        type.Method("ShowComingSoon", &QuestsPanel::ShowComingSoon);
        type.Injects(&QuestsPanel::_panels);
    }
    void OnBackButtonPressed() override { _uiActionReg->TryTriggerAction("exit_quest_state"); }
    void ShowComingSoon() { _panels->ActivateComingSoonMessage(); }

    // The panel exists as long as the lobby does, but is enabled only while the player views the quests.
    void Enabled() override {
        BrackwenPanel::Enabled();
        AddBackHandler();
        _actions.On(_uiActionReg, "show_coming_soon", this, &QuestsPanel::ShowComingSoon);
    }
    void Disabled() override {
        _actions.UnsubscribeAll();
        RemoveBackHandler();
    }

protected:
    bool ManuallyAddBackHandler() const override { return true; }

private:
    Ref<BrackwenStackPanelManager> _panels;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
