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
Value Read(const Type& type, const JsonValue& data); // raises for what is no such value

// What a type starts with needs no data. Text always does: nothing is not the same as empty text.
bool IsDefault(const ValueView& value);

} // namespace Qz::Serialization::BuiltinData
