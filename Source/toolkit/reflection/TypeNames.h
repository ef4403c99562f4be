#pragma once
// Converts between types and the names that content and tools use for them.
//
//     DeclarationName(TypeOf<Dictionary<std::string, Array<int>>>());        // "Dictionary<string, int[]>"
//     DeclarationName(type, true);                                           // with namespaces and enclosing classes
//     FindTypeByName("Qz.Box`1[[System.Int32, mscorlib, Version=4.0.0.0]], Qz.Core");   // or "Qz.Box`1<System.Int32>"
#include "runtime/types/Type.h"

namespace Qz::Core {

// Returns the type's name as it is written in content and tools.
std::string DeclarationName(const Type& type, bool full = false);

// Returns the registered type with this name, or null if there is none. Library names within `name` are ignored.
const Type* FindTypeByName(std::string_view name);

} // namespace Qz::Core
