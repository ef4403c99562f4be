#pragma once
// A 2x2 matrix for row vectors: Multiply returns the vector times the matrix.
//
//     auto turn = FMatrix2x2::BuildRotationMatrix(FixedPointNumber::HalfPi);
//     turn.Multiply({FixedPointNumber::One, FixedPointNumber::Zero})           // (0, -1): clockwise
#include "core/vectors/Vector2.h"

namespace Qz::Core::Math {

struct FMatrix2x2 {
    FixedPointNumber m11, m12, m21, m22;

    static const FMatrix2x2 Identity, Zero, One;

    Vector2<FixedPointNumber> Multiply(const Vector2<FixedPointNumber>& v) const {
        return {v.x * m11 + v.y * m21, v.x * m12 + v.y * m22};
    }
    static FMatrix2x2 BuildRotationMatrix(FixedPointNumber radians);
    std::string ToString() const; // "[ [1, 0], [0, 1] ]"
};

inline constexpr FMatrix2x2 FMatrix2x2::Identity{FixedPointNumber::One, FixedPointNumber::Zero, FixedPointNumber::Zero,
                                                 FixedPointNumber::One};
inline constexpr FMatrix2x2 FMatrix2x2::Zero{};
inline constexpr FMatrix2x2 FMatrix2x2::One{FixedPointNumber::One, FixedPointNumber::One, FixedPointNumber::One,
                                            FixedPointNumber::One};

} // namespace Qz::Core::Math
