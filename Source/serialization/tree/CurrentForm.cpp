#include "serialization/tree/CurrentForm.h"

#include "serialization/transforms/TypeDataConverter.h"

namespace Qz::Serialization {

ITypeValue* CurrentForm(ITypeValue& value) { return TypeDataConverter::ToCurrent(value); }

} // namespace Qz::Serialization
