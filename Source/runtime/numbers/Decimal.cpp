#include "runtime/numbers/Decimal.h"

#include "runtime/Exception.h"

#include <algorithm>
#include <bit>
#include <cmath>

namespace Qz {

namespace {

constexpr const char* cName = "a Decimal";

constexpr auto cPowersOfTen = [] {
    std::array<UInt128, Decimal::cMaxScale + 1> powers{1};
    for (size_t i = 1; i < powers.size(); ++i) powers[i] = powers[i - 1] * 10;
    return powers;
}();

// Computed at compile time, because 32-bit targets can't convert 128-bit integers to double at run time.
constexpr auto cPowersAsDoubles = [] {
    std::array<double, cPowersOfTen.size()> powers{};
    for (size_t i = 0; i < powers.size(); ++i) powers[i] = static_cast<double>(cPowersOfTen[i]);
    return powers;
}();

// A sum or product before rounding: up to 192 bits, lowest word first.
struct Wide {
    uint64_t words[3];

    static Wide Product(UInt128 a, UInt128 b) { // both below 2^96
        uint64_t aLow = static_cast<uint64_t>(a), aHigh = static_cast<uint64_t>(a >> 64);
        uint64_t bLow = static_cast<uint64_t>(b), bHigh = static_cast<uint64_t>(b >> 64);
        UInt128 low = WideProduct(aLow, bLow);
        UInt128 middle = (low >> 64) + WideProduct(aLow, bHigh) + WideProduct(aHigh, bLow);
        return {static_cast<uint64_t>(low), static_cast<uint64_t>(middle),
                static_cast<uint64_t>(middle >> 64) + aHigh * bHigh};
    }

    Wide operator+(const Wide& other) const {
        Wide sum;
        UInt128 carry = 0;
        for (int i = 0; i < 3; ++i) {
            carry += static_cast<UInt128>(words[i]) + other.words[i];
            sum.words[i] = static_cast<uint64_t>(carry);
            carry >>= 64;
        }
        return sum;
    }

    Wide operator-(const Wide& smaller) const {
        return *this + Wide{~smaller.words[0], ~smaller.words[1], ~smaller.words[2]} + Wide{1, 0, 0};
    }

    std::strong_ordering operator<=>(const Wide& other) const {
        for (int i = 2; i > 0; --i)
            if (words[i] != other.words[i]) return words[i] <=> other.words[i];
        return words[0] <=> other.words[0];
    }

    uint64_t DivideBy(uint64_t divisor) { // returns the remainder
        UInt128 rest = 0;
        for (int i = 2; i >= 0; --i) {
            rest = rest << 64 | words[i];
            if (rest == 0) continue;
            words[i] = static_cast<uint64_t>(rest / divisor);
            rest %= divisor;
        }
        return static_cast<uint64_t>(rest);
    }

    int32_t BitLength() const {
        int32_t top = words[2] != 0 ? 2 : words[1] != 0 ? 1 : 0;
        return top * 64 + static_cast<int32_t>(std::bit_width(words[top]));
    }

