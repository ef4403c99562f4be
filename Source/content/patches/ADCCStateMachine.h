#pragma once
// The state machine of a patch flow. Each flow overrides CanTransitTo() to define which transitions are allowed.
//
//     enum class State : int32_t { READY, APPLY, SUCCESS };
//     class FlowStates : public ADCCStateMachine<State> {
//         using ADCCStateMachine::ADCCStateMachine;
//         bool CanTransitTo(State newState) const override { return OnlyFromPrevStateOf(newState); }
//     };
//     FlowStates states(State::READY, true);                  // true: TransitTo() rejects all other transitions
//     if (!states.TransitTo(State::SUCCESS)) …
//
// No program uses this header yet.
#include <cstdint>

namespace DCC::Shared {

template<class T> class ADCCStateMachine {
public:
    explicit ADCCStateMachine(T state = T{}, bool checkBeforeTransit = false)
        : _state(state), _checkBeforeTransit(checkBeforeTransit) {}
    virtual ~ADCCStateMachine() = default;

    T Current() const noexcept { return _state; }
    bool Is(T state) const noexcept { return _state == state; }
    bool Not(T state) const noexcept { return _state != state; }

    virtual bool CanTransitTo(T newState) const { return false; }
    bool TransitTo(T newState) {
        if (_checkBeforeTransit && !CanTransitTo(newState)) return false;
        _state = newState;
        return true;
    }

protected:
    bool OnlyFromPrevStateOf(T newState) const {
        return static_cast<uint16_t>(newState) == static_cast<uint16_t>(_state) + 1;
    }

private:
    T _state;
    bool _checkBeforeTransit;
};

} // namespace DCC::Shared
