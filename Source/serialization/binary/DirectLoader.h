#pragma once
// The direct loader makes objects straight from the bytes. Every type in them must be stored in its current version;
// older data goes through the value tree (tree/LoadTree.h).
#include "serialization/binary/Reader.h"

namespace Qz::Serialization {

// Reads the next value and moves the reader past it.
Value LoadDirectly(Reader& reader);

} // namespace Qz::Serialization
