#pragma once
// Values of builtin types as JSON that reads back exactly, whatever program reads it.
//
//     JsonValue data = BuiltinData::Write(Value(TimeSpan::FromHours(2)));          // "02:00:00"
//     Value value = BuiltinData::Read(TypeOf<TimeSpan>(), data);
//
// Numbers are written as numbers, vectors as lists of their components, and the rest as strings.
#include "runtime/json/JsonValue.h"
#include "runtime/types/Value.h"

namespace Qz::Serialization::BuiltinData {

// Byte and character arrays, colours and types have no such form.
bool Has(const Type& type);
JsonValue Write(const ValueView& value);
Value Read(const Type& type, const JsonValue& data); // throws if the data isn't a value of the type

// Whether the value is the default of its type, and so needs no data. This is never true for a string: an empty one
// differs from null.
bool IsDefault(const ValueView& value);

} // namespace Qz::Serialization::BuiltinData
