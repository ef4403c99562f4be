#include "screens/navigation/HierarchicalState.h"

namespace Brackwen::Client {

void HierarchicalState::DoTransition(const std::string& transition, const Ref<Object>& intent) {
    UI().StackPanelManager->DeactivateAllPanels();
    if (transition == "back") return DoTransition(UI().PanelManager->PopLastNavHistoryId());
    if (NavState* state = FindTransition(transition))
        SetPendingState(*state, intent, transition);
    else if (const Ref<NavState> parent = Parent())
        parent->DoTransition(transition, intent);
}

bool HierarchicalState::TriggerEvent(const StateEvent& event) {
    if (OnEvent(event)) return true;
    const Ref<NavState> parent = Parent();
    return parent && parent->TriggerEvent(event);
}

} // namespace Brackwen::Client
