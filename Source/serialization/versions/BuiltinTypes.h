#pragma once
// The types that have their own code to write and read them, and no versions: numbers, strings, durations, dates,
// vectors, colours.
#include "serialization/versions/Step.h"

#include <string_view>

namespace Qz::Serialization {

struct BuiltinType {
    const Type* type;
    std::string_view name; // the short name; empty: taken from the full name
    Wire wire;
    uint16_t size = 0; // for Raw
    const Coding* coding = nullptr;
};

// In the order in which they are registered.
std::span<const BuiltinType> BuiltinTypes();
const BuiltinType* FindBuiltinType(const Type& type);

} // namespace Qz::Serialization
