#include "runtime/numbers/Checked.h"

#include "runtime/Exception.h"

namespace Qz {

void ThrowOverflow() { throw OverflowException(); }

void ThrowDivideByZero() { throw DivideByZeroException(); }

void ThrowOutOfRangeFor(const char* name) {
    throw OverflowException(std::string("Value was either too large or too small for ") + name + ".");
}

} // namespace Qz
