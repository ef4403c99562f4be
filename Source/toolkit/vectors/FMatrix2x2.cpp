#include "toolkit/vectors/FMatrix2x2.h"

#include "runtime/text/Format.h"

namespace Qz::Core::Math {

FMatrix2x2 FMatrix2x2::BuildRotationMatrix(FixedPointNumber radians) {
    const FixedPointNumber sine = FixedPointNumber::Sin(radians), cosine = FixedPointNumber::Cos(radians);
    return {cosine, -sine, sine, cosine};
}

std::string FMatrix2x2::ToString() const {
    return Format(DeviceCulture(), "[ [{0}, {1}], [{2}, {3}] ]", m11, m12, m21, m22);
}

} // namespace Qz::Core::Math
