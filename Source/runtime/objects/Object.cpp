#include "runtime/objects/Object.h"

#include "runtime/Exception.h"
#include "runtime/types/Type.h"

#include <cstdio>
#include <cstdlib>

namespace Qz {

namespace {
std::atomic<uint64_t> sDeaths{1};
}

void ControlBlock::Retain() noexcept {
    if (strong.fetch_add(1, std::memory_order_relaxed) != 0) return;
    std::fprintf(stderr,
                 "An object's destructor made a Ref to the object itself; use a WeakRef or its address there.\n");
    std::abort();
}

bool ControlBlock::TryRetain() noexcept {
    uint32_t count = strong.load(std::memory_order_relaxed);
    while (count != 0)
        if (strong.compare_exchange_weak(count, count + 1, std::memory_order_acquire, std::memory_order_relaxed))
            return true;
    return false;
}

void ControlBlock::Release() noexcept {
    if (strong.fetch_sub(1, std::memory_order_acq_rel) == 1) DestroyObject();
}

void ControlBlock::DestroyObject() noexcept {
    if (weak.load(std::memory_order_relaxed) > 1) sDeaths.fetch_add(1, std::memory_order_relaxed);
    reinterpret_cast<Object*>(this + 1)->~Object();
    ReleaseWeak();
}

void ControlBlock::ReleaseWeak() noexcept {
    if (weak.fetch_sub(1, std::memory_order_acq_rel) != 1) return;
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
