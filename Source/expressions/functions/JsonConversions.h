#pragma once
// The conversions that the functions of JsonFunctions.h offer: a table with a row for each.
#include "runtime/json/JsonValue.h"
#include "runtime/types/Value.h"

#include <span>

namespace Qz::Express::GlobalContext {

struct JsonConversion {
    std::string_view name;
    const Storage* result;
    // `where` is the key or path that led to the value, if one did.
    Value (*read)(const ValueView& value, const std::string* where);
    bool isStrict;
};
std::span<const JsonConversion> JsonConversions();

// Lists and dictionaries of any kind become arrays and objects; values that JSON has no form for become strings.
JsonValue ToJson(const ValueView& value);

} // namespace Qz::Express::GlobalContext
