#include "slots/SlotTypes.h"
#include "slots/strategies/AnalyticsAdapterStrategy.h"
#include "slots/strategies/BaseTransitionViewStrategy.h"
#include "slots/strategies/BaseViewStrategy.h"
#include "slots/strategies/CallStrategyFromAnimationEvent.h"
#include "slots/strategies/EventDispatcherStrategy.h"
#include "slots/strategies/MetaEventPollStrategy.h"
#include "slots/strategies/ObjectToggles.h"
#include "slots/strategies/PostEventOnTouchStrategy.h"
#include "slots/strategies/RenderTextureHandlerStrategy.h"
#include "slots/strategies/SceneObjectListStrategy.h"
#include "slots/strategies/ScreenSleepTimeoutStrategy.h"
#include "slots/strategies/StageStackStrategy.h"
#include "slots/strategies/StateEvaluations.h"
#include "slots/strategies/TransitionEvents.h"
#include "slots/strategies/WritableModelStrategies.h"

namespace ZodaDerira2 {

using namespace Strategies;

void RegisterStrategyTypes() {
    Types::Register({
        &TypeOf<AnalyticsAdapterStrategy>(),
        &TypeOf<AutoSpinStateEvaluation>(),
        &TypeOf<BaseTransitionViewStrategy>(),
        &TypeOf<BaseViewStrategy>(),
        &TypeOf<CallStrategyFromAnimationEvent>(),
        &TypeOf<EventDispatcherStrategy>(),
        &TypeOf<FreeSpinStateEvaluation>(),
        &TypeOf<MetaEventPollStrategy>(),
        &TypeOf<ModelValueToObjectToggleStrategy>(),
        &TypeOf<OverlayStateEvaluation>(),
        &TypeOf<PossibleColumnLockStateEvaluation>(),
        &TypeOf<PostEventOnTouchStrategy>(),
        &TypeOf<RenderTextureHandlerStrategy>(),
        &TypeOf<RevealOutcomeStateEvaluation>(),
        &TypeOf<SceneObjectListStrategy>(),
        &TypeOf<ScreenSleepTimeoutStrategy>(),
        &TypeOf<StageStackStrategy>(),
        &TypeOf<StateAccessStrategy>(),
        &TypeOf<TaggedFSStateObjectStrategy>(),
        &TypeOf<TransitionEventListener>(),
        &TypeOf<TransitionHelperStrategy>(),
        &TypeOf<WritableModelUtilityStrategy>(),
    });
}

} // namespace ZodaDerira2
