#pragma once
// A state that shows its own panels and scenes while it is active. It also handles the UI action "nav". Buttons use
// this action to open other states.
//
//     class QuestsState final : public UIState {
//     public:
//         QuestsState(const Ref<NavState>& parent, const Ref<Container>& container)
//             : UIState(parent, {"Quests", "MetaHUD"}, {}, container) {}
//     protected:
//         void OnPostPanelGroupShow() override { … }                 // called when its panels and scenes are shown
//     };
//     registry->TriggerAction("nav", StringParam{"enter_quests"});   // or a NavigationWithIntentParam
#include "screens/navigation/HierarchicalState.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/panels/BrackwenPanelGroup.h"

namespace Brackwen::Client {

class IUITelemetry;

class UIState : public HierarchicalState {
public:
    UIState(const Ref<NavState>& parent, const std::vector<std::string>& panels, std::vector<std::string> scenes,
            const Ref<Container>& container);

    const Ref<BrackwenPanelGroup> PanelGroup;

protected:
    void OnEnter(const Ref<Object>& intent) override;
    void OnLeave() override;
    virtual void OnPostPanelGroupShow() {}
    virtual void DefaultNavigationActionHandler(const Value& param);

private:
    const Ref<IUITelemetry> _telemetry; // may be null
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
