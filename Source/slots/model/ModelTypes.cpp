#include "slots/SlotTypes.h"

namespace ZodaDerira2 {

void RegisterModelTypes() { Types::Register({}); }

} // namespace ZodaDerira2
