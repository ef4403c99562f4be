#include "slots/SlotTypes.h"

namespace ZodaDerira2 {

void RegisterSoundTypes() { Types::Register({}); }

} // namespace ZodaDerira2
