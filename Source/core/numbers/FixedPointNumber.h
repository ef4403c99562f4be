#pragma once
// A fixed-point number with 30 fractional bits, stored as a signed 64-bit integer called the raw value. The game's
// rules use it so that the client and the server compute exactly the same results.
//
//     FixedPointNumber share = FixedPointNumber::Divide(1, 3);     // raw 357913941: truncated toward zero
//     FixedPointNumber prize = 100 * share + 5;                    // mixes with integers, but not floats or decimals
//     int32_t coins = FixedPointNumber::CeilToInt(prize);
//     prize.ToExactString();                                       // reads back unchanged with TryParse
//
// Results that don't fit in 64 bits throw OverflowException, and division by zero throws DivideByZeroException. Only
// division also checks that its result is in MinValue..MaxValue. Sums and products may exceed that range.
#include "runtime/numbers/Checked.h"

#include <compare>
#include <functional>
#include <string>
#include <string_view>

namespace Qz {
class Decimal;
class Type;
class Value;
class ValueView;
struct Culture;
const Culture& DeviceCulture() noexcept;
template<class T> class DescriptionOf;
} // namespace Qz

namespace Qz::Core::Math {

// The integer types supported in fixed-point arithmetic: all those whose values fit in a signed 64-bit integer.
template<class T>
concept WholeNumber = Integer<T> && (std::is_signed_v<T> || sizeof(T) < sizeof(int64_t));

class FixedPointNumber;
void Describe(DescriptionOf<FixedPointNumber>& type);

class FixedPointNumber {
public:
    static constexpr int32_t FractionalBits = 30;
    static constexpr int64_t OneL = int64_t{1} << FractionalBits;
    static constexpr int64_t FractionalMask = OneL - 1;
    static constexpr int64_t OneAndFractionalMask = OneL | FractionalMask;
    static constexpr int32_t MaxBitPrecision = 62;
    static constexpr uint64_t MaxPrecisionPi = 0xC90FDAA22168C234; // pi * 2^62
    static constexpr int64_t PiL = 0xC90FDAA2;
    static constexpr int64_t Serialize64BitFlagLong = 0x4000000000000000;
    static constexpr int32_t Serialize64BitFlagInt32 = 0x40000000;
    static constexpr int64_t MinValueToLong = -4294967296;
    static constexpr int64_t MaxValueToLong = 4294967295;
    static constexpr uint64_t LongMask = 0x7FFFFFFFFFFFFFFF;
    static constexpr uint64_t SignBit = 0x8000000000000000;

    static const FixedPointNumber NegativeOne, Zero, OneHalf, One;
    static const FixedPointNumber Pi, HalfPi, ThreeHalvesPi, TwoPi; // exact multiples of HalfPi
    static const FixedPointNumber MinValue, MaxValue;

    constexpr FixedPointNumber() noexcept = default;
    explicit constexpr FixedPointNumber(Integer auto number) : FixedPointNumber(Create(number)) {}
    explicit FixedPointNumber(double number) noexcept : FixedPointNumber(Create(number)) {}
    explicit FixedPointNumber(float number) noexcept : FixedPointNumber(Create(number)) {}
    explicit FixedPointNumber(const Decimal& number) : FixedPointNumber(Create(number)) {}

    static constexpr FixedPointNumber CreateRaw(int64_t rawValue) noexcept {
        FixedPointNumber result;
        result.m_rawValue = rawValue;
        return result;
    }
    static constexpr FixedPointNumber Create(Integer auto number) {
        if constexpr (!WholeNumber<decltype(number)>) {
            if (number > static_cast<uint64_t>(MaxValueToLong)) ThrowOverflow();
        }
        return CreateRaw(RawOf(static_cast<int64_t>(number)));
    }
    // Rounds away from zero. A float or double that is out of range becomes the nearest raw value, and NaN becomes 0. A
    // Decimal that is out of range throws.
    static FixedPointNumber Create(double number) noexcept;
    static FixedPointNumber Create(float number) noexcept;
    static FixedPointNumber Create(const Decimal& number);
    // Returns false, and sets `result` to Zero, if the number can't be created or is outside MinValue..MaxValue.
    static bool TryCreate(double number, FixedPointNumber& result) noexcept;
    static bool TryCreate(const Decimal& number, FixedPointNumber& result);
    static constexpr void CheckOverflow(int64_t n) { // throws if the integer is out of range
        if (static_cast<uint64_t>(n - MinValueToLong) >> 33 != 0) [[unlikely]]
            ThrowOverflow();
    }

