#include "slots/SlotTypes.h"

namespace ZodaDerira2 {

void RegisterControlTypes() { Types::Register({}); }

} // namespace ZodaDerira2
