#pragma once
// Converts values of builtin types to JSON and back without any loss.
//
//     JsonValue data = BuiltinData::Write(Value(TimeSpan::FromHours(2)));          // "02:00:00"
//     Value value = BuiltinData::Read(TypeOf<TimeSpan>(), data);
//
// Integers and floating-point numbers are written as JSON numbers, vectors as arrays of their components, and most
// other types as strings.
#include "runtime/json/JsonValue.h"
#include "runtime/types/Value.h"

namespace Qz::Serialization::BuiltinData {

// Returns whether values of the type can be written as JSON. Byte arrays, character arrays, colours and type references
// can't.
bool Has(const Type& type);
JsonValue Write(const ValueView& value);
Value Read(const Type& type, const JsonValue& data); // throws if `data` can't be converted to the type

// Returns whether the value is the default of its type, and can thus be omitted. Always returns false for strings,
// because an empty string differs from null.
bool IsDefault(const ValueView& value);

} // namespace Qz::Serialization::BuiltinData
