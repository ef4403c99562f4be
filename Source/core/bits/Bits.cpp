#include "core/bits/Bits.h"

#include "runtime/Exception.h"

namespace Qz::Core::Bits {

void RaiseOutsideBuffer() { throw IndexOutOfRangeException(); }

} // namespace Qz::Core::Bits
