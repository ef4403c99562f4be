#pragma once
// The position, rotation and scale of an object, and a quaternion type.
//
//     FTransform next = current + step;            // adds positions and rotations, multiplies scales
//     FTransform step = next - current;            // the inverse; dividing a scale by zero yields zero
#include "core/vectors/Vector3.h"

namespace Qz::Core::Math {

struct FTransform {
    static constexpr Vector3<FixedPointNumber> cFullSize{FixedPointNumber::One};

    Vector3<FixedPointNumber> Position, Rotation, Scale;

    static const FTransform Identity;

    constexpr FTransform() = default; // has a scale of zero, unlike Identity
    explicit constexpr FTransform(const Vector3<FixedPointNumber>& initPosition,
                                  const Vector3<FixedPointNumber>& initRotation = {},
                                  const Vector3<FixedPointNumber>& initScale = cFullSize)
        : Position(initPosition), Rotation(initRotation), Scale(initScale) {}

    friend FTransform operator+(const FTransform& t1, const FTransform& t2) {
        return FTransform(t1.Position + t2.Position, t1.Rotation + t2.Rotation, t1.Scale * t2.Scale);
    }
    friend FTransform operator-(const FTransform& t1, const FTransform& t2) {
        return FTransform(t1.Position - t2.Position, t1.Rotation - t2.Rotation, t1.Scale / t2.Scale);
    }
    bool operator==(const FTransform&) const = default;
    int32_t GetHashCode() const;
    std::string ToString() const; // "P: (0, 0, 0) R: (0, 0, 0) S: (1, 1, 1)"
};

inline constexpr FTransform FTransform::Identity{Vector3<FixedPointNumber>()};

struct FQuaternion {
    FixedPointNumber x, y, z, w;

    constexpr FQuaternion() = default;
    constexpr FQuaternion(FixedPointNumber initX, FixedPointNumber initY, FixedPointNumber initZ,
                          FixedPointNumber initW)
        : x(initX), y(initY), z(initZ), w(initW) {}
    // Creates a quaternion from integers. They must be in the range of fixed-point numbers.
    constexpr FQuaternion(int64_t initX, int64_t initY, int64_t initZ, int64_t initW)
        : x(initX), y(initY), z(initZ), w(initW) {}

    bool operator==(const FQuaternion&) const = default;
    bool Equals(const ValueView& obj) const; // throws ArgumentException if `obj` isn't a quaternion
    int32_t GetHashCode() const;
    std::string ToString() const; // "(0, 0, 0, 1)"
};

} // namespace Qz::Core::Math
