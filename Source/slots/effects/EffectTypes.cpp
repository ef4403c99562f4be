#include "slots/SlotTypes.h"
#include "slots/effects/AnticipationSparkleModule.h"
#include "slots/effects/BounceScript.h"
#include "slots/effects/DooberToTargetEffect.h"
#include "slots/effects/PulseScale.h"
#include "slots/effects/SortingLayer.h"

namespace ZodaDerira2 {

void RegisterEffectTypes() {
    Types::Register({&TypeOf<AnticipationSparkleModule>(), &TypeOf<BounceScript>(), &TypeOf<DooberToTargetEffect>(),
                     &TypeOf<PulseScale>(), &TypeOf<SortingLayer>()});
}

} // namespace ZodaDerira2
