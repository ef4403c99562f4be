#pragma once
// Whatever scripts hold, as JSON: records and objects with the fields that their types describe.
//
//     JsonValue written = JsonOf(lua, model);      // raises for a function, and for what is part of itself
#include "runtime/json/JsonValue.h"
#include "slots/Names.h"

struct lua_State;

namespace ZodaDerira2 {

JsonValue JsonOf(lua_State* lua, const Value& value);

} // namespace ZodaDerira2
