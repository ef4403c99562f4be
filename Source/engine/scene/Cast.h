#pragma once
// dynamic_cast for components, which layouts and events do thousands of times a frame: it asks once a type.
//
//     if (auto* graphic = CastTo<Graphic>(component.Get())) …     // null if it is none; T may be an interface
//
// Not for a component that is still being made.
#include "engine/scene/Component.h"

namespace Qz::Engine {

template<class T> T* CastTo(Component* component) noexcept {
    // Where the T lies in all components of one type. Others may push it out of its place in the table.
    struct Known {
        const Type* type = nullptr;
        ptrdiff_t offset = 0;
    };
    constexpr ptrdiff_t cNone = PTRDIFF_MIN;
    static thread_local Known table[64];
    if (!component) return nullptr;
    const Type* type = &component->GetType();
    auto* const start = reinterpret_cast<std::byte*>(component);
    Known& known = table[reinterpret_cast<uintptr_t>(type) / sizeof(Type) % std::size(table)];
    if (known.type != type) {
        T* const found = dynamic_cast<T*>(component);
        known = {type, found ? reinterpret_cast<std::byte*>(found) - start : cNone};
    }
    return known.offset == cNone ? nullptr : reinterpret_cast<T*>(start + known.offset);
}

} // namespace Qz::Engine
