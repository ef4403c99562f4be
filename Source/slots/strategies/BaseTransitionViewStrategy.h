#pragma once
// The base class of strategies in stage transitions. The transition's sequences call its methods when a step is
// complete.
//
//     "wait Curtain TransitionInitComplete", "wait Curtain TransitionEnterComplete",      now the stage can change
//     "wait Curtain WaitForAssetLoad", "wait Curtain TransitionLeaveComplete"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class BaseTransitionViewStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<BaseTransitionViewStrategy>& type);
    void Created() override { On(CoreEvents::LOAD_VIEW_ASSETS_READY, &BaseTransitionViewStrategy::SetLoaded); }

    Routine TransitionInitComplete() { return Send(CoreEvents::TRANSITION_STATE_INIT_COMPLETE); }
    Routine TransitionEnterComplete() { return Send(CoreEvents::TRANSITION_STATE_ENTER_COMPLETE); }
    Routine TransitionLeaveComplete() { return Send(CoreEvents::TRANSITION_STATE_LEAVE_COMPLETE); }
    Routine WaitForAssetLoad();                        // waits until the new stage's art is loaded
    Routine SendStateTransition(Words words) override; // changes the state of the transition, not of the stage

private:
    Routine Send(CoreEvents event, Value data = {});
    void SetLoaded() { _isLoaded = true; }
    bool _isLoaded = false;
};

} // namespace ZodaDerira2::Strategies
