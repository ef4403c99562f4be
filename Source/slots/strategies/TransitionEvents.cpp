#include "slots/strategies/TransitionEvents.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(TransitionEventListener, AViewStrategy,
            (TransitionStateEventOnInitComplete, TransitionStateEventOnEnterComplete, TransitionStateEventOnStateLeave),
            (Init))
QZ_STRATEGY(TransitionHelperStrategy, AViewStrategy, (), (Init, WaitForInitializationCompleteEvent))

Routine TransitionEventListener::Init() {
    using Self = TransitionEventListener;
    On(CoreEvents::ON_DESTROY, &Self::UnRegisterAll);
    On(CoreEvents::TRANSITION_STATE_INIT_COMPLETE, &Self::OnInitComplete);
    On(CoreEvents::TRANSITION_STATE_ENTER_COMPLETE, &Self::OnEnterComplete);
    On(CoreEvents::TRANSITION_STATE_LEAVE_COMPLETE, &Self::OnLeaveComplete);
    co_await NextFrame();
}

Routine TransitionHelperStrategy::WaitForInitializationCompleteEvent() {
    while (!_isInitialized) co_await NextFrame();
}

} // namespace ZodaDerira2::Strategies
