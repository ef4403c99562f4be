#include "slots/SlotTypes.h"
#include "slots/effects/AnticipationSparkleModule.h"
#include "slots/effects/BounceScript.h"
#include "slots/effects/BoxSparkles.h"
#include "slots/effects/DooberToTargetEffect.h"
#include "slots/effects/HighlightModules.h"
#include "slots/effects/PulseScale.h"
#include "slots/effects/SortingLayer.h"

namespace ZodaDerira2 {

void RegisterEffectTypes() {
    Types::Register({&TypeOf<BounceScript>(), &TypeOf<BoxParticles>(), &TypeOf<BoxParticlesScript>(),
                     &TypeOf<BoxSparkleModule>(), &TypeOf<DooberToTargetEffect>(), &TypeOf<GridHighlightModule>(),
                     &TypeOf<PulseScale>(), &TypeOf<SortingLayer>(), &TypeOf<SquareHighlightSparkleModule>()});
    Types::Register({&TypeOf<AnticipationSparkleModule>(), &TypeOf<BounceScript>(), &TypeOf<DooberToTargetEffect>(),
                     &TypeOf<PulseScale>(), &TypeOf<SortingLayer>()});
}

} // namespace ZodaDerira2
