#include "slots/stages/StateMachine.h"

namespace ZodaDerira2 {

namespace {

class ConfiguredState final : public IState {
public:
    ConfiguredState(const std::string& name, const StateConfig& config, const Sequences& sequences, SlotGame& game)
        : _transitions(config.Transition), _game(game) {
        if (const auto* enter = sequences.Find(name + "_enter")) _enter = *enter;
        if (const auto* leave = sequences.Find(name + "_leave")) _leave = *leave;
    }

    std::string HasEventTransition(const std::string& event) const override {
        const std::string* state = _transitions.Find(event);
        return state ? *state : std::string();
    }
    Routine OnEnter() override { return Run(_enter, _game); }
    Routine OnExit() override { return Run(_leave, _game); }

private:
    static Routine Run(Ref<Sequence> sequence, SlotGame& game) {
        if (sequence) co_await sequence->Run(game);
    }

    Dictionary<std::string, std::string> _transitions;
    Ref<Sequence> _enter, _leave;
    SlotGame& _game;
};

} // namespace

void StateMachine::AddState(const std::string& name, const StateConfig& config, const Sequences& sequences) {
    AddState(name, std::make_unique<ConfiguredState>(name, config, sequences, SlotGame::Of(*this)));
}

void StateMachine::StartProcessing(const std::string& initialState) {
    const auto state = _states.find(initialState);
    if (state == _states.end())
        return QzLogger::LogError("Slots", "The stage has no state {0} to begin with.", initialState);
    ChangeState(&*state);
}

void StateMachine::ChangeStateOnEvent(const std::string& event) {
    if (_next || !_current) return;
    const auto state = _states.find(_current->second->HasEventTransition(event));
    if (state != _states.end()) ChangeState(&*state);
}

void StateMachine::ChangeState(States::value_type* state) {
    _next = state;
    if (std::exchange(_isProcessing, true)) return;
    StartRoutine(ProcessNextState());
}

// A failed sequence or request only affects its own state, so that the machine can still enter the next state.
Routine StateMachine::ProcessNextState() {
    const Ref<SlotGame> game = RefTo(&SlotGame::Of(*this)); // kept alive, because a state may end the slot machine
    const SceneObject* const node = &Owner();               // only used for comparison: a state may destroy the node
    // The state's sequences are awaited, even if a "continue" line has changed the state.
    game->IsStepUnawaited = false;
    while (_next) {
        States::value_type* const previous = std::exchange(_current, std::exchange(_next, nullptr));
        game->HasRequestFailed = false;
        if (previous) co_await SlotGame::CatchAndReport(previous->second->OnExit());
        game->CurrentState = _current->first;
        ++game->StatesEntered;
        game->HasRequestFailed = false;
        co_await SlotGame::CatchAndReport(_current->second->OnEnter());
    }
    _isProcessing = false;
    game->Service<StrategyController>().LogMissingTags(node); // by now the stage has built its art
}

} // namespace ZodaDerira2
