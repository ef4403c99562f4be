#include "slots/SlotTypes.h"

namespace ZodaDerira2 {

void RegisterNetworkTypes() { Types::Register({}); }

} // namespace ZodaDerira2
