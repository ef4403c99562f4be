#pragma once
// Reads values through the value tree, which brings data of older builds up to date.
#include "serialization/binary/Reader.h"

namespace Qz::Serialization {

// Reads the next value and moves the reader past it. If a version is given, the value is read as if it was stored with
// that version.
Value LoadThroughTree(Reader& reader, const TypeVersionInfo* version = nullptr);

} // namespace Qz::Serialization
