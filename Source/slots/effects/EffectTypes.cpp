#include "slots/SlotTypes.h"

namespace ZodaDerira2 {

void RegisterEffectTypes() { Types::Register({}); }

} // namespace ZodaDerira2
