#pragma once
// The thirteen number types, and the conversions between them. Other code uses them through TypeUtil.h.
#include "core/conversion/TypeConversion.h"

namespace Qz::Core::TypeExtensions {

constexpr int32_t cNumberTypeCount = 13;

// The index of a type in the table; -1 for types that aren't numbers.
int32_t IndexOfNumber(const Type& type) noexcept;

// Returns null if there is no conversion between the two types. A type is converted to itself by copying.
const NumberConversion* FindNumberConversion(int32_t source, int32_t result) noexcept;

} // namespace Qz::Core::TypeExtensions
