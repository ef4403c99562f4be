#pragma once
// Converts between all types of numbers, with the same result on every platform.
//
//     CastNumber<uint8_t>(300.7)                    // 44: truncated, then reduced to the low 8 bits
//     CastNumber<int32_t>(1e20)                     // INT32_MAX; NaN gives 0
//     CastNumber<FixedPointNumber>(0.1)             // rounded away from zero
//     CastNumber<int32_t>(FixedPointNumber(-2.25))  // -3: rounded down
//
// Conversions between integers keep the low bits. Only conversions from or to decimals, and from 64-bit integers to
// fixed-point numbers, throw OverflowException if the result type can't hold the number. If the result is signed,
// positive infinity is converted like negative infinity. Checked.h has conversions that saturate or throw.
#include "core/numbers/FixedPointNumber.h"
#include "runtime/numbers/Decimal.h"

namespace Qz::Core::Math {

template<class T>
concept AnyNumber =
    Integer<T> || std::floating_point<T> || std::same_as<T, Decimal> || std::same_as<T, FixedPointNumber>;

namespace Detail {

constexpr double cInfinity = std::numeric_limits<double>::infinity();

template<Integer To> constexpr To WholePartOf(double value) {
    using Signed = std::conditional_t<sizeof(To) == 8, int64_t, int32_t>;
    if constexpr (std::is_unsigned_v<To> && sizeof(To) >= 4)
        return value < 0 ? static_cast<To>(SaturateTo<Signed>(value)) : SaturateTo<To>(value);
    else if constexpr (std::is_signed_v<To>)
        return static_cast<To>(SaturateTo<Signed>(value == cInfinity ? -cInfinity : value));
    else
        return static_cast<To>(SaturateTo<Signed>(value));
}

} // namespace Detail

template<AnyNumber To, AnyNumber From> constexpr To CastNumber(const From& value) {
    if constexpr (std::same_as<To, From>)
        return value;
    else if constexpr (Integer<To> && std::floating_point<From>)
        return Detail::WholePartOf<To>(value);
    else if constexpr (std::same_as<To, uint64_t> && std::same_as<From, FixedPointNumber>)
        return Detail::WholePartOf<To>(static_cast<float>(value)); // client and server both use float precision
    else if constexpr (std::same_as<To, float> && std::unsigned_integral<From>)
        return static_cast<float>(static_cast<double>(value)); // client and server both round twice
    else if constexpr (std::same_as<To, Decimal> && std::same_as<From, FixedPointNumber>)
        return value.ToLong(); // drops the fraction, unlike FixedPointNumber::ToDecimal()
    else if constexpr (std::same_as<To, FixedPointNumber> && std::same_as<From, Decimal>)
        return FixedPointNumber(static_cast<double>(value));
    else if constexpr (std::same_as<To, FixedPointNumber> && std::floating_point<From>)
        return FixedPointNumber(value == Detail::cInfinity ? -value : value);
    else
        return static_cast<To>(value);
}

} // namespace Qz::Core::Math
