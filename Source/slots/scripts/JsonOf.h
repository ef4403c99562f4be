#pragma once
// Converts any value from a script to JSON. Records and objects are written with the fields that their types describe.
//
//     JsonValue written = JsonOf(lua, model);      // functions become ""; throws if a value contains itself
#include "runtime/json/JsonValue.h"
#include "slots/Names.h"

struct lua_State;

namespace ZodaDerira2 {

JsonValue JsonOf(lua_State* lua, const Value& value);

} // namespace ZodaDerira2
