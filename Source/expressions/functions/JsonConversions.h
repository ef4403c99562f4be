#pragma once
// The table of conversions behind the functions of JsonFunctions.h.
#include "runtime/json/JsonValue.h"
#include "runtime/types/Value.h"

#include <span>

namespace Qz::Express::GlobalContext {

struct JsonConversion {
    std::string_view name;
    const Storage* result;
    // `where` is the key or path at which the value was found, or null if the value was passed directly.
    Value (*read)(const ValueView& value, const std::string* where);
    bool isStrict;
};
std::span<const JsonConversion> JsonConversions();

// Converts a value to JSON. Lists and dictionaries of any kind become arrays and objects; values that JSON can't
// represent become strings.
JsonValue ToJson(const ValueView& value);

} // namespace Qz::Express::GlobalContext
