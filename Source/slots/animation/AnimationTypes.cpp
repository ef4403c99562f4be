#include "slots/SlotTypes.h"

namespace ZodaDerira2 {

void RegisterAnimationTypes() { Types::Register({}); }

} // namespace ZodaDerira2
