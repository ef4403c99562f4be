#include "slots/SlotTypes.h"
#include "slots/scripts/JSONToLuaStrategy.h"

namespace ZodaDerira2 {

using namespace Strategies;

void RegisterScriptTypes() { Types::Register({&TypeOf<JSONToLuaStrategy>()}); }

} // namespace ZodaDerira2
