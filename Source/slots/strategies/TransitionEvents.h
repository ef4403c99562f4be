#pragma once
// Strategies that follow a change of the stage. TransitionEventListener changes the state when the transition completes
// a step. TransitionHelperStrategy waits until the machine is initialized.
//
//     "Follow": {"Type": "TransitionEventListener", "MetaData": {"TransitionStateEventOnEnterComplete": "OnCovered"}}
//     "wait Follow Init"          from now on, TRANSITION_STATE_ENTER_COMPLETE leads to CHANGE_STATE with "OnCovered"
//
//     "call Start Init", "wait Start WaitForInitializationCompleteEvent"       Start is a TransitionHelperStrategy
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class TransitionEventListener final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<TransitionEventListener>& type);

private:
    Routine Init();
    void OnInitComplete() { RequestState(TransitionStateEventOnInitComplete); }
    void OnEnterComplete() { RequestState(TransitionStateEventOnEnterComplete); }
    void OnLeaveComplete() { RequestState(TransitionStateEventOnStateLeave); }
    void RequestState(const std::string& event) const { // if `event` is empty, an error is logged
        DispatchEvent(CoreEvents::CHANGE_STATE, event.empty() ? Value() : Value(event));
    }

    std::string TransitionStateEventOnInitComplete, TransitionStateEventOnEnterComplete,
        TransitionStateEventOnStateLeave;
};

class TransitionHelperStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<TransitionHelperStrategy>& type);

private:
    void Init() { On(CoreEvents::INIT_COMPLETE, &TransitionHelperStrategy::Handle_INIT_COMPLETE); }
    void Handle_INIT_COMPLETE() { _isInitialized = true; }
    Routine WaitForInitializationCompleteEvent();
    bool _isInitialized = false;
};

} // namespace ZodaDerira2::Strategies
