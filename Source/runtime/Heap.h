#pragma once
// The heap size of the program: the bytes in use, and the bytes reserved from the operating system.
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
