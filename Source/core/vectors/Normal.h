#pragma once
// Normalizes a vector, that is, scales it to length one. Returns Zero if the vector is too short to have a direction.
//
//     Vector3<FixedPointNumber> toward = Normal(other - position);
//
// The length is computed in double precision, except for fixed-point vectors. A fixed-point normal may be too long by
// its last bit.
#include "core/vectors/Vector2.h"
#include "core/vectors/Vector3.h"

namespace Qz::Core::Math {

template<class V>
    requires FractionalNumber<typename V::Element>
V Normal(const V& v) {
    const typename V::Element squared = v.LenSquared();
    if (NearZero(squared)) return V::Zero;
    if constexpr (std::same_as<typename V::Element, FixedPointNumber>)
        return v / FixedPointNumber::Sqrt(squared, 0);
    else
        return v / std::sqrt(static_cast<double>(squared));
}

} // namespace Qz::Core::Math
