#pragma once
// What expressions can do with vectors: `speed.Normal()`.
#include "runtime/types/TypeOf.h"

namespace Qz::Core::Math {

struct VectorExtensions {
    VectorExtensions() = delete;
    static void Describe(DescriptionOf<VectorExtensions>& type);
};

} // namespace Qz::Core::Math
