#pragma once
// The base class of strategies in transitions. With it, their sequences report how far the transition has come.
//
//     "wait Curtain TransitionInitComplete", "wait Curtain TransitionEnterComplete",      now the stage may change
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
    Routine WaitForAssetLoad();                        // waits for the art of the new stage
    Routine SendStateTransition(Words words) override; // moves between the transition's own states

private:
    Routine Send(CoreEvents event, Value data = {});
    void SetLoaded() { _isLoaded = true; }
    bool _isLoaded = false;
};

} // namespace ZodaDerira2::Strategies
