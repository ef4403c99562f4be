#pragma once
// A vector of two numbers, for positions on cards and grids, directions and sizes.
//
//     Vector2<int32_t> next = position + Vector2<int32_t>::UnitX * 2;
//     Vector2<FixedPointNumber> half = size * 0.5;              // any vector can be scaled by any fractional number
//     (a * b), (a / b)                                          // component-wise
//     a.Dot(b), a.Len(), a.RotateLeft(), a.ToString()           // "(3, -4)"
//
// Components follow the rules of Arithmetic.h for their type. Integers wrap around on overflow. Division by zero
// returns 0 for integers, and throws for fixed-point numbers. Vectors can be used as keys. Vectors of types other than
// numbers can be stored, hashed and converted to strings, but any arithmetic or comparison throws.
#include "core/vectors/VectorOperations.h"
#include "runtime/types/Describe.h"

namespace Qz::Core::Math {

template<class T> struct Vector2 : VectorOperations<Vector2<T>, T> {
    T x{}, y{};

    static const Vector2 Zero, One, UnitX, UnitY;

    constexpr Vector2() = default;
    constexpr Vector2(T x, T y) : x(std::move(x)), y(std::move(y)) {}
    explicit constexpr Vector2(const T& value) : x(value), y(value) {}

    friend constexpr bool operator==(const Vector2& lhs, const Vector2& rhs) {
        return A::Equal(lhs.x, rhs.x) && A::Equal(lhs.y, rhs.y);
    }
    int32_t GetHashCode() const { return Hashing::HashingUtils::Combine(x, y); }

    using VectorOperations<Vector2, T>::Dot;
    constexpr T Dot(const Vector2& rhs) const { return A::Add(A::Multiply(x, rhs.x), A::Multiply(y, rhs.y)); }
    // Rotate by 90 degrees, with the y axis pointing up.
    constexpr Vector2 RotateLeft() const { return {A::Negate(y), x}; }
    constexpr Vector2 RotateRight() const { return {y, A::Negate(x)}; }
    // Whether the distance in each component is within the tolerance for that component.
    bool WithinTolerance(const Vector2& other, const Vector2& tolerance) const {
        const Vector2 distance = *this - other;
        return A::Abs(distance.x) <= tolerance.x && A::Abs(distance.y) <= tolerance.y;
    }

    template<class Operation, class... Vectors>
    static constexpr Vector2 Map(const Operation& operation, const Vectors&... vectors) {
        return {operation(vectors.x...), operation(vectors.y...)};
    }
    static constexpr T Quotient(const T& component, const auto& divisor) { return A::Divide(component, divisor); }

    static void Describe(DescriptionOf<Vector2>& type) {
        type.template Constructor<T, T>({"x", "y"});
        type.Field("x", &Vector2::x);
        type.Field("y", &Vector2::y);
        if constexpr (ComputedElement<T>) DescribeVector<Vector2>(type);
    }

private:
    using A = Arithmetic<T>;
};

template<class T> constexpr Vector2<T> Vector2<T>::Zero{Arithmetic<T>::Zero()};
template<class T> constexpr Vector2<T> Vector2<T>::One{Arithmetic<T>::One()};
template<class T> constexpr Vector2<T> Vector2<T>::UnitX{Arithmetic<T>::One(), Arithmetic<T>::Zero()};
template<class T> constexpr Vector2<T> Vector2<T>::UnitY{Arithmetic<T>::Zero(), Arithmetic<T>::One()};

} // namespace Qz::Core::Math
