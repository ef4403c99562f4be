#include "slots/SlotTypes.h"

namespace ZodaDerira2 {

void RegisterScreenTypes() { Types::Register({}); }

} // namespace ZodaDerira2
