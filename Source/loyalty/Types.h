#pragma once
#include "runtime/types/Type.h"

namespace Orvenna {

// Returns the components that the store's templates refer to by name.
std::vector<const Qz::Type*> StoreComponents();

} // namespace Orvenna
