#pragma once
// A state that knows its parent, and passes on to it the transitions and events that it can't handle itself.
//
//     state->DoTransition("enter_quests", New<QuestsIntent>());      // closes all dialogs
//     state->DoTransition("back");                                   // to where the player came from
//     Ref<FrontEndState> frontEnd = state->GetStateFromHierarchy<FrontEndState>();
#include "screens/navigation/NavState.h"
#include "screens/ui/root/UIManager.h"

namespace Brackwen::Client {

class HierarchicalState : public NavState {
public:
    // The container must have the UIManager.
    HierarchicalState(const Ref<NavState>& parent, const Ref<Container>& container)
        : NavState(container), _parent(parent), _ui(container->Resolve<UIManager>().Get()) {}

    Ref<NavState> Parent() const { return _parent.Lock(); }
    void DoTransition(const std::string& transition, const Ref<Object>& intent = {}) override;
    bool TriggerEvent(const StateEvent& event) override;

protected:
    Ref<NavState> Above() const override { return Parent(); }
    UIManager& UI() const { return *_ui; }

private:
    const WeakRef<NavState> _parent;
    const Handle<UIManager> _ui;
};

} // namespace Brackwen::Client
