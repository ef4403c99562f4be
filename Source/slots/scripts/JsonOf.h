#pragma once
// Converts any value that scripts have to JSON: records and objects with the fields that their types describe.
//
//     JsonValue written = JsonOf(lua, model);      // throws for a function, and for a value that contains itself
#include "runtime/json/JsonValue.h"
#include "slots/Names.h"

struct lua_State;

namespace ZodaDerira2 {

JsonValue JsonOf(lua_State* lua, const Value& value);

} // namespace ZodaDerira2
