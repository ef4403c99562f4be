#pragma once
// The serialized members of types from lower layers. These types describe their members, but can't mark them as
// serialized, because lower layers must not depend on the serializer.
#include "serialization/handlers/TypeHooks.h"

#include <span>
#include <string_view>

namespace Qz::Serialization {

struct TypeLayout {
    const Type* type;                          // the type, or the definition of a generic type
    std::span<const std::string_view> members; // in serialization order
    std::string_view beforeWriting = {};       // name of a method without parameters, or empty
    std::string_view afterLoading = {};
    TypeHooks hooks = {};
};

std::span<const TypeLayout> Layouts();
const TypeLayout* FindLayout(const Type& type);

} // namespace Qz::Serialization
