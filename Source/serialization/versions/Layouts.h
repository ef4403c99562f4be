#pragma once
// How the types of lower layers are stored. These types describe their members, but don't know the serializer and so
// can't mark them: the stored members are listed here by name.
#include "serialization/handlers/TypeHooks.h"

#include <span>
#include <string_view>

namespace Qz::Serialization {

struct TypeLayout {
    const Type* type;                          // the type, or the definition of a generic one
    std::span<const std::string_view> members; // in the order in which they are stored
    std::string_view beforeWriting = {};       // methods without parameters
    std::string_view afterLoading = {};
    TypeHooks hooks = {};
};

std::span<const TypeLayout> Layouts();
const TypeLayout* FindLayout(const Type& type);

} // namespace Qz::Serialization
