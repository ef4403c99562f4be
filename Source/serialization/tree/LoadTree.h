#pragma once
// Reads values through a tree of their stored parts, which brings data of older builds up to date.
#include "serialization/binary/Reader.h"

namespace Qz::Serialization {

// The next value of the reader.
Value LoadThroughTree(Reader& reader);

} // namespace Qz::Serialization
