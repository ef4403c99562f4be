#pragma once
// Replacements for the pattern functions of Lua's `string` library, with the same results. Matching a pattern with many
// repetitions may take very long. These functions count each step as the script's work, so that a script that takes too
// long is stopped.
#include "slots/Names.h"

struct lua_State;

namespace ZodaDerira2 {

int FindPattern(lua_State* lua);    // string.find(text, pattern, first, isPlain)
int MatchPattern(lua_State* lua);   // string.match(text, pattern, first)
int IteratePattern(lua_State* lua); // string.gmatch(text, pattern, first)
int ReplacePattern(lua_State* lua); // string.gsub(text, pattern, replacement, max)

} // namespace ZodaDerira2
