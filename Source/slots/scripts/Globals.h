#pragma once
// Adds the global variables through which scripts use their machine, except for its strategies and the libraries.
// Globals.cpp lists them.
#include "slots/scripts/LuaScript.h"

namespace ZodaDerira2 {

void AddGameGlobals(SlotGame& game, LuaScript& script);
// For a script that may change the host's replies: adds a few functions, and calls the script's
// `DeserializeResponse(endpoint, reply)` with each reply before the models read it.
void AddModelGlobals(SlotGame& game, LuaScript& script);

// Finds a type of the machines or of their engine by its full or short name. If there is none, logs an error and
// returns null.
const Type* FindScriptType(const std::string& name);
const Type* TryFindScriptType(const std::string& name); // logs nothing

} // namespace ZodaDerira2
