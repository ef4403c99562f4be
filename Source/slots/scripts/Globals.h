#pragma once
// The names that scripts know of their machine, beside its strategies and the libraries: Globals.cpp has them all.
#include "slots/scripts/LuaScript.h"

namespace ZodaDerira2 {

void AddGameGlobals(SlotGame& game, LuaScript& script);
// Those of a script that sees each reply of the host, in `DeserializeResponse(endpoint, reply)`, before the models do.
void AddModelGlobals(SlotGame& game, LuaScript& script);

// Of the machines or of their engine, by its full name or its own; null, and a line in the log, if there is none.
const Type* FindScriptType(const std::string& name);
const Type* TryFindScriptType(const std::string& name); // without the line

} // namespace ZodaDerira2
