#pragma once
// A side of the lobby that is no more than its panels: the quests, the clubs. The lobby starts it, and enters and
// leaves it as it switches between its substates; only in between are they seen. The two that there are derive from it.
//
//     const auto quests = New<QuestsSubstate>(services);
//     quests->Init([this] { … });                       // its panels are there, and wait
//     quests->EnterSubstate("Weekly");
#include "core/injection/Container.h"
#include "screens/ui/panels/BrackwenPanelGroup.h"
#include "screens/ui/root/UIManager.h"

namespace Brackwen::Client {

class PanelSubstate : public Object {
public:
    // The providers are there as long as the panels.
    PanelSubstate(std::string_view name, std::vector<std::string> panels, const Ref<Container>& services,
                  const std::vector<TypeAndIntent>& providers = {});

    void Init(std::function<void()> initialized);
    void Cleanup();

    BrackwenPanel* GetPanel() const { return _ui->PanelManager->GetPanel(_panelIds.front()); } // null if there is none

protected:
    void ShowPanels() const;
    void HidePanels() const; // and all dialogs

    const WeakRef<Container> _services;
    const Handle<UIManager> _ui;

private:
    void SetSeen(bool isSeen) const;

    const std::vector<std::string> _panelIds; // the first is what the player came for
    const Ref<BrackwenPanelGroup> _panels;
};

} // namespace Brackwen::Client