    UInt128 Low() const { return static_cast<UInt128>(words[1]) << 64 | words[0]; }
};

// Returns the nearest decimal with at most `maxScale` digits after the decimal point. Ties are rounded to even.
Decimal Rounded(Wide value, int32_t scale, bool negative, int32_t maxScale = Decimal::cMaxScale) {
    constexpr int32_t cStep = 19; // 10^19 is the largest power of ten that fits into 64 bits
    int32_t excess = value.BitLength() - 97;
    // The minimum number of digits to drop, because 77 / 256 is slightly less than log10(2). If the value still isn't
    // below 2^96, the loop drops another digit.
    int32_t surplus = std::max(scale - maxScale, excess < 0 ? 0 : ((excess * 77) >> 8) + 1);
    bool hasTail = false;
    for (; surplus > 0; surplus = value.BitLength() > 96) {
        uint64_t rest = 0, divisor = 1;
        for (; surplus > 0; surplus -= cStep) {
            hasTail |= rest != 0;
            int32_t digits = std::min(surplus, cStep);
            divisor = static_cast<uint64_t>(cPowersOfTen[digits]);
            rest = value.DivideBy(divisor);
            scale -= digits;
        }
        if (value.BitLength() > 96) {
            hasTail |= rest != 0;
            continue;
        }
        uint64_t half = divisor / 2;
        if (rest > half || (rest == half && (hasTail || (value.words[0] & 1) != 0))) value = value + Wide{1, 0, 0};
        hasTail = false; // after a carry beyond 96 bits, the value is exactly 2^96, and is rounded again
    }
    if (scale < 0) ThrowOutOfRangeFor(cName);
    return Decimal::FromParts(value.Low(), scale, negative && value.Low() != 0);
}

Decimal WithoutTrailingZeros(const Decimal& value) {
    UInt128 coefficient = value.Coefficient();
    int32_t scale = value.Scale();
    for (int32_t step = 16; step > 0; step /= 2) {
        // Every multiple of 10^n is also a multiple of 2^n. That condition comes first, because it is cheaper to check.
        while (scale >= step && (coefficient & ((1u << step) - 1)) == 0 && coefficient % cPowersOfTen[step] == 0) {
            coefficient /= cPowersOfTen[step];
            scale -= step;
        }
    }
    return Decimal::FromParts(coefficient, scale, value.IsNegative());
}

Decimal FromBinary(double value, int32_t digits) {
    double scaled = std::fabs(value);
    if (!(scaled < 0x1p96)) ThrowOutOfRangeFor(cName); // also true for NaN
    if (scaled < 0x1p-95) return {};

    auto power = [](int32_t exponent) { return cPowersAsDoubles[exponent]; };
    constexpr int32_t cLog2 = 19728; // log10(2) * 2^16
    int32_t scale = std::min(digits - 1 - (((std::ilogb(scaled) + 1) * cLog2) >> 16), Decimal::cMaxScale);
    if (scale < 0 && scaled < power(digits)) scale = 0;
    scaled = scale >= 0 ? scaled * power(scale) : scaled / power(-scale);
    if (scaled < power(digits - 1) && scale < Decimal::cMaxScale) {
        scaled *= 10;
        ++scale;
    }

    UInt128 coefficient = static_cast<uint64_t>(std::nearbyint(scaled)); // rounds ties to even
    if (coefficient == 0) return {};
    if (scale < 0) return Decimal::FromParts(coefficient * cPowersOfTen[-scale], 0, value < 0);
    return WithoutTrailingZeros(Decimal::FromParts(coefficient, scale, value < 0));
}

int32_t Sign(const Decimal& value) { return value.IsZero() ? 0 : value.IsNegative() ? -1 : 1; }

} // namespace

Decimal::Decimal(float value) : Decimal(FromBinary(value, 7)) {}
Decimal::Decimal(double value) : Decimal(FromBinary(value, 15)) {}

Decimal::operator double() const noexcept {
    double magnitude = static_cast<double>(_low) + static_cast<double>(_high) * 0x1p64;
    magnitude /= cPowersAsDoubles[_scale];
    return _negative ? -magnitude : magnitude;
}

Decimal Decimal::FromBits(const std::array<int32_t, 4>& bits) {
    auto word = [&](int i) { return static_cast<uint32_t>(bits[i]); };
    uint32_t flags = word(3);
    uint32_t scale = flags >> 16 & 0xFF;
    if ((flags & 0x7F00FFFF) != 0 || scale > cMaxScale)
        throw ArgumentException(
            "The four words are not a Decimal: the last one may hold a scale of 0 to 28 and a sign.", "bits");
    UInt128 coefficient = static_cast<UInt128>(word(2)) << 64 | static_cast<uint64_t>(word(1)) << 32 | word(0);
    return FromParts(coefficient, static_cast<int32_t>(scale), flags >> 31 != 0);
}

std::array<int32_t, 4> Decimal::ToBits() const noexcept {
    return {static_cast<int32_t>(_low), static_cast<int32_t>(_low >> 32), static_cast<int32_t>(_high),
            static_cast<int32_t>(static_cast<uint32_t>(_scale) << 16 | static_cast<uint32_t>(_negative) << 31)};
}

UInt128 Decimal::ScaledDown() const noexcept { return Coefficient() / cPowersOfTen[_scale]; }

Decimal operator+(const Decimal& a, const Decimal& b) {
    int32_t scale = std::max(a._scale, b._scale);
    Wide left = Wide::Product(a.Coefficient(), cPowersOfTen[scale - a._scale]);
    Wide right = Wide::Product(b.Coefficient(), cPowersOfTen[scale - b._scale]);
    if (a._negative == b._negative) return Rounded(left + right, scale, a._negative);
    return left > right ? Rounded(left - right, scale, a._negative) : Rounded(right - left, scale, b._negative);
}

Decimal operator*(const Decimal& a, const Decimal& b) {
    return Rounded(Wide::Product(a.Coefficient(), b.Coefficient()), a._scale + b._scale, a._negative != b._negative);
}

// If a's coefficient is a multiple of b's, the quotient keeps its trailing zeros: 6.00 / 2 is 3.00. Other quotients
// have as many digits as fit, without trailing zeros.
Decimal operator/(const Decimal& a, const Decimal& b) {
    UInt128 divisor = b.Coefficient();
    if (divisor == 0) ThrowDivideByZero();
    UInt128 quotient = a.Coefficient() / divisor;
    UInt128 rest = a.Coefficient() % divisor;
    int32_t scale = a._scale - b._scale;
    bool wasExact = rest == 0;

    int32_t digits = 9; // digits per step: a remainder below 2^96, times 10^9, fits into 128 bits
    while (digits > 0 && (rest != 0 || scale < 0)) {
        if (rest == 0) digits = std::min(digits, -scale);
        UInt128 next = quotient * cPowersOfTen[digits];
        bool fits = scale + digits <= Decimal::cMaxScale && next <= Decimal::cMaxCoefficient;
        if (fits) next += rest * cPowersOfTen[digits] / divisor;
        if (!fits || next > Decimal::cMaxCoefficient) {
            --digits;
            continue;
        }
        quotient = next;
        rest = rest * cPowersOfTen[digits] % divisor;
        scale += digits;
    }

    if (rest * 2 > divisor || (rest * 2 == divisor && (quotient & 1) != 0)) ++quotient;
    Decimal result = Rounded(Wide::Product(quotient, 1), scale, a._negative != b._negative);
    return wasExact ? result : WithoutTrailingZeros(result);
}

Decimal operator%(const Decimal& a, const Decimal& b) {
    if (b.IsZero()) ThrowDivideByZero();
    if (Decimal::Abs(a) < Decimal::Abs(b)) return a;

    // Scales b up to as many decimals as a has. The coefficient still fits into 96 bits, because b isn't larger than a.
    UInt128 divisor = b.Coefficient() * cPowersOfTen[std::max(a._scale - b._scale, 0)];
    UInt128 rest = a.Coefficient() % divisor;
    for (int32_t missing = b._scale - a._scale; missing > 0; missing -= 9)
        rest = rest * cPowersOfTen[std::min(missing, 9)] % divisor;
    return Decimal::FromParts(rest, std::max(a._scale, b._scale), a._negative && rest != 0);
}

std::weak_ordering operator<=>(const Decimal& a, const Decimal& b) noexcept {
    int32_t sign = Sign(a);
    if (sign != Sign(b)) return sign <=> Sign(b);
    const Decimal& low = sign < 0 ? b : a;
    const Decimal& high = sign < 0 ? a : b;
    if (a._scale == b._scale) return low.Coefficient() <=> high.Coefficient();
    int32_t scale = std::max(a._scale, b._scale);
    return Wide::Product(low.Coefficient(), cPowersOfTen[scale - low._scale]) <=>
           Wide::Product(high.Coefficient(), cPowersOfTen[scale - high._scale]);
}

Decimal Decimal::Truncate(const Decimal& value) noexcept {
    UInt128 whole = value.WholePart();
    return FromParts(whole, 0, value._negative && whole != 0);
}

Decimal Decimal::Floor(const Decimal& value) {
    Decimal whole = Truncate(value);
    return value < whole ? whole - One : whole;
}

Decimal Decimal::Ceiling(const Decimal& value) {
    Decimal whole = Truncate(value);
    return value > whole ? whole + One : whole;
}

Decimal Decimal::Round(const Decimal& value, int32_t decimals) {
    if (decimals < 0 || decimals > cMaxScale)
        throw ArgumentOutOfRangeException("decimals",
                                          "Decimal can only round to between 0 and 28 digits of precision.");
    return Rounded(Wide::Product(value.Coefficient(), 1), value._scale, value._negative, decimals);
}

int32_t Decimal::GetHashCode() const noexcept {
    Decimal shortest = WithoutTrailingZeros(*this);
    uint64_t mixed = shortest._low ^ (static_cast<uint64_t>(shortest._high) << 13);
    mixed ^= static_cast<uint64_t>(shortest._scale) << 1 | static_cast<uint64_t>(_negative && !IsZero());
    mixed *= 0x9E3779B97F4A7C15; // spreads small numbers over all bits
    return static_cast<int32_t>(mixed >> 32);
}

} // namespace Qz
