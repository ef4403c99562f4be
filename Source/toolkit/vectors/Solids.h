#pragma once
// Simple three-dimensional solids for any number type, with intersection tests. Solids that touch each other intersect.
//
//     Sphere<FixedPointNumber> ball{center, radius};
//     ball.Intersects(AxisAlignedCylinder<FixedPointNumber>(pillarCenter, height, pillarRadius));
//
// The tests compare squared lengths, so integers must be small enough to be squared. In tests against cylinders, a
// sphere is treated as the upright cylinder that encloses it. The test of a sector checks only one point of the
// cylinder, and may miss a cylinder that only overlaps the sector's edge near its tip.
#include "core/vectors/Vector2.h"
#include "core/vectors/Vector3.h"

namespace Qz::Core::Math {

template<class T> struct AxisAlignedCylinder;

template<class T> struct Sphere {
    Vector3<T> Center;
    T Radius{};

    bool Intersects(const Sphere& other) const {
        const T reach = Arithmetic<T>::Add(Radius, other.Radius);
        return (Center - other.Center).LenSquared() <= Arithmetic<T>::Multiply(reach, reach);
    }
    bool Intersects(const AxisAlignedCylinder<T>& cylinder) const {
        return cylinder.Meets(Center - cylinder.Center, Radius, Radius);
    }
};

// A wedge of an upright cylinder, centred on a horizontal direction.
template<class T> struct AxisAlignedCylindricalSector {
    static constexpr Vector3<T> AlignedAxis{T(0), T(1), T(0)};

    Vector3<T> Center;        // the tip of the wedge, at half height
    Vector2<T> UnitDirection; // on the ground: y is the z coordinate in space
    T Radius{};
    T AngleInRadians{}; // half of the opening angle
    T HalfHeight{};

    bool Intersects(const AxisAlignedCylinder<T>& cylinder) const;
};

template<class T> struct AxisAlignedCylinder {
    static constexpr Vector3<T> AlignedAxis{T(0), T(1), T(0)};

    Vector3<T> Center;
    T HalfHeight{};
    T Radius{};

    AxisAlignedCylinder() = default;
    AxisAlignedCylinder(const Vector3<T>& center, const T& height, const T& radius)
        : Center(center), HalfHeight(Arithmetic<T>::Divide(height, 2.0)), Radius(radius) {}
    T Height() const { return Arithmetic<T>::Multiply(HalfHeight, 2.0); }

    bool Intersects(const AxisAlignedCylinder& other) const {
        return Meets(Center - other.Center, other.HalfHeight, other.Radius);
    }
    bool Intersects(const Sphere<T>& sphere) const { return sphere.Intersects(*this); }
    bool Intersects(const AxisAlignedCylindricalSector<T>& sector) const { return sector.Intersects(*this); }

    // Whether this cylinder intersects another one with the given half height and radius. `distance` is the vector
    // between their centres.
    bool Meets(const Vector3<T>& distance, const T& halfHeight, const T& radius) const {
        using A = Arithmetic<T>;
        const auto axial = Vector3<T>::Projection(distance, AlignedAxis);
        const T height = A::Add(HalfHeight, halfHeight), reach = A::Add(Radius, radius);
        return !(axial.LenSquared() > A::Multiply(height, height)) &&
               !((distance - axial).LenSquared() > A::Multiply(reach, reach));
    }
};

template<class T> bool AxisAlignedCylindricalSector<T>::Intersects(const AxisAlignedCylinder<T>& cylinder) const {
    using A = Arithmetic<T>;
    const T &y = Center.y, &otherY = cylinder.Center.y;
    if (A::Subtract(y, HalfHeight) > A::Add(otherY, cylinder.HalfHeight)) return false;
    if (A::Subtract(otherY, cylinder.HalfHeight) > A::Add(y, HalfHeight)) return false;

    const Vector2<T> offset(A::Subtract(cylinder.Center.x, Center.x), A::Subtract(cylinder.Center.z, Center.z));
    const T squared = offset.LenSquared(), reach = A::Add(Radius, cylinder.Radius);
    if (squared > A::Multiply(reach, reach)) return false;
    if (A::Multiply(cylinder.Radius, cylinder.Radius) >= squared) return true; // the cylinder covers the tip

    // `point` is the left or right end of the cylinder as seen from the sector's tip, whichever is closer to the
    // direction.
    const FixedPointNumber length = FixedPointNumber::Sqrt(A::ToFixedPointNumber(squared), 0);
    const Vector2<T> right(A::Divide(offset.y, length), A::Negate(A::Divide(offset.x, length)));
    const Vector2<T> side = right.Dot(UnitDirection) > A::Zero() ? right : -right;
    const Vector2<T> point = offset + cylinder.Radius * side;
    const FixedPointNumber cosine = A::ToFixedPointNumber(UnitDirection.Dot(point)) / point.FLen();
    return FixedPointNumber::Cos(A::ToFixedPointNumber(AngleInRadians)) <= cosine;
}

// A box with an arbitrary rotation.
template<class T> struct Cube {
    Vector3<T> Center, AxisFwd, AxisUp, AxisRight, HalfExtents;

    // Creates an upright box that faces `dir`. `dir` should be a horizontal unit vector.
    static Cube FromPolarDir(const Vector3<T>& center, const Vector3<T>& dir, const Vector3<T>& halfExtents) {
        return {center, dir, Vector3<T>::UnitY, dir.Cross(Vector3<T>::UnitY), halfExtents};
    }
    static Cube FromPolarDir(const Vector3<T>& center, const Vector3<T>& dir, const T& xHalfExtent,
                             const T& yHalfExtent, const T& zHalfExtent) {
        return FromPolarDir(center, dir, {xHalfExtent, yHalfExtent, zHalfExtent});
    }
};

} // namespace Qz::Core::Math
