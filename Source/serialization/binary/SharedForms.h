#pragma once
// Strings, and arrays of bytes or characters, may be written once and then referred to, like objects. A stream contains
// them in one of two forms: alone if the member is declared with their type, and in a block that begins with their type
// if the member may hold any value. A reference from either kind of member may lead to either form.
#include "runtime/types/Type.h"

#include <cstdint>
#include <span>

namespace Qz::Serialization {

// Returns the size of the length and type in front of a value that is stored in a block, and 0 for one that is stored
// alone. `stored` begins with the value, or with its block.
//
// The number after the length tells the forms apart: it is the type's id only in a block. A value that is stored alone
// could only have the same bytes there if it were invalid UTF-8, or an array that was made to look like a block.
size_t SizeOfHeader(std::span<const uint8_t> stored, const Type& type);

} // namespace Qz::Serialization
