#pragma once
// A decimal number with 28 to 29 significant digits. It consists of a 96-bit coefficient, a sign, and a scale: the
// number of digits after the decimal point, from 0 to 28.
//
//     Decimal price = Decimal::Parse("1.50");
//     price * 3                                // 4.50: keeps the number of decimals
//     price == Decimal::Parse("1.5")           // true: compared by value
//     Decimal(1) / 3                           // 0.3333333333333333333333333333
//     static_cast<int32_t>(price)              // 1; throws OverflowException if the type can't hold it
//     price.ToString()                         // "1.50"
//
// Integers convert implicitly, float and double only explicitly. Results with too many digits are rounded, with ties to
// even. Results that are too large throw OverflowException. No operation results in a negative zero.
#include "runtime/numbers/Checked.h"

#include <array>
#include <compare>
#include <functional>
#include <string>
#include <string_view>

namespace Qz {

struct Culture;

class Decimal {
public:
    static constexpr int32_t cMaxScale = 28;
    static constexpr UInt128 cMaxCoefficient = (static_cast<UInt128>(1) << 96) - 1;
    static const Decimal Zero;
    static const Decimal One;
    static const Decimal MinValue;
    static const Decimal MaxValue;

    constexpr Decimal() noexcept = default;
    template<Integer T> constexpr Decimal(T value) noexcept : _negative(value < T{}) {
        _low = value < T{} ? 0 - static_cast<uint64_t>(value) : static_cast<uint64_t>(value);
    }
    explicit Decimal(float value);  // rounded to 7 significant digits
    explicit Decimal(double value); // rounded to 15 significant digits

    // Returns coefficient / 10^scale. The coefficient must fit into 96 bits, and the scale must be at most 28.
    static constexpr Decimal FromParts(UInt128 coefficient, int32_t scale, bool negative) noexcept {
        Decimal result;
        result._low = static_cast<uint64_t>(coefficient);
        result._high = static_cast<uint32_t>(coefficient >> 64);
        result._scale = static_cast<uint8_t>(scale);
        result._negative = negative;
        return result;
    }
    constexpr UInt128 Coefficient() const noexcept { return static_cast<UInt128>(_high) << 64 | _low; }
    constexpr int32_t Scale() const noexcept { return _scale; }
    constexpr bool IsNegative() const noexcept { return _negative; }
    constexpr bool IsZero() const noexcept { return (_low | _high) == 0; }

    // The serialized form: the low, middle and high word of the coefficient, then a word with the scale (bits 16 to 23)
    // and the sign (bit 31).
    static Decimal FromBits(const std::array<int32_t, 4>& bits);
    std::array<int32_t, 4> ToBits() const noexcept;

    // The text form has a minus sign and a decimal point only if needed: "-1.50". Parse also accepts surrounding white
    // space, and commas between the digits before the decimal point. It rounds numbers with too many digits.
    static Decimal Parse(std::string_view text);
    static bool TryParse(std::string_view text, Decimal& result) noexcept;
    std::string ToString() const;
    std::string ToString(std::string_view format, const Culture& culture) const; // for the formats, see NumberText.h

    // Conversions to integers discard the fraction.
    template<Integer T> explicit constexpr operator T() const {
        UInt128 whole = WholePart();
        UInt128 limit = static_cast<UInt128>(std::numeric_limits<T>::max()) + (_negative && std::is_signed_v<T>);
        if (whole > limit || (_negative && whole != 0 && !std::is_signed_v<T>)) ThrowOutOfRangeFor(NameInMessages<T>());
        return static_cast<T>(_negative ? 0 - whole : whole);
    }
    explicit operator double() const noexcept;
    explicit operator float() const noexcept { return static_cast<float>(static_cast<double>(*this)); }

    Decimal operator-() const noexcept { return FromParts(Coefficient(), _scale, !_negative && !IsZero()); }
    Decimal& operator+=(const Decimal& other) { return *this = *this + other; }
    Decimal& operator-=(const Decimal& other) { return *this = *this - other; }
    Decimal& operator*=(const Decimal& other) { return *this = *this * other; }
    Decimal& operator/=(const Decimal& other) { return *this = *this / other; }

    friend Decimal operator+(const Decimal& a, const Decimal& b);
    friend Decimal operator-(const Decimal& a, const Decimal& b) { return a + -b; }
    friend Decimal operator*(const Decimal& a, const Decimal& b);
    friend Decimal operator/(const Decimal& a, const Decimal& b);
    friend Decimal operator%(const Decimal& a, const Decimal& b); // the result has the sign of a
    friend std::weak_ordering operator<=>(const Decimal& a, const Decimal& b) noexcept;
    friend bool operator==(const Decimal& a, const Decimal& b) noexcept { return (a <=> b) == 0; }

    static Decimal Negate(const Decimal& value) noexcept { return -value; }
    static Decimal Abs(const Decimal& value) noexcept { return FromParts(value.Coefficient(), value._scale, false); }
    static Decimal Truncate(const Decimal& value) noexcept;
    static Decimal Floor(const Decimal& value);
    static Decimal Ceiling(const Decimal& value);
    static Decimal Round(const Decimal& value, int32_t decimals = 0); // rounds ties to even

    int32_t GetHashCode() const noexcept; // equal for equal values

private:
    constexpr UInt128 WholePart() const noexcept { return _scale == 0 ? Coefficient() : ScaledDown(); }
    UInt128 ScaledDown() const noexcept;

    uint64_t _low = 0;
    uint32_t _high = 0;
    uint8_t _scale = 0;
    bool _negative = false;
};

inline constexpr Decimal Decimal::Zero{};
inline constexpr Decimal Decimal::One{1};
inline constexpr Decimal Decimal::MinValue = FromParts(cMaxCoefficient, 0, true);
inline constexpr Decimal Decimal::MaxValue = FromParts(cMaxCoefficient, 0, false);

static_assert(sizeof(Decimal) == 16 && std::is_trivially_copyable_v<Decimal>);

} // namespace Qz

template<> struct std::hash<Qz::Decimal> {
    size_t operator()(const Qz::Decimal& value) const noexcept { return static_cast<size_t>(value.GetHashCode()); }
};
