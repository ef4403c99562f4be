#pragma once
// The libraries that scripts can use: Lua's basic functions, `string`, `table`, `math`, `utf8`, `coroutine`, the time
// functions of `os`, and two custom libraries:
//
//     bit32.band(6, 3)                        -- 2; also bor, bxor, bnot, btest, lshift, rshift, arshift, lrotate, rrotate
//     json.serialize(json.parse("[1, 2]"))    -- "[1,2]"
#include "slots/Names.h"

struct lua_State;

namespace ZodaDerira2 {

// `count` is a Lua function that adds to a script's work. If the script has done too much work, `count` ends it, even
// if the script catches errors.
void OpenLibraries(lua_State* lua, int (*count)(lua_State*));
void PushGlobals(lua_State* lua); // pushes a new table with copies of the libraries, so that a script may change them

} // namespace ZodaDerira2
