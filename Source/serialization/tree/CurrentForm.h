#pragma once
// Through this function the value tree brings values of older versions up to date (transforms/TypeDataConverter.h).
#include "serialization/tree/ITypeValue.h"

namespace Qz::Serialization {

// Returns the value in the current version of its type, created in the value's tree, or `value` itself if it is current
// already. Its items may still be of older versions: each is brought up to date separately when its value is needed.
// Null if this build can't read that version any more.
ITypeValue* CurrentForm(ITypeValue& value);

} // namespace Qz::Serialization
