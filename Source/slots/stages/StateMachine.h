#pragma once
// The state machine of a stage. The transitions of the current state specify the next state for each event.
//
//     auto& machine = node.Add<StateMachine>();                       // destroyed with the stage
//     machine.AddState("Spin", config, sequences);
//     machine.StartProcessing("Idle");
//     machine.ChangeStateOnEvent("OnSpin");                           // runs Idle's leave and Spin's enter sequence
//
// While a state is being entered, it accepts one event, and the transition follows afterwards. Further events are
// ignored.
#include "slots/stages/Sequence.h"

#include <map>

namespace ZodaDerira2 {

// The interface of a state. Functions of scripts are also states (see LuaGameScriptsManager.h).
class IState {
public:
    virtual ~IState() = default;
    virtual std::string HasEventTransition(const std::string& event) const = 0; // the next state, or empty
    virtual Routine OnEnter() = 0;
    virtual Routine OnExit() = 0;
};

class StateMachine : public Component {
public:
    static void Describe(DescriptionOf<StateMachine>& type) { type.Base<Component>(); }

    // Does nothing if there is already a state with that name.
    void AddState(const std::string& name, const StateConfig& config, const Sequences& sequences);
    void AddState(const std::string& name, std::unique_ptr<IState> state) {
        _states.try_emplace(name, std::move(state));
    }

    void StartProcessing(const std::string& initialState);
    void ChangeStateOnEvent(const std::string& event);
    bool IsProcessing() const noexcept { return _isProcessing; } // false while the machine waits for an event

private:
    using States = std::map<std::string, std::unique_ptr<IState>>;

    void ChangeState(States::value_type* state);
    Routine ProcessNextState();

    States _states;
    States::value_type* _current = nullptr;
    States::value_type* _next = nullptr;
    bool _isProcessing = false;
};

} // namespace ZodaDerira2
