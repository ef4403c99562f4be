#pragma once
// What Lua itself gives to scripts: the basic functions, `string`, `table`, `math`, `utf8`, `coroutine`, the time in
// `os`, and two tables of our own:
//
//     bit32.band(6, 3)                        -- 2; also bor, bxor, bnot, btest, lshift, rshift, arshift, lrotate, rrotate
//     json.serialize(json.parse("[1, 2]"))    -- "[1,2]"
#include "slots/Names.h"

struct lua_State;

namespace ZodaDerira2 {

// `count` is a function for scripts: it adds to what one has done, and ends it when that is too much, also if it
// catches errors.
void OpenLibraries(lua_State* lua, int (*count)(lua_State*));
void PushGlobals(lua_State* lua); // a table of them that a script may change

} // namespace ZodaDerira2
