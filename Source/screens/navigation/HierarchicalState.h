#pragma once
// A state that forwards transitions and events to its parent if it can't handle them itself.
//
//     state->DoTransition("enter_quests", New<QuestsIntent>());      // closes all dialogs
//     state->DoTransition("back");                                   // returns to the previous state
//     Ref<FrontEndState> frontEnd = state->GetStateFromHierarchy<FrontEndState>();
#include "screens/navigation/NavState.h"
#include "screens/ui/root/UIManager.h"

namespace Brackwen::Client {

class HierarchicalState : public NavState {
public:
    // The container must provide the UIManager.
    HierarchicalState(const Ref<NavState>& parent, const Ref<Container>& container)
        : NavState(container), _parent(parent), _ui(container->Resolve<UIManager>().Get()) {}

    Ref<NavState> Parent() const { return _parent.Lock(); }
    void DoTransition(const std::string& transition, const Ref<Object>& intent = {}) override;
    bool TriggerEvent(const StateEvent& event) override;

protected:
    Ref<NavState> ParentState() const override { return Parent(); }
    UIManager& UI() const { return *_ui; }

private:
    const WeakRef<NavState> _parent;
    const Handle<UIManager> _ui;
};

} // namespace Brackwen::Client
