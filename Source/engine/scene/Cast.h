#pragma once
// A faster dynamic_cast for components, because layouts and events need thousands of casts per frame. The result for
// each pair of types is cached.
//
//     if (auto* graphic = CastTo<Graphic>(component.Get())) …     // null if it isn't a Graphic; T may be an interface
//
// CastTo doesn't work while the component's constructor is running.
#include "engine/scene/Component.h"

#include <array>
#include <utility>

namespace Qz::Engine {

// The offset of the base class `wanted` in objects of the class `type`.
struct KnownCast {
    const Type* type = nullptr;
    const Type* wanted = nullptr;
    ptrdiff_t offset = 0;

    bool Is(const Type* from, const Type* to) const noexcept { return type == from && wanted == to; }
};
// A hash table of known casts. Each entry holds two casts, the latest first, because some of the few hundred casts per
// frame collide.
inline thread_local std::array<KnownCast, 2> sKnownCasts[1024];

template<class T> T* CastTo(Component* component) noexcept {
    constexpr ptrdiff_t cNone = PTRDIFF_MIN;
    if (!component) return nullptr;
    const Type *type = &component->GetType(), *wanted = &TypeOf<T>();
    auto* const start = reinterpret_cast<std::byte*>(component);
    const size_t mixed = (reinterpret_cast<uintptr_t>(type) + reinterpret_cast<uintptr_t>(wanted) * 37) / sizeof(Type);
    auto& [known, former] = sKnownCasts[mixed % std::size(sKnownCasts)];
    if (!known.Is(type, wanted)) {
        std::swap(known, former);
        if (!known.Is(type, wanted)) {
            T* const found = dynamic_cast<T*>(component);
            known = {type, wanted, found ? reinterpret_cast<std::byte*>(found) - start : cNone};
        }
    }
    return known.offset == cNone ? nullptr : reinterpret_cast<T*>(start + known.offset);
}

} // namespace Qz::Engine
