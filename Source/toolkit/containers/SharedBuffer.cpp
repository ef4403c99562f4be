#include "toolkit/containers/SharedBuffer.h"

#include "runtime/Exception.h"

namespace Qz::Core::Collections {

void RaiseBufferReturned() {
    throw InvalidOperationException("the collection was returned back to the shared memory pool");
}
void RaiseBufferDisposed() { throw InvalidOperationException("the object has already been disposed"); }

void CheckSlice(int32_t start, int32_t count, int32_t available) {
    constexpr const char* cMessage = "argument was outside of the allowable range";
    if (start < 0 || start > available) throw ArgumentException(cMessage, "start");
    if (count < 0 || count > available - start) throw ArgumentException(cMessage, "count");
}

} // namespace Qz::Core::Collections
