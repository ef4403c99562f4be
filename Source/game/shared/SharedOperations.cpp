#include "game/shared/SharedOperations.h"

#include "runtime/types/Describe.h"

namespace Brackwen::Sim {

QZ_RECORD(RequestSharedValueOp, SharedOpCommand)

} // namespace Brackwen::Sim
