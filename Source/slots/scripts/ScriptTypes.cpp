#include "slots/SlotTypes.h"

namespace ZodaDerira2 {

void RegisterScriptTypes() { Types::Register({}); }

} // namespace ZodaDerira2
