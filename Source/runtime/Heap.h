#pragma once
// How many bytes the program has allocated, and how many are reserved for that.
//
//     const Heap heap = Heap::Read();
//     Log("{0} of {1} bytes", heap.used, heap.reserved);
#include <cstdint>

namespace Qz {

struct Heap {
    static Heap Read();

    int64_t used = 0, reserved = 0;
};

} // namespace Qz
