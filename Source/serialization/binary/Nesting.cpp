#include "serialization/binary/Nesting.h"

#include "serialization/SerializationException.h"

#include <pthread.h>

namespace Qz::Serialization {

// Returns the lowest address of this thread's stack. The stack grows downwards, towards this address.
static uintptr_t FindEndOfStack() {
    void* end = nullptr;
#ifdef __APPLE__
    end = static_cast<char*>(pthread_get_stackaddr_np(pthread_self())) - pthread_get_stacksize_np(pthread_self());
#else
    size_t size;
    if (pthread_attr_t attributes; pthread_getattr_np(pthread_self(), &attributes) == 0) {
        pthread_attr_getstack(&attributes, &end, &size);
        pthread_attr_destroy(&attributes);
    }
#endif
    return reinterpret_cast<uintptr_t>(end);
}

void CheckNestingDepth(int32_t depth) {
    constexpr uintptr_t cReserve = 96 << 10; // leaves space for type hooks and for throwing an exception
    thread_local const uintptr_t sEnd = FindEndOfStack();
    if (depth >= cMaxNestingDepth)
        throw SerializationException("values are nested more than " + std::to_string(cMaxNestingDepth) +
                                     " levels deep");
    if (reinterpret_cast<uintptr_t>(__builtin_frame_address(0)) < sEnd + cReserve)
        throw SerializationException("values are nested too deeply for the stack of this thread");
}

} // namespace Qz::Serialization
