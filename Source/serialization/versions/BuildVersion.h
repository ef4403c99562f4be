#pragma once
// Creates the current version of a type from its description. Internal to this layer.
#include "serialization/versions/TypeRegistry.h"

namespace Qz::Serialization {

bool CanBeStored(const Type& type);
// Step 1: fills in everything that doesn't depend on other types.
void BeginVersion(TypeVersionInfo& version);
// Step 2: adds the members, elements and parameters. This may register further types.
void CompleteVersion(TypeVersionInfo& version);
std::string MakeHeader(const TypeVersionInfo& version);

} // namespace Qz::Serialization
