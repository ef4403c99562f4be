#pragma once
// Makes the current version of a type from what the type says of itself. For TypeRegistry.cpp.
#include "serialization/versions/TypeRegistry.h"

namespace Qz::Serialization {

bool CanBeStored(const Type& type);
// What can be said without asking for other types that are stored.
void BeginVersion(TypeVersionInfo& version);
// Members, elements and parameters, which may make further types known.
void CompleteVersion(TypeVersionInfo& version);
std::string MakeHeader(const TypeVersionInfo& version);

} // namespace Qz::Serialization
