#pragma once
// Makes the current version of a type from what the type says of itself. For TypeRegistry.cpp.
#include "serialization/versions/TypeRegistry.h"

namespace Qz::Serialization {

bool CanBeStored(const Type& type);
// The first step: it fills in what can be told without asking for other types.
void BeginVersion(TypeVersionInfo& version);
// The second step: it adds the members, elements and parameters, which may make further types known.
void CompleteVersion(TypeVersionInfo& version);
std::string MakeHeader(const TypeVersionInfo& version);

} // namespace Qz::Serialization
