#pragma once
#include "runtime/types/Type.h"

namespace Orvenna {

// The components that the store's templates find by name.
std::vector<const Qz::Type*> StoreComponents();

} // namespace Orvenna
