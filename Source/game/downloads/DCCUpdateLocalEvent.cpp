#include "game/downloads/DCCUpdateLocalEvent.h"

#include "runtime/types/Describe.h"

namespace DCC::Shared {

QZ_RECORD(DCCUpdateLocalEvent, VersionHash)

} // namespace DCC::Shared
