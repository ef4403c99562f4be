#pragma once
// Through this function the value tree brings values of older versions up to date (transforms/TypeDataConverter.h).
#include "serialization/tree/ITypeValue.h"

namespace Qz::Serialization {

// The value in the current version of its type, made in the value's tree; `value` itself if it has that already. Its
// items may still be of older versions: each is brought up to date by itself when it is asked for its value. Null if
// this build can't read that version any more.
ITypeValue* CurrentForm(ITypeValue& value);

} // namespace Qz::Serialization
