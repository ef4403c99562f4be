#pragma once
// How types are stored that say nothing of it themselves, because they belong to lower layers.
#include "serialization/handlers/TypeHooks.h"

#include <span>
#include <string_view>

namespace Qz::Serialization {

struct TypeLayout {
    const Type* type; // the type, or the definition of a generic one
    std::span<const std::string_view> members;
    TypeHooks hooks;
};

const TypeLayout* FindLayout(const Type& type);
std::span<const TypeLayout> Layouts();

} // namespace Qz::Serialization