    constexpr int64_t Raw() const noexcept { return m_rawValue; }
    constexpr FixedPointNumber IntegralPart() const noexcept { return CreateRaw(m_rawValue & ~FractionalMask); }
    constexpr FixedPointNumber FractionalPart() const noexcept { return CreateRaw(m_rawValue & FractionalMask); }

    // Conversions to integers round down; narrower types keep the low bits.
    constexpr int64_t ToLong() const noexcept { return m_rawValue >> FractionalBits; }
    constexpr int32_t ToInt() const noexcept { return static_cast<int32_t>(ToLong()); }
    template<Integer T> explicit constexpr operator T() const noexcept { return static_cast<T>(ToLong()); }

    constexpr double ToDouble() const noexcept { return static_cast<double>(m_rawValue) * 0x1p-30; }
    constexpr float ToFloat() const noexcept { return static_cast<float>(ToDouble()); }
    explicit constexpr operator double() const noexcept { return ToDouble(); }
    // Rounds once, while ToFloat() rounds to a double first, so the last bit may differ.
    explicit constexpr operator float() const noexcept { return static_cast<float>(m_rawValue) * 0x1p-30f; }
    Decimal ToDecimal() const;
    // Converts to a number, boolean, character or string. Conversions to integers round down and keep the low bits. A
    // Decimal is only as precise as a double. Throws InvalidCastException for all other types.
    Value ToType(const Type& type, const Culture& culture = DeviceCulture()) const;

    friend constexpr bool operator==(FixedPointNumber, FixedPointNumber) noexcept = default;
    friend constexpr std::strong_ordering operator<=>(FixedPointNumber, FixedPointNumber) noexcept = default;
    friend constexpr bool operator==(FixedPointNumber a, WholeNumber auto k) noexcept { return (a <=> k) == 0; }
    friend constexpr std::strong_ordering operator<=>(FixedPointNumber a, WholeNumber auto k) noexcept {
        int64_t number = k;
        if (number > MaxValueToLong) return std::strong_ordering::less;
        if (number < MinValueToLong) return std::strong_ordering::greater;
        return a.m_rawValue <=> number * OneL;
    }
    friend bool operator==(FixedPointNumber a, const Decimal& b);
    constexpr int32_t CompareTo(FixedPointNumber other) const noexcept {
        return (m_rawValue > other.m_rawValue) - (m_rawValue < other.m_rawValue);
    }
    // Compares with any integer, character, float, double, Decimal or FixedPointNumber. Throws ArgumentException for
    // other types.
    int32_t CompareTo(const ValueView& other) const;
    bool Equals(const ValueView& other) const noexcept; // whether `other` is a FixedPointNumber of the same value
    constexpr int32_t GetHashCode() const noexcept {
        return static_cast<int32_t>(m_rawValue) ^ static_cast<int32_t>(m_rawValue >> 32);
    }

    // Arithmetic on raw values. Products and quotients are truncated toward zero.
    static constexpr int64_t AddRaw(int64_t n1, int64_t n2) { return CheckedAdd(n1, n2); }
    static constexpr int64_t SubtractRaw(int64_t n1, int64_t n2) { return CheckedSubtract(n1, n2); }
    static constexpr int64_t MultiplyRaw(int64_t n1, int64_t n2) {
        return HighPart(WideProduct(n1, n2), FractionalBits);
    }
    // Returns the integral part of the product.
    static constexpr int64_t MultiplyRawToLong(int64_t n1, int64_t n2) {
        return HighPart(WideProduct(n1, n2), 2 * FractionalBits);
    }
    static constexpr int64_t DivideRaw(int64_t n1, int64_t n2) {
        if ((n2 & FractionalMask) == 0) return CheckedDivide(n1, n2 >> FractionalBits);
        int64_t quotient = DivideRaw(n1, n2, FractionalBits);
        CheckValueHasOverflowed(quotient);
        return quotient;
    }
    // Returns n1 * 2^tail / n2, for a tail of 0 to 63.
    static constexpr int64_t DivideRaw(int64_t n1, int64_t n2, int32_t tail) {
        if (n2 == 0) [[unlikely]]
            ThrowDivideByZero();
        UInt128 magnitude = (static_cast<UInt128>(MagnitudeOf(n1)) << tail) / MagnitudeOf(n2);
        bool negative = (n1 ^ n2) < 0;
        if (magnitude >= SignBit + negative) [[unlikely]]
            ThrowOverflow();
        int64_t quotient = static_cast<int64_t>(magnitude);
        return negative ? -quotient : quotient;
    }
    static constexpr int64_t DivRem(int64_t n, int64_t d, int64_t& remainder) {
        int64_t quotient = CheckedDivide(n, d);
        remainder = n - quotient * d;
        return quotient;
    }
    static constexpr void CheckValueHasOverflowed(int64_t n) { // throws if the raw value is outside MinValue..MaxValue
        if (n > Serialize64BitFlagLong - 1 || n < -Serialize64BitFlagLong) [[unlikely]]
            ThrowOverflow();
    }

