#include "runtime/text/NumberText.h"

#include "runtime/Exception.h"
#include "runtime/numbers/Decimal.h"
#include "runtime/text/Strings.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace Qz {

namespace {

constexpr int32_t cDoubleDigits = 15, cExactDoubleDigits = 17;
constexpr int32_t cFloatDigits = 7, cExactFloatDigits = 9;

struct StandardStyle {
    char letter = 0; // 0: the style is a pattern
    int32_t precision = -1;

    int32_t PrecisionOr(int32_t standard) const { return precision < 0 ? standard : precision; }
};

constexpr bool IsStyleLetter(char c) { return (c | 0x20) >= 'a' && (c | 0x20) <= 'z'; }

StandardStyle ReadStyle(std::string_view style) {
    if (style.empty()) return {'G'};
    if (!IsStyleLetter(style[0]) || style.size() > 4) return {};
    StandardStyle standard{style[0]};
    if (style.size() == 1) return standard;
    const char* end = style.data() + style.size();
    const auto [stop, error] = std::from_chars(style.data() + 1, end, standard.precision);
    return error == std::errc() && stop == end && standard.precision >= 0 ? standard : StandardStyle{};
}

constexpr char Upper(char letter) { return static_cast<char>(letter & ~0x20); }

void AppendFixed(std::string& out, const DecimalDigits& number, int32_t decimals, std::string_view groupSeparator,
                 const Culture& culture) {
    for (int32_t place = std::min(number.scale - 1, 0); place < number.scale; ++place) {
        out += number.At(place);
        const int32_t remaining = number.scale - 1 - place;
        if (remaining > 0 && remaining % 3 == 0) out += groupSeparator;
    }
    if (decimals <= 0) return;
    out += culture.decimalSeparator;
    for (int32_t place = number.scale; place < number.scale + decimals; ++place) out += number.At(place);
}

void AppendGeneral(std::string& out, const DecimalDigits& number, int32_t shownDigits, char exponentLetter,
                   const Culture& culture) {
    const bool isScientific = shownDigits > 0 && (number.scale > shownDigits || number.scale < -3);
    DecimalDigits shown = number;
    if (isScientific) shown.scale = 1;
    AppendFixed(out, shown, shown.count - shown.scale, {}, culture);
    if (isScientific) Detail::AppendExponent(out, number.scale - 1, exponentLetter, true, 2);
}

void AppendScientific(std::string& out, DecimalDigits number, int32_t decimals, char letter, const Culture& culture) {
    const int32_t exponent = number.count ? number.scale - 1 : 0;
    number.scale = 1;
    AppendFixed(out, number, decimals, {}, culture);
    Detail::AppendExponent(out, exponent, letter, true, 3);
}

// Appends a pattern such as "n %", with the number in place of the "n".
void AppendWithin(std::string& out, std::string_view pattern, std::string_view number) {
    const size_t place = pattern.find('n');
    out.append(pattern.substr(0, place)).append(number).append(pattern.substr(place + 1));
}

void AppendPadded(std::string& out, uint64_t value, int base, char letter, int32_t minDigits) {
    char text[20];
    char* const end = std::to_chars(text, std::end(text), value, base).ptr;
    if (end - text < minDigits) out.append(static_cast<size_t>(minDigits - (end - text)), '0');
    if (letter == 'X') std::transform(text, end, text, [](char c) { return c >= 'a' ? Upper(c) : c; });
    out.append(text, static_cast<size_t>(end - text));
}

// `bits` is the integer's representation in memory, for the hexadecimal style.
void AppendWhole(std::string& out, uint64_t magnitude, bool isNegative, uint64_t bits, std::string_view style,
                 const Culture& culture) {
    const StandardStyle standard = ReadStyle(style);
    const char letter = Upper(standard.letter);
    if (letter == 'X') return AppendPadded(out, bits, 16, standard.letter, standard.precision);
    if (letter != 'D' && !style.empty()) return AppendNumber(out, DigitsOf(magnitude, isNegative), 0, style, culture);
    if (isNegative) out += '-';
    AppendPadded(out, magnitude, 10, letter, standard.precision);
}

// Parses the scientific format of std::to_chars, such as "-1.25e+02".
DecimalDigits ReadScientific(std::string_view text) {
    DecimalDigits number;
    const size_t exponent = text.find('e');
    for (char c : text.substr(0, exponent))
        if (c >= '0' && c <= '9' && (c != '0' || number.count)) number.digits[static_cast<size_t>(number.count++)] = c;
    number.DropTrailingZeros();
    if (!number.count) return number;
    number.isNegative = text[0] == '-';
    std::from_chars(text.data() + exponent + (text[exponent + 1] == '+' ? 2 : 1), text.data() + text.size(),
                    number.scale);
    ++number.scale;
    return number;
}

template<class T>
void AppendFloat(std::string& out, T value, int32_t digits, int32_t exactDigits, std::string_view style,
                 const Culture& culture) {
    if (std::isnan(value)) {
        out += "NaN";
        return;
    }
    if (std::isinf(value)) {
        out += value < 0 ? "-Infinity" : "Infinity";
        return;
    }
    const StandardStyle standard = ReadStyle(style);
    const char letter = Upper(standard.letter);
    if (letter == 'R') {
        char text[40];
        const char* end = std::to_chars(text, std::end(text), value, std::chars_format::scientific).ptr;
        const DecimalDigits shortest = ReadScientific({text, end});
        AppendNumber(out, shortest, shortest.count > digits ? exactDigits : digits, "G", culture);
        return;
    }
    const bool needsExactDigits =
        (letter == 'G' && standard.precision > digits) || (letter == 'E' && standard.precision >= digits);
    AppendNumber(out, DigitsOf(value, needsExactDigits ? exactDigits : digits), digits, style, culture);
}

} // namespace

