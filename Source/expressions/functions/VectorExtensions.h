#pragma once
// The functions that expressions can call on vectors: `speed.Normal()`.
#include "runtime/types/TypeOf.h"

namespace Qz::Core::Math {

struct VectorExtensions {
    VectorExtensions() = delete;
    static void Describe(DescriptionOf<VectorExtensions>& type);
};

} // namespace Qz::Core::Math
