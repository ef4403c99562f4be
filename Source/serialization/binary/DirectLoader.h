#pragma once
// The direct loader creates objects straight from serialized data. All types in the data must be in their current
// version. Data from older builds is loaded through the value tree instead (tree/LoadTree.h).
#include "serialization/binary/Reader.h"

namespace Qz::Serialization {

// Reads the next value and advances the reader past it.
Value LoadDirectly(Reader& reader);

} // namespace Qz::Serialization
