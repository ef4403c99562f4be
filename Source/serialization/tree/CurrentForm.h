#pragma once
// The function with which the value tree converts values of older versions (transforms/TypeDataConverter.h).
#include "serialization/tree/ITypeValue.h"

namespace Qz::Serialization {

// Converts the value to the current version of its type. The result belongs to the same tree, or is `value` itself if
// that is already current. Items may still have older versions: each is converted when its value is needed. Returns
// null if this build can no longer read the value's version.
ITypeValue* CurrentForm(ITypeValue& value);

} // namespace Qz::Serialization
