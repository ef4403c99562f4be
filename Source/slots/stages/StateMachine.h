#pragma once
// The states of a stage, one of which is current. The current state's transitions name the next state for each event.
//
//     auto& machine = node.Add<StateMachine>();                       // ends with the stage
//     machine.AddState("Spin", config, sequences);
//     machine.StartProcessing("Idle");
//     machine.ChangeStateOnEvent("OnSpin");                           // runs Idle's leave and Spin's enter sequence
//
// During a change, one more event is accepted, for the state that is being entered. Others are ignored.
#include "slots/stages/Sequence.h"

#include <map>

namespace ZodaDerira2 {

// The interface of a state. Functions of scripts are states, too (LuaGameScriptsManager.h).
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

    // If two states have the same name, the first one stays.
    void AddState(const std::string& name, const StateConfig& config, const Sequences& sequences);
    void AddState(const std::string& name, std::unique_ptr<IState> state) {
        _states.try_emplace(name, std::move(state));
    }

    void StartProcessing(const std::string& initialState);
    void ChangeStateOnEvent(const std::string& event);
    bool IsProcessing() const noexcept { return _isProcessing; } // else it waits for an event

private:
    using States = std::map<std::string, std::unique_ptr<IState>>;

    void Begin(States::value_type* state);
    Routine ProcessNextState();

    States _states;
    States::value_type* _current = nullptr;
    States::value_type* _next = nullptr;
    bool _isProcessing = false;
};

} // namespace ZodaDerira2
