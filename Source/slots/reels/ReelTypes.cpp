#include "slots/SlotTypes.h"

namespace ZodaDerira2 {

void RegisterReelTypes() { Types::Register({}); }

} // namespace ZodaDerira2
