#pragma once
// Formats numbers that are given as decimal digits. TextOf(number, style) uses these functions for all types of
// numbers.
//
//     AppendNumber(out, digits, 0, "N2", culture);           // 1,234.50
//
// The styles are "F2" and "N2" for fixed decimals (N with group separators), "G" for general, "E" for scientific, "P"
// for percent, and "C" for currency, all with or without a precision. Integers also have "D8" (decimal) and "X8"
// (hexadecimal), padded with zeros. Floats also have "R" (round trip), which parses back to the same number. All other
// styles are patterns: "#,##0.00", "0.#k", "(###) ###", "0;-0;none". Ties are rounded away from zero.
#include "runtime/text/Culture.h"

namespace Qz {

// The number 0.d1d2d3… * 10^scale. Zero has no digits. The first digit of any other number isn't '0'.
struct DecimalDigits {
    std::array<char, 32> digits;
    int32_t count = 0;
    int32_t scale = 0;
    bool isNegative = false;

    char At(int32_t place) const noexcept {
        return place >= 0 && place < count ? digits[static_cast<size_t>(place)] : '0';
    }
    // Rounds to the first `kept` digits. `kept` may be 0 or less. If the result is zero, the sign and the scale are
    // reset.
    void RoundTo(int32_t kept) noexcept;
    void DropTrailingZeros() noexcept;
};

DecimalDigits DigitsOf(uint64_t value, bool isNegative) noexcept;
DecimalDigits DigitsOf(double finite, int32_t significantDigits) noexcept;

// `generalDigits` is the maximum number of digits that the general style shows before it switches to scientific
// notation. 0 means that it never switches.
void AppendNumber(std::string& out, DecimalDigits number, int32_t generalDigits, std::string_view style,
                  const Culture& culture);

namespace Detail {
void AppendByPattern(std::string& out, DecimalDigits number, std::string_view pattern, const Culture& culture);
void AppendExponent(std::string& out, int32_t exponent, char letter, bool showsPlus, size_t minDigits);
} // namespace Detail

} // namespace Qz
