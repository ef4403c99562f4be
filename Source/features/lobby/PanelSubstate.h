#pragma once
// Base class of the lobby sections that consist only of panels: the quests and the clubs. The lobby calls Init once.
// After that, the panels are visible between EnterSubstate and LeaveSubstate.
//
//     const auto quests = New<QuestsSubstate>(services);
//     quests->Init([this] { … });                       // called when the panels are loaded but still hidden
//     quests->EnterSubstate("Weekly");
#include "core/injection/Container.h"
#include "screens/ui/panels/BrackwenPanelGroup.h"
#include "screens/ui/root/UIManager.h"

namespace Brackwen::Client {

class PanelSubstate : public Object {
public:
    // `providers` exist for as long as the panels.
    PanelSubstate(std::string_view name, std::vector<std::string> panels, const Ref<Container>& services,
                  const std::vector<TypeAndIntent>& providers = {});

    void Init(std::function<void()> initialized);
    void Cleanup();

    BrackwenPanel* GetPanel() const { return _ui->PanelManager->GetPanel(_panelIds.front()); } // null if not loaded

protected:
    void ShowPanels() const;
    void HidePanels() const; // also hides all dialogs

    const WeakRef<Container> _services;
    const Handle<UIManager> _ui;

private:
    void SetPanelsActive(bool isActive) const;

    const std::vector<std::string> _panelIds; // the first is the main panel
    const Ref<BrackwenPanelGroup> _panels;
};

} // namespace Brackwen::Client
