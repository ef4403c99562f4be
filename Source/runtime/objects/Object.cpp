#include "runtime/objects/Object.h"

#include "runtime/types/Type.h"

#include <cstdio>
#include <cstdlib>
#include <vector>

#if __has_include(<sys/single_threaded.h>)
#include <sys/single_threaded.h>
#endif

namespace Qz {

namespace {

std::atomic<uint64_t> sDeaths{1};

// Destroying an object also destroys, in nested calls, the objects that only it kept alive. A long chain of objects
// would overflow the stack, so objects beyond a depth of cDeepest are only destroyed after the outermost object.
constexpr int cDeepest = 200;
struct Destruction {
    int depth = 0;
    std::vector<ControlBlock*>* waiting = nullptr; // points to a local variable of the outermost call
};
thread_local Destruction sDestruction;

void Destroy(ControlBlock* block) noexcept {
    reinterpret_cast<Object*>(block + 1)->~Object();
    block->ReleaseWeak();
}

bool IsSingleThreaded() noexcept {
#if __has_include(<sys/single_threaded.h>)
    return __libc_single_threaded;
#else
    return false; // the C library of phones can't tell
#endif
}

// Adds to a count, and returns its previous value. Atomic additions account for a tenth of a server's CPU time.
// Single-threaded processes, such as many servers, don't need them, because a thread that starts later sees all earlier
// changes.
uint32_t AddToCount(std::atomic<uint32_t>& count, uint32_t by, std::memory_order order) noexcept {
    if (!IsSingleThreaded()) return count.fetch_add(by, order);
    const uint32_t before = count.load(std::memory_order_relaxed);
    count.store(before + by, std::memory_order_relaxed);
    return before;
}
constexpr uint32_t cMinusOne = UINT32_MAX; // adding this subtracts 1, because unsigned arithmetic wraps around

} // namespace

void ControlBlock::Retain() noexcept {
    if (AddToCount(strong, 1, std::memory_order_relaxed) != 0) return;
    std::fprintf(stderr,
                 "An object's destructor made a Ref to the object itself; use a WeakRef or its address there.\n");
    std::abort();
}

bool ControlBlock::TryRetain() noexcept {
    uint32_t count = strong.load(std::memory_order_relaxed);
    if (IsSingleThreaded()) return count != 0 && AddToCount(strong, 1, std::memory_order_relaxed);
    while (count != 0)
        if (strong.compare_exchange_weak(count, count + 1, std::memory_order_acquire, std::memory_order_relaxed))
            return true;
    return false;
}

void ControlBlock::Release() noexcept {
    if (AddToCount(strong, cMinusOne, std::memory_order_acq_rel) == 1) DestroyObject();
}

void ControlBlock::DestroyObject() noexcept {
    if (weak.load(std::memory_order_relaxed) > 1) sDeaths.fetch_add(1, std::memory_order_release);
    Destruction& destruction = sDestruction;
    if (destruction.depth == cDeepest) {
        destruction.waiting->push_back(this);
        return;
    }
    std::vector<ControlBlock*> waiting;
    const bool isOutermost = destruction.depth == 0;
    if (isOutermost) destruction.waiting = &waiting;
    ++destruction.depth;
    Destroy(this);
    while (isOutermost && !waiting.empty()) {
        ControlBlock* next = waiting.back();
        waiting.pop_back();
        Destroy(next);
    }
    --destruction.depth;
}

void ControlBlock::ReleaseWeak() noexcept {
    // The last reference to the block needs no atomic subtraction.
    if (weak.load(std::memory_order_acquire) != 1 && AddToCount(weak, cMinusOne, std::memory_order_acq_rel) != 1)
        return;
    this->~ControlBlock();
    ::operator delete(this);
}

int32_t Object::GetHashCode() const { return IdentityHash(this); }
std::string Object::ToString() const { return GetType().FullName(); }

int32_t IdentityHash(const void* object) noexcept {
    auto bits = reinterpret_cast<uintptr_t>(object) >> 4; // the low bits are the same for every object
    return static_cast<int32_t>((bits * 0x9E3779B97F4A7C15ull) >> 32);
}

bool DeathWatch::SomethingDied() noexcept {
    uint64_t now = sDeaths.load(std::memory_order_acquire);
    if (now == _seen) return false;
    _seen = now;
    return true;
}

} // namespace Qz
