#include "slots/SlotTypes.h"

namespace ZodaDerira2 {

void RegisterWinTypes() { Types::Register({}); }

} // namespace ZodaDerira2
