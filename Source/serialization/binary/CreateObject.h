#pragma once
// Makes the empty object into which a stored one is read.
#include "serialization/versions/TypeRegistry.h"

namespace Qz::Serialization {

// The object is made by `hooks`, which may be null, or else by the class's constructor without parameters. Raises
// SerializationException if there is neither.
Ref<Object> CreateObject(const TypeVersionInfo& version, const TypeHooks* hooks);

} // namespace Qz::Serialization