    friend constexpr FixedPointNumber operator+(FixedPointNumber a, FixedPointNumber b) {
        return CreateRaw(AddRaw(a.m_rawValue, b.m_rawValue));
    }
    friend constexpr FixedPointNumber operator-(FixedPointNumber a, FixedPointNumber b) {
        return CreateRaw(SubtractRaw(a.m_rawValue, b.m_rawValue));
    }
    friend constexpr FixedPointNumber operator*(FixedPointNumber a, FixedPointNumber b) {
        return CreateRaw(MultiplyRaw(a.m_rawValue, b.m_rawValue));
    }
    friend constexpr FixedPointNumber operator/(FixedPointNumber a, FixedPointNumber b) {
        return CreateRaw(DivideRaw(a.m_rawValue, b.m_rawValue));
    }
    friend constexpr FixedPointNumber operator%(FixedPointNumber a, FixedPointNumber b) { // the result has a's sign
        return CreateRaw(CheckedRemainder(a.m_rawValue, b.m_rawValue));
    }

    friend constexpr FixedPointNumber operator+(FixedPointNumber a, WholeNumber auto k) { return a + Create(k); }
    friend constexpr FixedPointNumber operator+(WholeNumber auto k, FixedPointNumber a) { return Create(k) + a; }
    friend constexpr FixedPointNumber operator-(FixedPointNumber a, WholeNumber auto k) { return a - Create(k); }
    friend constexpr FixedPointNumber operator-(WholeNumber auto k, FixedPointNumber a) { return Create(k) - a; }
    // An integer factor or divisor is applied to the raw value, so it may be any signed 64-bit integer.
    friend constexpr FixedPointNumber operator*(FixedPointNumber a, WholeNumber auto k) {
        return CreateRaw(CheckedMultiply<int64_t>(a.m_rawValue, k));
    }
    friend constexpr FixedPointNumber operator*(WholeNumber auto k, FixedPointNumber a) { return a * k; }
    friend constexpr FixedPointNumber operator/(FixedPointNumber a, WholeNumber auto k) {
        return CreateRaw(CheckedDivide<int64_t>(a.m_rawValue, k));
    }
    friend constexpr FixedPointNumber operator/(WholeNumber auto k, FixedPointNumber a) { return Create(k) / a; }
    friend constexpr FixedPointNumber operator%(FixedPointNumber a, WholeNumber auto k) { return a % Create(k); }
    friend constexpr FixedPointNumber operator%(WholeNumber auto k, FixedPointNumber a) { return Create(k) % a; }

    constexpr FixedPointNumber& operator+=(const auto& other) { return *this = *this + other; }
    constexpr FixedPointNumber& operator-=(const auto& other) { return *this = *this - other; }
    constexpr FixedPointNumber& operator*=(const auto& other) { return *this = *this * other; }
    constexpr FixedPointNumber& operator/=(const auto& other) { return *this = *this / other; }
    constexpr FixedPointNumber& operator%=(const auto& other) { return *this = *this % other; }
    constexpr FixedPointNumber& operator++() { return *this += CreateRaw(OneL); }
    constexpr FixedPointNumber& operator--() { return *this -= CreateRaw(OneL); }
    constexpr FixedPointNumber operator-() const { return CreateRaw(SubtractRaw(0, m_rawValue)); }
    // Shift the raw value. Only the low six bits of `n` are used.
    constexpr FixedPointNumber operator<<(int32_t n) const noexcept { return CreateRaw(m_rawValue << (n & 63)); }
    constexpr FixedPointNumber operator>>(int32_t n) const noexcept { return CreateRaw(m_rawValue >> (n & 63)); }

