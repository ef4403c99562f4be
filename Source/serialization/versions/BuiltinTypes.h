#pragma once
// Builtin types have custom serialization code and no versions. They include numbers, strings, durations, dates,
// vectors and colours.
#include "serialization/versions/Step.h"

#include <string_view>

namespace Qz::Serialization {

struct BuiltinType {
    const Type* type;
    std::string_view name; // short name; if empty, it is derived from the full name
    Wire wire;
    uint16_t size = 0; // in bytes, for Wire::Raw
    const Coding* coding = nullptr;
};

// Returns all builtin types in the order in which they are registered.
std::span<const BuiltinType> BuiltinTypes();
const BuiltinType* FindBuiltinType(const Type& type);

} // namespace Qz::Serialization
