#pragma once
// Loads values through the value tree. Unlike direct loads, this also converts data from older builds.
#include "serialization/binary/Reader.h"

namespace Qz::Serialization {

// Reads the next value and advances the reader past it. If `version` is given, it overrides the version that is stored
// with the value.
Value LoadThroughTree(Reader& reader, const TypeVersionInfo* version = nullptr);

} // namespace Qz::Serialization
