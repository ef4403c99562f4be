#pragma once
// Creates the current version of a type from its description. For TypeRegistry.cpp.
#include "serialization/versions/TypeRegistry.h"

namespace Qz::Serialization {

bool CanBeStored(const Type& type);
// The first step: fills in what doesn't depend on other types.
void BeginVersion(TypeVersionInfo& version);
// The second step: adds the members, elements and parameters, which may register further types.
void CompleteVersion(TypeVersionInfo& version);
std::string MakeHeader(const TypeVersionInfo& version);

} // namespace Qz::Serialization
