#include "core/containers/Indexing.h"

#include "runtime/Exception.h"

namespace Qz::Core {

void RaiseIndexOutOfRange() { throw IndexOutOfRangeException(); }

void CheckRange(int32_t index, int32_t count, int32_t size) {
    if (index < 0 || index > size) throw ArgumentOutOfRangeException("index");
    if (count < 0 || count > size - index) throw ArgumentOutOfRangeException("count");
}

} // namespace Qz::Core
