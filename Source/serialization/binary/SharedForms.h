#pragma once
// Texts and arrays of bytes or characters are written once and then referred to, as objects are. They lie in a stream
// in one of two forms: by themselves where such a value is declared, and in a block that begins with their type where
// anything may stand. A reference from either place may lead to either form.
#include "runtime/types/Type.h"

#include <cstdint>
#include <span>

namespace Qz::Serialization {

// How many bytes lie before such a value: the length and the type of its block, or nothing.
//
// The two forms can't be mistaken for each other: by itself, a value begins with its length, and what follows in the
// place of the type would have to be a text that isn't UTF-8, or an array of bytes made to look like that.
size_t SizeOfHeader(std::span<const uint8_t> stored, const Type& type);

} // namespace Qz::Serialization
