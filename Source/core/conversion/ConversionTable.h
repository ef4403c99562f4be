#pragma once
// The thirteen types of numbers, and how each becomes the others. TypeUtil.h is how everyone else gets at it.
#include "core/conversion/TypeConversion.h"

namespace Qz::Core::TypeExtensions {

constexpr int32_t cNumberTypeCount = 13;

// The place of a type in the table; -1 for types that aren't numbers.
int32_t IndexOfNumber(const Type& type) noexcept;

// Gives null where a number can't become the other type. A type converts to itself by a copy.
const NumberConversion* FindNumberConversion(int32_t source, int32_t result) noexcept;

} // namespace Qz::Core::TypeExtensions
