#pragma once
// Adds the names by which scripts use their machine, besides its strategies and the libraries. They are listed in
// Globals.cpp.
#include "slots/scripts/LuaScript.h"

namespace ZodaDerira2 {

void AddGameGlobals(SlotGame& game, LuaScript& script);
// The same for a script that gets each reply of the host before the models do, in `DeserializeResponse(endpoint,
// reply)`.
void AddModelGlobals(SlotGame& game, LuaScript& script);

// Finds a type of the machines or of their engine by its full or short name. If there is none, logs an error and
// returns null.
const Type* FindScriptType(const std::string& name);
const Type* TryFindScriptType(const std::string& name); // logs nothing

} // namespace ZodaDerira2
