#pragma once
// Strings and arrays of bytes or characters are written once and then referred to, like objects. A stream contains them
// in one of two forms: alone if the place is declared with their type, and in a block that begins with their type if
// the place may hold anything. A reference from either place may lead to either form.
#include "runtime/types/Type.h"

#include <cstdint>
#include <span>

namespace Qz::Serialization {

// The number of bytes before such a value: the length and the type of its block, or 0.
//
// The two forms can't be mistaken for each other. A value that is stored alone begins with its length. What follows
// could only look like a type if it were a string that isn't UTF-8, or an array of bytes made to look like one.
size_t SizeOfHeader(std::span<const uint8_t> stored, const Type& type);

} // namespace Qz::Serialization
