#pragma once
// Makes the empty object into which a stored one is read.
#include "serialization/versions/TypeRegistry.h"

namespace Qz::Serialization {

// Creates the object with `hooks`, which may be null, or else with the class's default constructor. Throws
// SerializationException if there is neither.
Ref<Object> CreateObject(const TypeVersionInfo& version, const TypeHooks* hooks);

} // namespace Qz::Serialization
