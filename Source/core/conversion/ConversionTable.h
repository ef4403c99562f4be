#pragma once
// The thirteen number types, and the conversions between them. Use them through TypeUtil.h.
#include "core/conversion/TypeConversion.h"

namespace Qz::Core::TypeExtensions {

constexpr int32_t cNumberTypeCount = 13;

// Returns the index of a type in the table, or -1 if it isn't a number type.
int32_t IndexOfNumber(const Type& type) noexcept;

// Returns null if there is no conversion between the two types. A type is converted to itself by copying.
const NumberConversion* FindNumberConversion(int32_t source, int32_t result) noexcept;

} // namespace Qz::Core::TypeExtensions
