#pragma once
// Values of builtin types as JSON that reads back exactly, whatever program reads it.
//
//     JsonValue data = BuiltinData::Write(Value(TimeSpan::FromHours(2)));          // "02:00:00"
//     Value value = BuiltinData::Read(TypeOf<TimeSpan>(), data);
//
// Numbers stand for themselves, vectors for a list of their components; the rest is text.
#include "runtime/json/JsonValue.h"
#include "runtime/types/Value.h"

namespace Qz::Serialization::BuiltinData {

// Byte and character arrays, colours and types have no such form.
bool Has(const Type& type);
JsonValue Write(const ValueView& value);
Value Read(const Type& type, const JsonValue& data); // raises if the data is no value of the type

// Whether the value is what new values of its type are, and so needs no data. A text never is: an empty one is
// something else than none.
bool IsDefault(const ValueView& value);

} // namespace Qz::Serialization::BuiltinData
