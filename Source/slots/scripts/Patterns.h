#pragma once
// The pattern functions of Lua's `string`, with the same results. A pattern with many repetitions may take longer than
// a player can wait. Here each try counts as work of the script, which is ended in time.
#include "slots/Names.h"

struct lua_State;

namespace ZodaDerira2 {

int FindPattern(lua_State* lua);    // string.find(text, pattern, first, isPlain)
int MatchPattern(lua_State* lua);   // string.match(text, pattern, first)
int WalkPattern(lua_State* lua);    // string.gmatch(text, pattern, first)
int ReplacePattern(lua_State* lua); // string.gsub(text, pattern, replacement, max)

} // namespace ZodaDerira2
