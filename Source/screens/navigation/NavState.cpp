#include "screens/navigation/NavState.h"

#include "core/events/Publish.h"
#include "core/logging/QzLogger.h"
#include "game/EventDomains.h"

namespace Brackwen::Client {

void NavState::AddTransition(const std::string& name, const Ref<NavState>& state) {
    if (FindTransition(name)) throw ArgumentException("There is a transition " + name + " already.", "name");
    _transitions.push_back({name, state});
}

void NavState::SetDefaultTransition(const std::string& name, const Ref<NavState>& state) {
    AddTransition(name, state);
    _default = state;
}

NavState* NavState::FindTransition(const std::string& name) const {
    const auto found =
        std::ranges::find_if(_transitions, [&](const Transition& each) { return EqualsIgnoringCase(each.name, name); });
    return found == _transitions.end() ? nullptr : found->state.Get();
}

std::string NavState::FindTransitionTo(const NavState& state) const {
    const auto found =
        std::ranges::find_if(_transitions, [&](const Transition& each) { return each.state.Get() == &state; });
    return found == _transitions.end() ? "" : found->name;
}

void NavState::DoTransition(const std::string& transition, const Ref<Object>& intent) {
    NavState* state = FindTransition(transition);
    if (!state) throw TransitionNotFoundException("Failed to find transition: " + transition);
    SetPendingState(*state, intent, transition);
}

void NavState::SetPendingState(NavState& state, const Ref<Object>& intent, const std::string& transition) {
    _pending = RefTo(&state);
    _pendingIntent = intent;
    state._enteredBy = transition;
    QzLogger::LogVerbose("UI State Transitions", "Transition {0} entering {1}", transition, state.GetType().Name());
}

Ref<NavState> NavState::ActiveNavState() {
    Ref<NavState> deepest = RefTo(this);
    while (deepest->_active) deepest = deepest->_active;
    return deepest;
}

// Updates the active states from the root down. A transition that is requested during the update is performed in the
// same call only if the loop hasn't yet reached the state that has the transition.
void NavState::Update(float seconds) {
    for (Ref<NavState> state = RefTo(this); state; state = state->_active) {
        if (state->_pending) state->SwitchToPendingState();
        if (state->_updateWithChild || !state->_active) state->OnUpdate(seconds);
    }
}

void NavState::SwitchToPendingState() {
    if (!_wasEntered) Enter(nullptr, nullptr); // only the root isn't entered by a transition
    NavStateTransitionEvent event;
    if (_active) {
        event.PreviousTransition = _active->_enteredBy;
        _active->Leave();
    }
    _active = std::exchange(_pending, nullptr);
    event.Transition = _active->_enteredBy;
    const Ref<NavState> entered = _active; // kept alive, because OnEnter may request another transition
    entered->Enter(std::exchange(_pendingIntent, nullptr), RefTo<Object>(this));
    PublishGlobal(Sim::ClientEventDomains::Presentation(), event);
}

// If `intent` is null, passes `defaultIntent`, the parent state, to OnEnter.
void NavState::Enter(const Ref<Object>& intent, const Ref<Object>& defaultIntent) {
    _wasEntered = true;
    _transitionIntent = intent;
    OnEnter(intent ? intent : defaultIntent);
    if (!_pending && _default) SetPendingState(*_default, nullptr, "default");
}

void NavState::Leave() {
    if (_active) _active->Leave();
    OnLeave();
    _active = nullptr;
}

} // namespace Brackwen::Client
