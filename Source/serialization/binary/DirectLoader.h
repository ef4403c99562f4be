#pragma once
// Makes values straight from their bytes, which must be of current versions.
#include "serialization/binary/Reader.h"

namespace Qz::Serialization {

// The next value of the reader.
Value LoadDirectly(Reader& reader);

} // namespace Qz::Serialization
