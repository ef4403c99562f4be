#include "core/algorithms/Sorting.h"

#include "runtime/Exception.h"

namespace Qz::Core::Algorithms {

void CheckRange(int32_t index, int32_t count, int32_t size) {
    if (index < 0 || index > size || (count == 0 && index != 0)) throw ArgumentOutOfRangeException("index");
    if (count < 0 || count > size - index) throw ArgumentOutOfRangeException("count");
}

} // namespace Qz::Core::Algorithms
