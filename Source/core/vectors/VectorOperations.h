#pragma once
// The operations that Vector2 and Vector3 have in common.
#include "core/hashing/FNVHasher.h"
#include "core/numbers/Arithmetic.h"
#include "runtime/text/Culture.h"

namespace Qz::Core::Math {

// The element types of the vectors that are used in calculations. Vectors of other numbers are only stored and
// converted.
template<class T>
concept ComputedElement = FractionalNumber<T> || std::same_as<T, int16_t> || std::same_as<T, int32_t>;

// Describes the members that all vectors have besides their components.
template<class V> void DescribeVector(TypeDescription& type);

// The base class of the vector class V. V must provide `Map(operation, vectors…)`, which applies an operation to each
// component in order, and `Quotient`, which divides a single component.
template<class V, class T> struct VectorOperations {
    using Element = T;

    friend constexpr V operator+(const V& lhs, const V& rhs) { return V::Map(&A::Add, lhs, rhs); }
    friend constexpr V operator-(const V& lhs, const V& rhs) { return V::Map(&A::Subtract, lhs, rhs); }
    friend constexpr V operator-(const V& value) { return V::Map(&A::Negate, value); }
    friend constexpr V operator*(const V& lhs, const V& rhs) {
        return V::Map([](const T& a, const T& b) { return A::Multiply(a, b); }, lhs, rhs);
    }
    friend constexpr V operator/(const V& lhs, const V& rhs) {
        return V::Map([](const T& a, const T& b) { return V::Quotient(a, b); }, lhs, rhs);
    }

    // Multiply or divide by an element, or by any fractional number.
    friend constexpr V operator*(const V& value, const T& scalar) { return Scaled(value, scalar); }
    friend constexpr V operator*(const T& scalar, const V& value) { return Scaled(value, scalar); }
    friend constexpr V operator/(const V& value, const T& scalar) { return Divided(value, scalar); }
    template<FractionalNumber S>
        requires(!std::same_as<S, T>)
    friend constexpr V operator*(const V& value, const S& scalar) {
        return Scaled(value, scalar);
    }
    template<FractionalNumber S>
        requires(!std::same_as<S, T>)
    friend constexpr V operator*(const S& scalar, const V& value) {
        return Scaled(value, scalar);
    }
    template<FractionalNumber S>
        requires(!std::same_as<S, T>)
    friend constexpr V operator/(const V& value, const S& scalar) {
        return Divided(value, scalar);
    }

    static constexpr T Dot(const V& lhs, const V& rhs) { return lhs.Dot(rhs); }
    // Projects onto a target of length one. For other targets, the result is scaled by the square of the target's
    // length.
    static constexpr V Projection(const V& source, const V& target) { return target * source.Dot(target); }
    constexpr T LenSquared() const { return Self().Dot(Self()); }
    double Len() const { return std::sqrt(A::ToDouble(LenSquared())); }
    FixedPointNumber FLen() const { return FixedPointNumber::Sqrt(A::ToFixedPointNumber(LenSquared()), 0); }

    // Compares the vectors by their first component that differs. NaN is less than all numbers.
    int32_t CompareTo(const V& other) const {
        int32_t order = 0;
        const auto compare = [&](const T& a, const T& b) {
            if (order == 0) order = A::Compare(a, b);
            return a;
        };
        V::Map(compare, Self(), other);
        return order;
    }

    std::string ToString(std::string_view format = {}, const Culture& culture = DeviceCulture()) const
        requires HasText<T>
    {
        std::string text;
        const char* separator = "(";
        V::Map(
            [&](const T& component) {
                AppendText(text += separator, component, format, culture);
                separator = ", ";
                return component;
            },
            Self());
        return text + ')';
    }

protected:
    using A = Arithmetic<T>;

private:
    constexpr const V& Self() const { return static_cast<const V&>(*this); }
    template<class S> static constexpr V Scaled(const V& value, const S& scalar) {
        return V::Map([&](const T& component) { return A::Multiply(component, scalar); }, value);
    }
    template<class S> static constexpr V Divided(const V& value, const S& scalar) {
        return V::Map([&](const T& component) { return V::Quotient(component, scalar); }, value);
    }
};

} // namespace Qz::Core::Math