    // Modify the number in place, and return its new value.
    constexpr FixedPointNumber Add(FixedPointNumber n) { return *this += n; }
    constexpr FixedPointNumber Sub(FixedPointNumber n) { return *this -= n; }
    constexpr FixedPointNumber Multiply(FixedPointNumber n) { return *this *= n; }
    constexpr FixedPointNumber Divide(FixedPointNumber n) { return *this /= n; }
    constexpr FixedPointNumber Negate() { return *this = -*this; }
    constexpr FixedPointNumber Abs() noexcept { return *this = Abs(*this); }

    // The smallest raw value is returned unchanged, because its magnitude doesn't fit in 64 bits.
    static constexpr FixedPointNumber Abs(FixedPointNumber number) noexcept {
        return CreateRaw(number.m_rawValue < 0 ? -number.m_rawValue : number.m_rawValue);
    }
    // Return the integral part of a product or quotient, truncated toward zero.
    constexpr int64_t MultiplyToLong(FixedPointNumber n) const { return MultiplyRawToLong(m_rawValue, n.m_rawValue); }
    constexpr int64_t MultiplyToLong(WholeNumber auto n) const { return MultiplyRaw(m_rawValue, n); }
    static constexpr int64_t DivideToLong(WholeNumber auto n1, FixedPointNumber n2) {
        return DivideRaw(n1, n2.m_rawValue, FractionalBits);
    }
    static constexpr int64_t DivideToLong(FixedPointNumber n1, WholeNumber auto n2) { // n1 is rounded down first
        return CheckedDivide<int64_t>(n1.ToLong(), n2);
    }
    static constexpr int64_t DivideToLong(FixedPointNumber n1, FixedPointNumber n2) {
        return CheckedDivide(n1.m_rawValue, n2.m_rawValue);
    }
    static constexpr FixedPointNumber Divide(int64_t n1, int64_t n2) { return CreateRaw(DivideRaw(n1, n2)); }
    // For game rules in which division by zero isn't an error. One of the arguments may be an integer. A dividend that
    // is out of range throws OverflowException, whatever the divisor.
    static constexpr FixedPointNumber DivideOrZero(auto dividend, auto divisor) {
        if constexpr (WholeNumber<decltype(dividend)>) CheckOverflow(dividend);
        return divisor == 0 ? FixedPointNumber() : dividend / divisor;
    }
    static constexpr FixedPointNumber RemainderOrDividend(auto dividend, auto divisor) {
        return divisor == 0 ? FixedPointNumber(dividend) : dividend % divisor;
    }

    static constexpr FixedPointNumber Min(FixedPointNumber a, FixedPointNumber b) noexcept { return a > b ? b : a; }
    static constexpr FixedPointNumber Max(FixedPointNumber a, FixedPointNumber b) noexcept { return a < b ? b : a; }
    static constexpr FixedPointNumber Clamp(FixedPointNumber val, FixedPointNumber min, FixedPointNumber max) noexcept {
        return val <= min ? min : val < max ? val : max;
    }

    // Round to whole numbers. Round() rounds half up. The variants that return an integer keep the low 32 bits.
    static constexpr FixedPointNumber Floor(FixedPointNumber val) noexcept { return val.IntegralPart(); }
    static constexpr FixedPointNumber Ceil(FixedPointNumber val) noexcept {
        return Floor(CreateRaw(val.m_rawValue + FractionalMask));
    }
    static constexpr FixedPointNumber Round(FixedPointNumber val) noexcept {
        return Floor(CreateRaw(val.m_rawValue + OneL / 2));
    }
    static constexpr int32_t FloorToInt(FixedPointNumber val) noexcept { return val.ToInt(); }
    static constexpr int32_t CeilToInt(FixedPointNumber val) noexcept { return Ceil(val).ToInt(); }
    static constexpr int32_t RoundToInt(FixedPointNumber val) noexcept { return Round(val).ToInt(); }

