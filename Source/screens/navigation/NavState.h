#pragma once
// The client's screens form a tree of states. Each state has named transitions to its children, and at most one child
// is active. The root is updated once per frame, and then performs the transitions that were requested since the last
// update.
//
//     class MainState final : public NavState {
//     public:
//         explicit MainState(const Ref<Container>& container) : NavState(container) {
//             AddTransition("enter_front_end", New<FrontEndState>(…));
//             DoTransition("enter_front_end");
//         }
//     };
//     updates->RegisterForUpdate(mainState);
//
// A state is entered with an intent, a record that tells the state what to show. Leaving a state doesn't destroy it, so
// it can be entered again. Most states derive from the classes in HierarchicalState.h, UIState.h or LoadingState.h.
#include "content/Names.h"
#include "core/injection/Container.h"
#include "runtime/collections/Dictionary.h"
#include "runtime/text/Strings.h"
#include "screens/frame/ClientSystemManager.h"

namespace Brackwen::Client {

QZ_EXCEPTION(TransitionNotFoundException, Exception, "Failed to find transition.");

// Published on the presentation domain whenever one state replaces another.
struct NavStateTransitionEvent {
    // The transitions by which the two states were entered. PreviousTransition is empty for the first state.
    std::string PreviousTransition, Transition;
};

struct StateEvent {
    std::string Data;
};

class NavState : public Object, public DeferredClient::IPerFrameUpdate {
public:
    explicit NavState(const Ref<Container>& container) : _container(container) {}

    // Names are case-insensitive. Throws ArgumentException if the name is taken.
    void AddTransition(const std::string& name, const Ref<NavState>& state);
    // Sets the child that is entered if no other transition is requested. This transition is reported as "default".
    void SetDefaultTransition(const std::string& name, const Ref<NavState>& state);

    // Throws TransitionNotFoundException if this state has no transition of that name. If several transitions are
    // requested in one frame, only the last one is performed.
    virtual void DoTransition(const std::string& transition, const Ref<Object>& intent = {});
    // Returns whether a state handled the event.
    virtual bool TriggerEvent(const StateEvent& event) { return OnEvent(event); }
    template<class T> Ref<T> GetStateFromHierarchy() { // the nearest T among this state and its ancestors, or null
        for (Ref<NavState> state = RefTo(this); state; state = state->ParentState())
            if (const Ref<T> found = state.template As<T>()) return found;
        return nullptr;
    }

    Ref<NavState> ActiveNavState(); // the deepest active state, or this one if it has no active child
    // The intent with which this state was last entered, or its parent state if there was none.
    Ref<Object> TransitionIntent() const { return _transitionIntent ? _transitionIntent : ParentState(); }

    int32_t Priority() const override { return 0; }
    void Update(float seconds) override;

protected:
    virtual void OnEnter(const Ref<Object>&) {}
    virtual void OnLeave() {}
    virtual void OnUpdate(float) {}
    virtual bool OnEvent(const StateEvent&) { return false; }
    virtual Ref<NavState> ParentState() const { return nullptr; }

    NavState* FindTransition(const std::string& name) const;
    std::string FindTransitionTo(const NavState& state) const; // empty if `state` isn't a child
    void SetPendingState(NavState& state, const Ref<Object>& intent, const std::string& transition);

    Ref<Container> Services() const { return _container.Lock(); }

    bool _updateWithChild = false; // whether OnUpdate is also called while a child is active

private:
    void Enter(const Ref<Object>& intent, const Ref<Object>& defaultIntent);
    void Leave();
    void SwitchToPendingState();

    const WeakRef<Container> _container;
    struct Transition {
        std::string name;
        Ref<NavState> state;
    };
    std::vector<Transition> _transitions;
    Ref<Object> _transitionIntent, _pendingIntent;
    Ref<NavState> _default, _active, _pending;
    std::string _enteredBy; // name of the last requested transition to this state
    bool _wasEntered = false;
};

} // namespace Brackwen::Client
