#include "slots/strategies/BaseTransitionViewStrategy.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(BaseTransitionViewStrategy, AViewStrategy, (),
            (TransitionInitComplete, TransitionEnterComplete, TransitionLeaveComplete, WaitForAssetLoad))

Routine BaseTransitionViewStrategy::Send(CoreEvents event, Value data) {
    DispatchEvent(event, data);
    co_await NextFrame();
}

Routine BaseTransitionViewStrategy::SendStateTransition(Words words) {
    return Send(CoreEvents::CHANGE_TRANSITION_STATE, Word(words, 0));
}

Routine BaseTransitionViewStrategy::WaitForAssetLoad() {
    while (!_isLoaded) co_await NextFrame();
}

} // namespace ZodaDerira2::Strategies
