#pragma once
// dynamic_cast for components, which layouts and events do thousands of times a frame: it asks once a type.
//
//     if (auto* graphic = CastTo<Graphic>(component.Get())) …     // null if it is none; T may be an interface
//
// Not for a component that is still being made.
#include "engine/scene/Component.h"

namespace Qz::Engine {

// Where what is wanted lies in all components of one type. Others may push it out of its place in the table.
struct KnownCast {
    const Type* type = nullptr;
    const Type* wanted = nullptr;
    ptrdiff_t offset = 0;
};
inline thread_local KnownCast sKnownCasts[2048]; // a frame needs some hundred

template<class T> T* CastTo(Component* component) noexcept {
    constexpr ptrdiff_t cNone = PTRDIFF_MIN;
    if (!component) return nullptr;
    const Type *type = &component->GetType(), *wanted = &TypeOf<T>();
    auto* const start = reinterpret_cast<std::byte*>(component);
    const size_t mixed = (reinterpret_cast<uintptr_t>(type) + reinterpret_cast<uintptr_t>(wanted) * 37) / sizeof(Type);
    KnownCast& known = sKnownCasts[mixed % std::size(sKnownCasts)];
    if (known.type != type || known.wanted != wanted) {
        T* const found = dynamic_cast<T*>(component);
        known = {type, wanted, found ? reinterpret_cast<std::byte*>(found) - start : cNone};
    }
    return known.offset == cNone ? nullptr : reinterpret_cast<T*>(start + known.offset);
}

} // namespace Qz::Engine
