#pragma once
// A vector of three numbers, for positions, rotations and scales in space.
//
//     Vector3<FixedPointNumber> next = position + velocity * seconds;
//     a.Cross(b), a.Dot(b), a.FLen(), a.ToString()              // "(1, -2, 3)"
//
// Vector3 behaves like Vector2, with two exceptions: division by a fixed-point zero returns 0, and the hash ignores z.
#include "core/vectors/VectorOperations.h"
#include "runtime/types/Describe.h"

namespace Qz::Core::Math {

template<class T> struct Vector3 : VectorOperations<Vector3<T>, T> {
    T x{}, y{}, z{};

    static const Vector3 Zero, One, UnitX, UnitY, UnitZ;

    constexpr Vector3() = default;
    constexpr Vector3(T x, T y, T z) : x(std::move(x)), y(std::move(y)), z(std::move(z)) {}
    explicit constexpr Vector3(const T& value) : x(value), y(value), z(value) {}

    friend constexpr bool operator==(const Vector3& lhs, const Vector3& rhs) {
        return A::Equal(lhs.x, rhs.x) && A::Equal(lhs.y, rhs.y) && A::Equal(lhs.z, rhs.z);
    }
    int32_t GetHashCode() const { return Hashing::HashingUtils::Combine(x, y); }

    using VectorOperations<Vector3, T>::Dot;
    constexpr T Dot(const Vector3& rhs) const {
        const T xs = A::Multiply(x, rhs.x), ys = A::Multiply(y, rhs.y), zs = A::Multiply(z, rhs.z);
        return A::Add(A::Add(xs, ys), zs);
    }
    static constexpr Vector3 Cross(const Vector3& lhs, const Vector3& rhs) { return lhs.Cross(rhs); }
    constexpr Vector3 Cross(const Vector3& rhs) const {
        return {DifferenceOfProducts(y, rhs.z, z, rhs.y), DifferenceOfProducts(z, rhs.x, x, rhs.z),
                DifferenceOfProducts(x, rhs.y, y, rhs.x)};
    }
    // Whether the distance in each component is within the tolerance for that component.
    bool WithinTolerance(const Vector3& other, const Vector3& tolerance) const {
        const Vector3 distance = *this - other;
        return A::Abs(distance.x) <= tolerance.x && A::Abs(distance.y) <= tolerance.y &&
               A::Abs(distance.z) <= tolerance.z;
    }

    template<class Operation, class... Vectors>
    static constexpr Vector3 Map(const Operation& operation, const Vectors&... vectors) {
        return {operation(vectors.x...), operation(vectors.y...), operation(vectors.z...)};
    }
    template<class S> static constexpr T Quotient(const T& component, const S& divisor) {
        if constexpr (std::same_as<S, FixedPointNumber> && !std::same_as<T, Decimal>)
            if (divisor == 0) return T{};
        return A::Divide(component, divisor);
    }

    static void Describe(DescriptionOf<Vector3>& type) {
        type.template Constructor<T, T, T>({"x", "y", "z"});
        type.Field("x", &Vector3::x);
        type.Field("y", &Vector3::y);
        type.Field("z", &Vector3::z);
        if constexpr (ComputedElement<T>) DescribeVector<Vector3>(type);
    }

private:
    using A = Arithmetic<T>;
    static constexpr T DifferenceOfProducts(const T& a, const T& b, const T& c, const T& d) {
        const T first = A::Multiply(a, b);
        return A::Subtract(first, A::Multiply(c, d));
    }
};

template<class T> constexpr Vector3<T> Vector3<T>::Zero{Arithmetic<T>::Zero()};
template<class T> constexpr Vector3<T> Vector3<T>::One{Arithmetic<T>::One()};
template<class T>
constexpr Vector3<T> Vector3<T>::UnitX{Arithmetic<T>::One(), Arithmetic<T>::Zero(), Arithmetic<T>::Zero()};
template<class T>
constexpr Vector3<T> Vector3<T>::UnitY{Arithmetic<T>::Zero(), Arithmetic<T>::One(), Arithmetic<T>::Zero()};
template<class T>
constexpr Vector3<T> Vector3<T>::UnitZ{Arithmetic<T>::Zero(), Arithmetic<T>::Zero(), Arithmetic<T>::One()};

} // namespace Qz::Core::Math