    // Formats the number like a double of the same value: with at most 15 significant digits, or as specified by
    // `format`.
    std::string ToString(std::string_view format = {}, const Culture& culture = DeviceCulture()) const;
    // Formats the number with `precision` decimal places. `trim` removes trailing zeros, but only if the culture's
    // decimal separator is a full stop.
    std::string ToString(int32_t precision, bool trim, const Culture& culture = DeviceCulture()) const;
    std::string ToExactString() const; // all digits, the same on every device
    // Parses a sign, digits, a decimal point and further digits, all of them optional. Excess precision is truncated.
    // Returns false, and sets `result` to Zero, if the string is empty or malformed, or if the value is outside
    // MinValue..MaxValue.
    static bool TryParse(std::string_view text, FixedPointNumber& result) noexcept;

    // Roots throw ArithmeticException for negative numbers.
    FixedPointNumber Sqrt() const { return Sqrt(*this, 0); }
    // Stops when the raw values of two successive estimates differ by at most `breakThreshold`, and returns the best
    // root between them.
    static FixedPointNumber Sqrt(FixedPointNumber number, int64_t breakThreshold);
    static FixedPointNumber GetSquareRoot(FixedPointNumber number); // the nearest root; only for numbers up to 5745316
    static FixedPointNumber GetRoot(FixedPointNumber number, int32_t root);
    static FixedPointNumber Pow(FixedPointNumber x, int32_t y);
    FixedPointNumber Power(FixedPointNumber power) const { return Power(*this, power, CreateRaw(108)); } // within 1e-7
    FixedPointNumber Power(FixedPointNumber power, FixedPointNumber precision) const {
        return Power(*this, power, precision);
    }
    static FixedPointNumber Power(FixedPointNumber value, FixedPointNumber power, FixedPointNumber precision);

    // Angles are in radians. The functions use tables with 2048 steps per quarter turn. Asin and Acos throw
    // ArgumentOutOfRangeException outside -1..1.
    static FixedPointNumber WrapToTwoPi(FixedPointNumber radians) noexcept; // returns a value in [0, TwoPi)
    static FixedPointNumber Sin(FixedPointNumber radians) noexcept;
    static FixedPointNumber Cos(FixedPointNumber radians);
    static FixedPointNumber Tan(FixedPointNumber radians);
    static FixedPointNumber Asin(FixedPointNumber x);
    static FixedPointNumber Acos(FixedPointNumber x);

private:
    static constexpr int64_t RawOf(int64_t number) {
        CheckOverflow(number);
        return number * OneL;
    }
    // Returns product / 2^bits, truncated toward zero. Throws if the magnitude of the result isn't below 2^63.
    static constexpr int64_t HighPart(Int128 product, int32_t bits) {
        Int128 belowOne = (Int128{1} << bits) - 1;
        Int128 part = (product + (product < 0 ? belowOne : 0)) >> bits;
        int64_t result = static_cast<int64_t>(part);
        if (result != part || result == std::numeric_limits<int64_t>::min()) [[unlikely]]
            ThrowOverflow();
        return result;
    }

    int64_t m_rawValue = 0;
};

inline constexpr FixedPointNumber FixedPointNumber::NegativeOne = CreateRaw(-OneL);
inline constexpr FixedPointNumber FixedPointNumber::Zero = CreateRaw(0);
inline constexpr FixedPointNumber FixedPointNumber::OneHalf = CreateRaw(OneL / 2);
inline constexpr FixedPointNumber FixedPointNumber::One = CreateRaw(OneL);
inline constexpr FixedPointNumber FixedPointNumber::Pi = CreateRaw(PiL);
inline constexpr FixedPointNumber FixedPointNumber::HalfPi = CreateRaw(PiL / 2);
inline constexpr FixedPointNumber FixedPointNumber::ThreeHalvesPi = CreateRaw(PiL / 2 * 3);
inline constexpr FixedPointNumber FixedPointNumber::TwoPi = CreateRaw(PiL * 2);
inline constexpr FixedPointNumber FixedPointNumber::MinValue = CreateRaw(-Serialize64BitFlagLong);
inline constexpr FixedPointNumber FixedPointNumber::MaxValue = CreateRaw(Serialize64BitFlagLong - 1);

} // namespace Qz::Core::Math

template<> struct std::hash<Qz::Core::Math::FixedPointNumber> {
    size_t operator()(Qz::Core::Math::FixedPointNumber number) const noexcept {
        return static_cast<size_t>(number.Raw());
    }
};
