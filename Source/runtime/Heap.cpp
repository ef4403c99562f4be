#include "runtime/Heap.h"

#include <cstddef>
#include <malloc.h>

// Part of mimalloc, the memory allocator of most of our programs. Null in programs that aren't linked with it.
extern "C" [[gnu::weak]] void mi_process_info(size_t* elapsed, size_t* user, size_t* system, size_t* resident,
                                              size_t* maxResident, size_t* committed, size_t* maxCommitted,
                                              size_t* faults);

namespace Qz {

Heap Heap::Read() {
    if (mi_process_info) {
        size_t committed = 0, ignored = 0; // mimalloc doesn't report how many of the committed bytes are in use
        mi_process_info(&ignored, &ignored, &ignored, &ignored, &ignored, &committed, &ignored, &ignored);
        return {static_cast<int64_t>(committed), static_cast<int64_t>(committed)};
    }
#ifdef __GLIBC__
    const struct mallinfo2 heap = ::mallinfo2();
    return {static_cast<int64_t>(heap.uordblks + heap.hblkhd), static_cast<int64_t>(heap.arena + heap.hblkhd)};
#else
    return {};
#endif
}

} // namespace Qz
