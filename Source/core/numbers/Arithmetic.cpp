#include "core/numbers/Arithmetic.h"

#include "runtime/Exception.h"

namespace Qz::Core::Math {

void RaiseNoArithmetic(const Type& type) {
    throw Exception("Type " + type.FullName() + " does not have an arithmetic logic handler defined for it");
}

} // namespace Qz::Core::Math
