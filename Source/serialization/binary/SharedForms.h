#pragma once
// Strings, byte arrays and character arrays can be shared like objects: they are written once and then referred to. A
// stream contains them in one of two forms. Members declared with such a type store the bare value. Members that may
// hold any value store a block that begins with the type. References from both kinds of members can lead to either
// form.
#include "runtime/types/Type.h"

#include <cstdint>
#include <span>

namespace Qz::Serialization {

// Returns the size of the block header (length and type) in front of the value, or 0 for a bare value. `stored` begins
// with the block or the bare value.
//
// The second number tells the forms apart: it is the type's id only in a block. A bare value could only be mistaken for
// a block if it were invalid UTF-8, or an array crafted to look like a block.
size_t SizeOfHeader(std::span<const uint8_t> stored, const Type& type);

} // namespace Qz::Serialization
