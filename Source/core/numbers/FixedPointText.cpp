#include "core/numbers/FixedPointNumber.h"
#include "runtime/text/Text.h"

#include <algorithm>

namespace Qz::Core::Math {

// Fractions are read and written nine digits at a time, the longest chunk whose value times 2^30 fits in 64 bits.
static constexpr size_t cChunkDigits = 9;
static constexpr int64_t cChunkEnd = 1'000'000'000;

static bool IsDigit(char c) { return c >= '0' && c <= '9'; }

std::string FixedPointNumber::ToString(std::string_view format, const Culture& culture) const {
    return TextOf(ToDouble(), format, culture);
}

std::string FixedPointNumber::ToString(int32_t precision, bool trim, const Culture& culture) const {
    std::string text = ToString("F" + std::to_string(precision), culture);
    if (!trim || text.find('.') == text.npos) return text;
    text.erase(text.find_last_not_of('0') + 1);
    if (text.ends_with('.')) text.pop_back();
    return text;
}

std::string FixedPointNumber::ToExactString() const {
    uint64_t magnitude = MagnitudeOf(m_rawValue);
    std::string text = m_rawValue < 0 ? "-" : "";
    text += std::to_string(magnitude >> FractionalBits);
    uint64_t fraction = magnitude & FractionalMask;
    if (fraction == 0) return text;
    text += '.';
    while (fraction != 0) {
        fraction *= cChunkEnd;
        std::string chunk = std::to_string(fraction >> FractionalBits);
        text.append(cChunkDigits - chunk.size(), '0').append(chunk);
        fraction &= FractionalMask;
    }
    text.erase(text.find_last_not_of('0') + 1);
    return text;
}

bool FixedPointNumber::TryParse(std::string_view text, FixedPointNumber& result) noexcept {
    result = Zero;
    if (text.empty()) return false;
    bool isNegative = text[0] == '-';
    if (isNegative || text[0] == '+') text.remove_prefix(1);

    size_t point = std::min(text.find('.'), text.size());
    std::string_view whole = text.substr(0, point);
    std::string_view decimals = text.substr(std::min(point + 1, text.size()));
    if (!std::ranges::all_of(whole, IsDigit) || !std::ranges::all_of(decimals, IsDigit)) return false;

    int64_t integer = 0;
    for (char digit : whole) {
        integer = integer * 10 + (digit - '0');
        if (integer > MaxValueToLong + 1) return false;
    }
    // Reads the last chunk first, because each chunk's value is added to the chunk before it.
    int64_t fraction = 0;
    while (!decimals.empty()) {
        size_t start = decimals.size() - std::min(decimals.size(), cChunkDigits);
        int64_t chunk = 0, chunkEnd = 1;
        for (char digit : decimals.substr(start)) {
            chunk = chunk * 10 + (digit - '0');
            chunkEnd *= 10;
        }
        fraction = (fraction + chunk * OneL) / chunkEnd;
        decimals.remove_suffix(decimals.size() - start);
    }

    int64_t raw = integer * OneL + fraction;
    if (isNegative) raw = -raw;
    if (raw < MinValue.m_rawValue || raw > MaxValue.m_rawValue) return false;
    result = CreateRaw(raw);
    return true;
}

} // namespace Qz::Core::Math
