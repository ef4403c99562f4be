#pragma once
// Integer arithmetic that is defined for every input and has the same result on every machine.
//
//     TruncateTo<int32_t>(1e20)         // INT32_MIN, as on an x86 machine: never fails
//     SaturateTo<int32_t>(1e20)         // INT32_MAX: never fails
//     CheckedTo<uint8_t>(300)           // throws OverflowException; also takes float and double
//     CheckedDivide(total, share)       // throws for a zero divisor and for INT64_MIN / -1
//     WideProduct(a, b) >> 64           // the full product of two 64-bit integers
//
// In plain C++, converting an out-of-range double and dividing the smallest integer by -1 are undefined behaviour.
#include <concepts>
#include <cstdint>
#include <limits>
#include <type_traits>

namespace Qz {

#ifdef __SIZEOF_INT128__
using Int128 = __int128;
using UInt128 = unsigned __int128;
#else // 32-bit targets
using Int128 = _BitInt(128);
using UInt128 = unsigned _BitInt(128);
#endif

// Any integer type except bool, including the character types.
template<class T>
concept Integer = std::integral<T> && !std::same_as<std::remove_cv_t<T>, bool>;

[[noreturn]] void ThrowOverflow(); // "Arithmetic operation resulted in an overflow."
[[noreturn]] void ThrowDivideByZero();
[[noreturn]] void ThrowOutOfRangeFor(const char* name); // "Value was either too large or too small for {name}."

// Returns the name of an integer type for error messages, such as "an Int64".
template<Integer T> constexpr const char* NameInMessages() {
    if (std::same_as<T, char16_t>) return "a character";
    constexpr const char* cNames[2][4] = {{"an unsigned byte", "a UInt16", "a UInt32", "a UInt64"},
                                          {"a signed byte", "an Int16", "an Int32", "an Int64"}};
    return cNames[std::is_signed_v<T>][sizeof(T) == 1 ? 0 : sizeof(T) == 2 ? 1 : sizeof(T) == 4 ? 2 : 3];
}

constexpr Int128 WideProduct(int64_t a, int64_t b) noexcept { return static_cast<Int128>(a) * b; }
constexpr UInt128 WideProduct(uint64_t a, uint64_t b) noexcept { return static_cast<UInt128>(a) * b; }

// Returns the absolute value. The result is unsigned, because int64_t can't hold the absolute value of INT64_MIN.
constexpr uint64_t MagnitudeOf(int64_t value) noexcept {
    return value < 0 ? 0 - static_cast<uint64_t>(value) : static_cast<uint64_t>(value);
}

namespace Detail {

// Returns whether the whole part of `value` fits into T. Both bounds are exact, because they are powers of two.
template<Integer T> constexpr bool HoldsWholePart(double value) noexcept {
    constexpr double cEnd = 2.0 * static_cast<double>(T{1} << (std::numeric_limits<T>::digits - 1));
    constexpr double cStart = std::is_signed_v<T> ? -cEnd : 0.0;
    // Values between cStart - 1 and cStart are also truncated to cStart. For int64_t, no double is in that range.
    return value < cEnd && (value >= cStart || value > cStart - 1.0);
}

} // namespace Detail

// Rounds toward zero without a range check. The result is the same as on a 64-bit x86 processor: NaN and out-of-range
// values become the smallest 32-bit or 64-bit integer. 8-bit and 16-bit results are the low bits of the conversion to
// int32_t, and uint32_t results are the low half of the conversion to int64_t.
template<Integer T> constexpr T TruncateTo(double value) noexcept {
    if constexpr (sizeof(T) == 8) {
        if (std::is_unsigned_v<T> && value >= 0x1p63 && value < 0x1p64) return static_cast<T>(value);
        return static_cast<T>(Detail::HoldsWholePart<int64_t>(value) ? static_cast<int64_t>(value)
                                                                     : std::numeric_limits<int64_t>::min());
    } else if constexpr (std::is_unsigned_v<T> && sizeof(T) == 4) {
        return static_cast<T>(TruncateTo<int64_t>(value));
    } else {
        return static_cast<T>(Detail::HoldsWholePart<int32_t>(value) ? static_cast<int32_t>(value)
                                                                     : std::numeric_limits<int32_t>::min());
    }
}

// Rounds toward zero, and clamps the result to the range of T. Returns 0 for NaN.
template<Integer T> constexpr T SaturateTo(double value) noexcept {
    if (Detail::HoldsWholePart<T>(value)) return static_cast<T>(value);
    if (value != value) return 0;
    return value < 0 ? std::numeric_limits<T>::min() : std::numeric_limits<T>::max();
}

// Converts an integer, or the whole part of a float or double, to T. Throws OverflowException if T can't hold the
// result.
template<Integer T, class From>
    requires Integer<From> || std::floating_point<From>
constexpr T CheckedTo(From value) {
    if constexpr (std::floating_point<From>) {
        if (!Detail::HoldsWholePart<T>(value)) ThrowOverflow();
        return static_cast<T>(value);
    } else {
        T result = static_cast<T>(value);
        if (static_cast<From>(result) != value || (result < T{}) != (value < From{})) ThrowOverflow();
        return result;
    }
}

template<Integer T> constexpr T CheckedAdd(T a, T b) {
    T result;
    if (__builtin_add_overflow(a, b, &result)) [[unlikely]]
        ThrowOverflow();
    return result;
}

template<Integer T> constexpr T CheckedSubtract(T a, T b) {
    T result;
    if (__builtin_sub_overflow(a, b, &result)) [[unlikely]]
        ThrowOverflow();
    return result;
}

template<Integer T> constexpr T CheckedMultiply(T a, T b) {
    T result;
    if (__builtin_mul_overflow(a, b, &result)) [[unlikely]]
        ThrowOverflow();
    return result;
}

template<Integer T> constexpr T CheckedDivide(T a, T b) {
    if (b == 0) [[unlikely]]
        ThrowDivideByZero();
    if constexpr (std::is_signed_v<T>) {
        if (b == -1) return CheckedSubtract<T>(0, a);
    }
    return static_cast<T>(a / b);
}

// The remainder has the sign of the dividend; the smallest integer % -1 is 0.
template<Integer T> constexpr T CheckedRemainder(T a, T b) {
    if (b == 0) [[unlikely]]
        ThrowDivideByZero();
    if constexpr (std::is_signed_v<T>) {
        if (b == -1) return 0;
    }
    return static_cast<T>(a % b);
}

} // namespace Qz
