#include "runtime/Exception.h"
#include "runtime/numbers/Decimal.h"
#include "runtime/text/NumberText.h"

#include <algorithm>

namespace Qz {

namespace {

enum class Outcome { Read, NotANumber, TooLarge };

bool IsBlank(char c) { return c == ' ' || (c >= '\t' && c <= '\r'); }
bool IsDigit(char c) { return c >= '0' && c <= '9'; }

std::string_view WithoutBlanks(std::string_view text) {
    while (!text.empty() && IsBlank(text.front())) text.remove_prefix(1);
    while (!text.empty() && IsBlank(text.back())) text.remove_suffix(1);
    return text;
}

Outcome Read(std::string_view text, Decimal& result) {
    text = WithoutBlanks(text);
    bool negative = text.starts_with('-');
    if (negative || text.starts_with('+')) text.remove_prefix(1);

    UInt128 coefficient = 0;
    int32_t scale = 0;
    char firstDropped = 0; // the first digit that doesn't fit; determines the rounding
    bool hasTail = false;
    bool hasDigits = false;
    bool isFraction = false;
    for (char c : text) {
        if (c == '.' && !isFraction) {
            isFraction = true;
            continue;
        }
        if (c == ',' && hasDigits && !isFraction) continue;
        if (!IsDigit(c)) return Outcome::NotANumber;
        hasDigits = true;

        UInt128 next = coefficient * 10 + static_cast<UInt128>(c - '0');
        if (firstDropped == 0 && next <= Decimal::cMaxCoefficient && scale < Decimal::cMaxScale) {
            coefficient = next;
            scale += isFraction;
        } else if (firstDropped != 0) {
            hasTail |= c != '0';
        } else {
            firstDropped = c;
        }
        if (firstDropped != 0 && !isFraction) scale = -1; // a digit before the decimal point doesn't fit
    }
    if (!hasDigits) return Outcome::NotANumber;
    if (scale < 0) return Outcome::TooLarge;

    if (firstDropped > '5' || (firstDropped == '5' && (hasTail || (coefficient & 1) != 0))) ++coefficient;
    if (coefficient > Decimal::cMaxCoefficient) {
        if (scale == 0) return Outcome::TooLarge;
        coefficient = (coefficient + 5) / 10; // the coefficient is 2^96: its last digit is 6, so it is rounded up
        --scale;
    }
    result = Decimal::FromParts(coefficient, scale, negative && coefficient != 0);
    return Outcome::Read;
}

} // namespace

bool Decimal::TryParse(std::string_view text, Decimal& result) noexcept {
    result = Zero;
    return Read(text, result) == Outcome::Read;
}

Decimal Decimal::Parse(std::string_view text) {
    Decimal result;
    switch (Read(text, result)) {
    case Outcome::Read: return result;
    case Outcome::TooLarge: ThrowOutOfRangeFor("a Decimal");
    case Outcome::NotANumber: break;
    }
    throw FormatException();
}

std::string Decimal::ToString() const {
    std::string text; // built in reverse order
    UInt128 rest = Coefficient();
    for (int32_t digits = 0; rest != 0 || digits <= _scale; ++digits) {
        if (digits == _scale && _scale > 0) text += '.';
        text += static_cast<char>('0' + static_cast<int32_t>(rest % 10));
        rest /= 10;
    }
    if (_negative && !IsZero()) text += '-';
    std::reverse(text.begin(), text.end());
    return text;
}

std::string Decimal::ToString(std::string_view format, const Culture& culture) const {
    std::string text;
    if (format.empty()) {
        text = ToString();
        if (size_t point = text.find('.'); point != text.npos) text.replace(point, 1, culture.decimalSeparator);
        return text;
    }
    DecimalDigits number;
    if (!IsZero()) {
        std::string digits = FromParts(Coefficient(), 0, false).ToString();
        std::copy(digits.begin(), digits.end(), number.digits.begin());
        number.count = static_cast<int32_t>(digits.size());
        number.scale = number.count - _scale;
        number.isNegative = _negative;
    }
    AppendNumber(text, number, 0, format, culture);
    return text;
}

} // namespace Qz