void DecimalDigits::DropTrailingZeros() noexcept {
    while (count && At(count - 1) == '0') --count;
}

void DecimalDigits::RoundTo(int32_t kept) noexcept {
    const bool roundsUp = kept >= 0 && At(kept) >= '5';
    count = std::clamp(kept, 0, count);
    if (roundsUp) {
        while (count && At(count - 1) == '9') --count;
        if (count) {
            ++digits[static_cast<size_t>(count) - 1];
        } else {
            digits[0] = '1';
            count = 1;
            ++scale;
        }
    }
    DropTrailingZeros();
    if (count) return;
    scale = 0;
    isNegative = false;
}

DecimalDigits DigitsOf(uint64_t value, bool isNegative) noexcept {
    DecimalDigits number;
    if (!value) return number;
    number.isNegative = isNegative;
    const char* end = std::to_chars(number.digits.data(), number.digits.data() + number.digits.size(), value).ptr;
    number.count = number.scale = static_cast<int32_t>(end - number.digits.data());
    return number;
}

DecimalDigits DigitsOf(double finite, int32_t significantDigits) noexcept {
    char text[40];
    return ReadScientific(
        {text, std::to_chars(text, std::end(text), finite, std::chars_format::scientific, significantDigits - 1).ptr});
}

void Detail::AppendExponent(std::string& out, int32_t exponent, char letter, bool showsPlus, size_t minDigits) {
    out += letter;
    if (exponent < 0)
        out += '-';
    else if (showsPlus)
        out += '+';
    const std::string digits = std::to_string(std::abs(exponent));
    if (digits.size() < minDigits) out.append(minDigits - digits.size(), '0');
    out += digits;
}

void AppendNumber(std::string& out, DecimalDigits number, int32_t generalDigits, std::string_view style,
                  const Culture& culture) {
    const StandardStyle standard = ReadStyle(style);
    const int32_t decimals = standard.PrecisionOr(2);
    const std::string_view groups = Upper(standard.letter) == 'F' ? std::string_view() : culture.groupSeparator;
    std::string text;
    switch (Upper(standard.letter)) {
    case 0: Detail::AppendByPattern(out, number, style, culture); return;
    case 'G': {
        int32_t shown = generalDigits;
        if (standard.precision > 0) {
            shown = standard.precision;
            number.RoundTo(shown);
        }
        AppendGeneral(text, number, shown, static_cast<char>(standard.letter - 2), culture); // G writes E, g writes e
        break;
    }
    case 'E':
        number.RoundTo(standard.PrecisionOr(6) + 1);
        AppendScientific(text, number, standard.PrecisionOr(6), standard.letter, culture);
        break;
    case 'P': number.scale += 2; [[fallthrough]];
    case 'F':
    case 'N':
    case 'C':
        number.RoundTo(number.scale + decimals);
        AppendFixed(text, number, decimals, groups, culture);
        break;
    default: throw FormatException("Format specifier was invalid.");
    }
    if (number.isNegative) out += '-';
    if (Upper(standard.letter) == 'P')
        AppendWithin(out, culture.percentPattern, text);
    else if (Upper(standard.letter) == 'C')
        AppendWithin(out, culture.currencyPattern, text);
    else
        out += text;
}

void Detail::AppendInteger(std::string& out, int64_t value, int32_t bytes, std::string_view style,
                           const Culture& culture) {
    const uint64_t bits = static_cast<uint64_t>(value);
    AppendWhole(out, value < 0 ? 0 - bits : bits, value < 0, bits & ~uint64_t{0} >> (64 - 8 * bytes), style, culture);
}

void Detail::AppendUnsigned(std::string& out, uint64_t value, std::string_view style, const Culture& culture) {
    AppendWhole(out, value, false, value, style, culture);
}

void Detail::AppendValue(std::string& out, const Decimal& value, std::string_view style, const Culture& culture) {
    const std::string text = value.ToString();
    if (style.empty()) { // shows all digits, even the zeros of 0.00
        out += Replace(text, ".", culture.decimalSeparator);
        return;
    }
    DecimalDigits number;
    for (char c : text)
        if (c >= '0' && c <= '9' && (c != '0' || number.count)) number.digits[static_cast<size_t>(number.count++)] = c;
    number.isNegative = value.IsNegative() && number.count;
    if (number.count) number.scale = number.count - value.Scale();
    AppendNumber(out, number, 0, style, culture);
}

void Detail::AppendFloating(std::string& out, double value, std::string_view style, const Culture& culture) {
    AppendFloat(out, value, cDoubleDigits, cExactDoubleDigits, style, culture);
}

void Detail::AppendFloating(std::string& out, float value, std::string_view style, const Culture& culture) {
    AppendFloat(out, value, cFloatDigits, cExactFloatDigits, style, culture);
}

} // namespace Qz
