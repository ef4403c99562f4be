#pragma once
// The object that a stored one is read into.
#include "serialization/versions/TypeRegistry.h"

namespace Qz::Serialization {

// As `hooks` say, which may be null, or else by the class's constructor without parameters. Raises if there is neither.
Ref<Object> CreateObject(const TypeVersionInfo& version, const TypeHooks* hooks);

} // namespace Qz::Serialization
