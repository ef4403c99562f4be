#pragma once
// The libraries for scripts: Lua's basic functions, `string`, `table`, `math`, `utf8`, `coroutine`, the time in `os`,
// and two tables of our own:
//
//     bit32.band(6, 3)                        -- 2; also bor, bxor, bnot, btest, lshift, rshift, arshift, lrotate, rrotate
//     json.serialize(json.parse("[1, 2]"))    -- "[1,2]"
#include "slots/Names.h"

struct lua_State;

namespace ZodaDerira2 {

// `count` is a Lua function that adds to a script's work. If that is too much, it ends the script, even if the script
// catches errors.
void OpenLibraries(lua_State* lua, int (*count)(lua_State*));
void PushGlobals(lua_State* lua); // pushes a table with copies of the libraries, which a script may change

} // namespace ZodaDerira2
