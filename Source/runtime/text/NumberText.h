#pragma once
// Formats numbers, given as decimal digits. TextOf(number, style) uses this for every number type.
//
//     AppendNumber(out, digits, 0, "N2", culture);           // 1,234.50
//
// Styles: "F2" and "N2" fixed decimals (N in groups), "G" general, "E" scientific, "P" percent, "C" currency, each with
// or without a precision; for integers also "D8" and "X8" padded with zeros; for floats "R", which reads back exactly.
// Anything else is a pattern: "#,##0.00", "0.#k", "(###) ###", "0;-0;none". Halves round away from zero.
#include "runtime/text/Culture.h"

namespace Qz {

// The number 0.d1d2d3… * 10^scale. Zero has no digits; other numbers begin with one that isn't '0'.
struct DecimalDigits {
    std::array<char, 32> digits;
    int32_t count = 0;
    int32_t scale = 0;
    bool isNegative = false;

    char At(int32_t place) const noexcept {
        return place >= 0 && place < count ? digits[static_cast<size_t>(place)] : '0';
    }
    // Rounds to the first `kept` digits. `kept` may be 0 or less. A number that becomes zero loses its sign and scale.
    void RoundTo(int32_t kept) noexcept;
    void DropTrailingZeros() noexcept;
};

DecimalDigits DigitsOf(uint64_t value, bool isNegative) noexcept;
DecimalDigits DigitsOf(double finite, int32_t significantDigits) noexcept;

// `generalDigits` is how many digits the general form shows before it becomes scientific; 0 for types that it always
// shows in full.
void AppendNumber(std::string& out, DecimalDigits number, int32_t generalDigits, std::string_view style,
                  const Culture& culture);

namespace Detail {
void AppendByPattern(std::string& out, DecimalDigits number, std::string_view pattern, const Culture& culture);
void AppendExponent(std::string& out, int32_t exponent, char letter, bool showsPlus, size_t minDigits);
} // namespace Detail

} // namespace Qz
