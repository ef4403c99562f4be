#pragma once
// The types that are written by code of their own, without a version: numbers, text, points in time, vectors.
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
