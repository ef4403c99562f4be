#pragma once
// Functions that expressions can call on vectors, such as `speed.Normal()`.
#include "runtime/types/TypeOf.h"

namespace Qz::Core::Math {

struct VectorExtensions {
    VectorExtensions() = delete;
    static void Describe(DescriptionOf<VectorExtensions>& type);
};

} // namespace Qz::Core::Math
