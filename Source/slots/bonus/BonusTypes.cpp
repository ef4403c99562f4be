#include "slots/SlotTypes.h"

namespace ZodaDerira2 {

void RegisterBonusTypes() { Types::Register({}); }

} // namespace ZodaDerira2
