#include "slots/SlotTypes.h"
#include "slots/sound/PlaySoundEventFromAnimator.h"
#include "slots/sound/PlaySoundFromAnimator.h"
#include "slots/sound/ReelIndexSoundPanStrategy.h"
#include "slots/sound/ReelStopAnimations.h"
#include "slots/sound/ReverbStrategy.h"
#include "slots/sound/SoundManagerAdapterStrategy.h"
#include "slots/sound/SymbolSoundSubStrategy.h"

namespace ZodaDerira2 {

void RegisterSoundTypes() {
    using namespace Strategies;
    Types::Register({&TypeOf<ReelStopSoundConfiguration>(), &TypeOf<ReelStopSoundStrategy>(),
                     &TypeOf<MultiSymbolReelStopSoundStrategy>(), &TypeOf<MultiSlotsReelStopSoundStrategy>(),
                     &TypeOf<BrisvaneReelStopSoundStrategy>(), &TypeOf<ReelStopSoundWithAnimationStrategy>(),
                     &TypeOf<ReelStopSymbolAnimationAndSoundStrategy>(),
                     &TypeOf<ReelStopSoundSymbolLandingAnimationStrategy>(), &TypeOf<ReelIndexSoundPanStrategy>(),
                     &TypeOf<SymbolSoundSubStrategy>(), &TypeOf<PlaySoundEventFromAnimator>(),
                     &TypeOf<PlaySoundFromAnimator>(), &TypeOf<ReverbStrategy>(),
                     &TypeOf<RandomSoundAdapterSubStrategy>(), &TypeOf<SoundManagerAdapterStrategy>()});
}

} // namespace ZodaDerira2
