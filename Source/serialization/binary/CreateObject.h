#pragma once
// Creates the objects that deserialization fills.
#include "serialization/versions/TypeRegistry.h"

namespace Qz::Serialization {

// Creates an object with the `create` hook if there is one, and with the default constructor otherwise. `hooks` may be
// null. Throws SerializationException if no object is created.
Ref<Object> CreateObject(const TypeVersionInfo& version, const TypeHooks* hooks);

} // namespace Qz::Serialization
