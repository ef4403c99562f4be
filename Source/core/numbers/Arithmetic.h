#pragma once
// Arithmetic on numbers of any type, for generic code such as vectors, shapes and the helpers in QzMath.h.
//
//     using A = Arithmetic<T>;
//     T sum = A::Add(a, b), half = A::Multiply(a, 0.5);      // a factor or divisor may be any fractional number
//     T remainder; T quotient = A::DivRem(a, b, remainder);
//
// Integers wrap around on overflow, except that Abs() throws for the smallest 8-bit and 16-bit values. Dividing an
// integer by zero returns 0, with the dividend as the remainder. Fixed-point numbers and decimals throw the same
// exceptions as their operators. A fractional factor or divisor is applied in a type that suits both numbers, and the
// result is converted back as in NumberCast.h. Types without arithmetic, such as bool and Ref, throw an Exception when
// they are used.
#include "core/algorithms/Sorting.h"
#include "core/numbers/NumberCast.h"
#include "runtime/types/Value.h"

#include <cmath>

namespace Qz::Core::Math {

template<class T>
concept FractionalNumber = AnyNumber<T> && !Integer<T>;

[[noreturn]] void RaiseNoArithmetic(const Type& type);

template<class T> struct Arithmetic {
    static T Zero() { RaiseNoArithmetic(TypeOf<T>()); }
    static T One() { RaiseNoArithmetic(TypeOf<T>()); }
    static T Add(const T&, const T&) { RaiseNoArithmetic(TypeOf<T>()); }
    static T Subtract(const T&, const T&) { RaiseNoArithmetic(TypeOf<T>()); }
    static T Multiply(const T&, const auto&) { RaiseNoArithmetic(TypeOf<T>()); }
    static T Divide(const T&, const auto&) { RaiseNoArithmetic(TypeOf<T>()); }
    static T Negate(const T&) { RaiseNoArithmetic(TypeOf<T>()); }
    static bool Equal(const T&, const T&) { RaiseNoArithmetic(TypeOf<T>()); }
    static int32_t Compare(const T&, const T&) { RaiseNoArithmetic(TypeOf<T>()); }
};

namespace Detail {

// Converts an element and a fractional number to a common type, applies the operation, and converts the result back to
// the element's type.
template<AnyNumber T, FractionalNumber S, class Operation>
constexpr T ApplyInCommonType(const T& element, const S& scalar) {
    constexpr Operation apply;
    if constexpr (std::same_as<T, FixedPointNumber>)
        return apply(element, CastNumber<FixedPointNumber>(scalar));
    else if constexpr (std::same_as<T, Decimal> && std::same_as<S, FixedPointNumber>)
        return apply(element, scalar.ToDecimal());
    else if constexpr (std::same_as<T, Decimal>)
        return apply(element, Decimal(scalar));
    else if constexpr (std::floating_point<T> && std::floating_point<S>)
        return static_cast<T>(apply(element, scalar)); // in the wider of the two types
    else if constexpr (Integer<T> && std::same_as<S, FixedPointNumber>)
        return CastNumber<T>(apply(static_cast<int64_t>(element), scalar));
    else
        return CastNumber<T>(apply(CastNumber<S>(element), scalar));
}

template<AnyNumber T> struct CommonArithmetic {
    static constexpr bool SignedType = !std::is_unsigned_v<T>;
    static constexpr T Zero() { return T(); }
    static constexpr T One() { return T(1); }

    template<FractionalNumber S>
        requires(!std::same_as<S, T>)
    static constexpr T Multiply(const T& a, const S& scalar) {
        if constexpr (std::same_as<T, uint64_t> && std::same_as<S, FixedPointNumber>)
            return static_cast<T>(scalar.MultiplyToLong(static_cast<int64_t>(a)));
        else
            return ApplyInCommonType<T, S, std::multiplies<>>(a, scalar);
    }
    template<FractionalNumber S>
        requires(!std::same_as<S, T>)
    static constexpr T Divide(const T& a, const S& scalar) {
        return ApplyInCommonType<T, S, std::divides<>>(a, scalar);
    }

    static constexpr float ToFloat(const T& a) { return CastNumber<float>(a); }
    static constexpr double ToDouble(const T& a) { return CastNumber<double>(a); }
    static constexpr FixedPointNumber ToFixedPointNumber(const T& a) { return CastNumber<FixedPointNumber>(a); }
    static Decimal ToDecimal(const T& a) {
        if constexpr (std::same_as<T, FixedPointNumber>)
            return a.ToDecimal();
        else
            return CastNumber<Decimal>(a);
    }

    static constexpr bool Equal(const T& a, const T& b) { return a == b; }
    static int32_t Compare(const T& a, const T& b) { return Algorithms::NaturalOrder()(a, b); }
};

// Bitwise operations on integers, and on the raw values of fixed-point numbers.
template<class T> struct BitArithmetic {
    static constexpr T BitwiseNegation(T a) { return ToNumber(~ToBits(a)); }
    static constexpr T BitwiseAnd(T a, T b) { return ToNumber(ToBits(a) & ToBits(b)); }
    static constexpr T BitwiseOr(T a, T b) { return ToNumber(ToBits(a) | ToBits(b)); }
    static constexpr T BitwiseXor(T a, T b) { return ToNumber(ToBits(a) ^ ToBits(b)); }
    // Shifts only use the low five bits of the amount, or six for 64-bit types.
    static constexpr T LeftShift(T a, int32_t amount) { return ToNumber(ToBits(a) << (amount & cMask)); }
    static constexpr T RightShift(T a, int32_t amount) { return ToNumber(ToBits(a) >> (amount & cMask)); }

private:
    static constexpr int32_t cMask = sizeof(T) == 8 ? 63 : 31;
    static constexpr auto ToBits(T a) {
        if constexpr (Integer<T>)
            return +a; // at least 32 bits wide
        else
            return a.Raw();
    }
    static constexpr T ToNumber(auto bits) {
        if constexpr (Integer<T>)
            return static_cast<T>(bits);
        else
            return T::CreateRaw(bits);
    }
};
struct NoBits {};

constexpr FixedPointNumber RoundDown(FixedPointNumber value) { return value.IntegralPart(); }
inline Decimal RoundDown(const Decimal& value) { return Decimal::Floor(value); }
template<std::floating_point T> T RoundDown(T value) { return std::floor(value); }

} // namespace Detail

template<Integer T> struct Arithmetic<T> : Detail::CommonArithmetic<T>, Detail::BitArithmetic<T> {
    using Common = Detail::CommonArithmetic<T>;
    using Common::Divide, Common::Multiply;
    static constexpr T MinValue = std::numeric_limits<T>::min();
    static constexpr T MaxValue = std::numeric_limits<T>::max();

    static constexpr T Add(T a, T b) { return static_cast<T>(Wide(a) + Wide(b)); }
    static constexpr T Subtract(T a, T b) { return static_cast<T>(Wide(a) - Wide(b)); }
    static constexpr T Multiply(T a, T b) { return static_cast<T>(Wide(a) * Wide(b)); }
    // For unsigned types, returns the bitwise complement, which is one less than -a.
    static constexpr T Negate(T a) { return static_cast<T>(std::is_signed_v<T> ? 0 - Wide(a) : ~Wide(a)); }
    static constexpr T Abs(T a) {
        if (a >= T{}) return a;
        if (sizeof(T) < 4 && a == MinValue) ThrowOverflow();
        return Negate(a);
    }
    static constexpr T Divide(T a, T b) {
        if (b == 0) return 0;
        return IsMinusOne(b) ? Negate(a) : static_cast<T>(a / b); // dividing the smallest value by -1 would overflow
    }
    static constexpr T Mod(T a, T b) {
        if (b == 0) return a;
        return IsMinusOne(b) ? T{} : static_cast<T>(a % b);
    }
    static constexpr T DivRem(T a, T b, T& remainder) {
        remainder = Mod(a, b);
        return Divide(a, b);
    }

private:
    static constexpr uint64_t Wide(T a) { return static_cast<uint64_t>(a); }
    static constexpr bool IsMinusOne(T a) { return std::is_signed_v<T> && a == static_cast<T>(-1); }
};

template<FractionalNumber T>
struct Arithmetic<T> : Detail::CommonArithmetic<T>,
                       std::conditional_t<std::same_as<T, FixedPointNumber>, Detail::BitArithmetic<T>, Detail::NoBits> {
    using Common = Detail::CommonArithmetic<T>;
    using Common::Divide, Common::Multiply;
    static constexpr T MinValue = [] {
        if constexpr (std::floating_point<T>)
            return std::numeric_limits<T>::lowest();
        else
            return T::MinValue;
    }();
    static constexpr T MaxValue = [] {
        if constexpr (std::floating_point<T>)
            return std::numeric_limits<T>::max();
        else
            return T::MaxValue;
    }();

    static constexpr T Add(const T& a, const T& b) { return a + b; }
    static constexpr T Subtract(const T& a, const T& b) { return a - b; }
    static constexpr T Multiply(const T& a, const T& b) { return a * b; }
    static constexpr T Divide(const T& a, const T& b) { return a / b; }
    static constexpr T Negate(const T& a) { return -a; }
    static T Abs(const T& a) {
        if constexpr (std::floating_point<T>)
            return std::fabs(a);
        else
            return T::Abs(a);
    }
    // The remainder has the sign of the dividend.
    static T Mod(const T& a, const T& b) {
        if constexpr (std::floating_point<T>)
            return std::fmod(a, b);
        else
            return a % b;
    }
    // The quotient is rounded down, so that the remainder has the sign of the divisor.
    static T DivRem(const T& a, const T& b, T& remainder) {
        const T quotient = a / b, whole = Detail::RoundDown(quotient);
        remainder = (quotient - whole) * b;
        return whole;
    }
};

// Thresholds for the squared length of a vector. At or below them, the vector is too short to have a direction.
constexpr float FLOAT_EPSILON = 1e-10f;
constexpr double DOUBLE_EPSILON = 1e-10;
constexpr Decimal DECIMAL_EPSILON = Decimal::FromParts(1, 10, false);
constexpr FixedPointNumber FPN_EPSILON = FixedPointNumber::CreateRaw(32);

template<std::floating_point T>
bool NearZero(T value, T epsilon = static_cast<T>(std::same_as<T, float> ? FLOAT_EPSILON : DOUBLE_EPSILON)) {
    return std::fabs(value) <= epsilon;
}
inline bool NearZero(const Decimal& value, const Decimal& epsilon = DECIMAL_EPSILON) {
    return Decimal::Abs(value) <= epsilon;
}
constexpr bool NearZero(FixedPointNumber value, FixedPointNumber epsilon = FPN_EPSILON) {
    return FixedPointNumber::Abs(value) <= epsilon;
}

} // namespace Qz::Core::Math
