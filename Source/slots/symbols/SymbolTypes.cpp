#include "slots/SlotTypes.h"

namespace ZodaDerira2 {

void RegisterSymbolTypes() { Types::Register({}); }

} // namespace ZodaDerira2
