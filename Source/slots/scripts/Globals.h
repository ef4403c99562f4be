#pragma once
// Adds the global variables through which scripts use their machine. Globals.cpp lists them. Strategies and libraries
// are added elsewhere.
#include "slots/scripts/LuaScript.h"

namespace ZodaDerira2 {

void AddGameGlobals(SlotGame& game, LuaScript& script);
// Prepares a script that may change the host's replies: adds a few global functions, and calls the script's
// `DeserializeResponse(endpoint, reply)` with each reply before the models read it.
void AddModelGlobals(SlotGame& game, LuaScript& script);

// Returns the type with that full or short name, if scripts may use it. Otherwise, logs an error and returns null.
const Type* FindScriptType(const std::string& name);
const Type* TryFindScriptType(const std::string& name); // doesn't log an error

} // namespace ZodaDerira2
