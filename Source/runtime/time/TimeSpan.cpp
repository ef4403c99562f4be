#include "runtime/time/TimeSpan.h"

#include "runtime/Exception.h"

namespace Qz {

void TimeSpan::RaiseTooLong() {
    throw OverflowException("The time span is too long to be counted in 64 bits of ticks.");
}

void TimeSpan::RaiseNotANumber() {
    throw ArgumentException("A time span can't be made from a value that is not a number.", "value");
}

} // namespace Qz
