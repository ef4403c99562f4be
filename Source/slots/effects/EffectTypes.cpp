#include "slots/SlotTypes.h"
#include "slots/effects/PulseScale.h"

namespace ZodaDerira2 {

void RegisterEffectTypes() { Types::Register({&TypeOf<PulseScale>()}); }

} // namespace ZodaDerira2
