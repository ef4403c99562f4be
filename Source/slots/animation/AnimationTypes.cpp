#include "slots/SlotTypes.h"
#include "slots/animation/AnimateObjectOnCuePointStrategy.h"
#include "slots/animation/AnimationSendsEvent.h"
#include "slots/animation/AnimatorDrivers.h"
#include "slots/animation/Choreography.h"
#include "slots/animation/DA2AnimateEvent.h"
#include "slots/animation/EffectPlayerStrategy.h"
#include "slots/animation/EventSenders.h"
#include "slots/animation/FillScreenFlood.h"
#include "slots/animation/MoveAssetStrategies.h"
#include "slots/animation/OutcomeAnimationControllers.h"
#include "slots/animation/TweenAssetToSymbolPositionStrategy.h"
#include "slots/animation/VideoReelSetAnticipationStrategy.h"

namespace ZodaDerira2 {

void RegisterAnimationTypes() {
    using namespace Strategies;
    Types::Register({&TypeOf<DA2AnimateEvent>(),
                     &TypeOf<DA2AnimateEventObject>(),
                     &TypeOf<DA2EventPush>(),
                     &TypeOf<BehaviourSendsEvent>(),
                     &TypeOf<DispatchEventOnDestroy>(),
                     &TypeOf<AnimationEvents>(),
                     &TypeOf<AnimationControllerStrategy>(),
                     &TypeOf<AnimateObjectOnCuePointStrategy>(),
                     &TypeOf<AnimationSendsEvent>(),
                     &TypeOf<DA2AnimationSendsEventStrategy>(),
                     &TypeOf<DA2AnimationSendsEventSymbolStrategy>(),
                     &TypeOf<DA2AnimationSendsEventSymbolSubStrategy>(),
                     &TypeOf<AGE2ChoreographyEventStrategy>(),
                     &TypeOf<DA2ChoreographyEventHandlerStrategy>(),
                     &TypeOf<EffectPlayerStrategy>(),
                     &TypeOf<MoveAssetStrategy>(),
                     &TypeOf<ScaleAssetStrategy>(),
                     &TypeOf<FadeSpriteRendererStrategy>(),
                     &TypeOf<ActivateAssetStrategy>(),
                     &TypeOf<FillScreenFlood>(),
                     &TypeOf<TweenAssetPositionStrategy>(),
                     &TypeOf<TweenAssetToReelPositionStrategy>(),
                     &TypeOf<TweenAssetToSymbolPositionStrategy>(),
                     &TypeOf<TweenAssetGetSplitReelAndSymbolIndices>(),
                     &TypeOf<OutcomeAnimationControllerStrategy>(),
                     &TypeOf<MultiOutcomeAnimationControllerStrategy>(),
                     &TypeOf<VideoManagerStrategy>(),
                     &TypeOf<VideoReelSetAnticipationStrategy>()});
    Types::Register({&TypeOf<RandomAnimationInt>(), &TypeOf<RandomAnimationSelector>(),
                     &TypeOf<AnimationTriggersAnimator>(), &TypeOf<ButtonTriggersAnimator>(),
                     &TypeOf<EventTriggersAnimation>(), &TypeOf<AnimatorSetBool>(), &TypeOf<AnimatorSetFloat>(),
                     &TypeOf<AnimatorSetInteger>(), &TypeOf<AnimatorSetTrigger>(), &TypeOf<BonusFXSpeedCtl>(),
                     &TypeOf<AnimationCurveUtil>(), &TypeOf<EffectsAnimationController>()});
}

} // namespace ZodaDerira2
