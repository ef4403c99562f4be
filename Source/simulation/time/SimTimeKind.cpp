#include "simulation/time/SimTimeKind.h"

#include "runtime/types/Describe.h"

namespace Qz::DeferredSim {

QZ_ENUMERATION(SimTimeKind, Unknown, Frame, WallClock)

void RaiseKindMismatch() { throw InvalidOperationException("SimTimeKind mismatch"); }

} // namespace Qz::DeferredSim
