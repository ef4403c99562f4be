#include "runtime/text/NumberText.h"

#include <algorithm>
#include <climits>

namespace Qz {

namespace {

// Splits a section of a pattern into tokens. Quoted and escaped characters become literal text.
struct PatternReader {
    std::string_view pattern;
    size_t at = 0;

    struct Token {
        char symbol; // 0: literal text; 'm': a per mille sign
        std::string_view text;
    };

    bool IsAtEnd() const { return at >= pattern.size() || pattern[at] == ';'; }

    Token Next() {
        const size_t start = at;
        const char c = pattern[at++];
        switch (c) {
        case '\'':
        case '"': {
            const size_t close = std::min(pattern.find(c, at), pattern.size());
            const Token literal{0, pattern.substr(at, close - at)};
            at = std::min(close + 1, pattern.size());
            return literal;
        }
        case '\\': return {0, pattern.substr(at++, 1)};
        case 'E':
        case 'e': return ReadExponent(start);
        case '#':
        case '0':
        case '.':
        case ',':
        case '%': return {c, pattern.substr(start, 1)};
        default:
            if (pattern.substr(start).starts_with("‰")) {
                at = start + 3;
                return {'m', pattern.substr(start, 3)};
            }
            return {0, pattern.substr(start, 1)};
        }
    }

private:
    // Reads E0, E+0 or E-0, with any number of zeros. Any other E is literal text.
    Token ReadExponent(size_t start) {
        size_t zeros = at;
        if (zeros < pattern.size() && (pattern[zeros] == '+' || pattern[zeros] == '-')) ++zeros;
        const size_t end = std::min(pattern.find_first_not_of('0', zeros), pattern.size());
        if (end <= zeros) return {0, pattern.substr(start, 1)};
        at = end;
        return {'E', pattern.substr(start, end - start)};
    }
};

// Returns a section of the pattern: 0 is for positive numbers, 1 for negative ones, 2 for zero. If that section is
// missing or empty, returns section 0.
std::string_view FindSection(std::string_view pattern, int section) {
    PatternReader reader{pattern};
    for (int i = 0; i < section; ++i) {
        while (!reader.IsAtEnd()) reader.Next();
        if (reader.at >= pattern.size()) return pattern;
        ++reader.at;
    }
    return reader.IsAtEnd() ? pattern : pattern.substr(reader.at);
}

// The layout of the digits in a section. `decimalAt`, `firstZero` and `afterLastZero` are counted in digits from the
// start of the section. PatternWriter counts places from the decimal point instead: 1 for units, 0 for tenths, and so
// on.
struct PatternLayout {
    int32_t digits = 0;
    int32_t decimalAt = -1;      // number of digits before the decimal point
    int32_t firstZero = INT_MAX; // digits from the first to the last 0 are always shown
    int32_t afterLastZero = 0;
    int32_t shift = 0; // power of ten: increased by percent signs, decreased by commas before the decimal point
    bool hasGroups = false;
    bool isScientific = false;
};

PatternLayout ReadLayout(std::string_view section) {
    PatternLayout layout;
    int32_t commasAt = -1, commas = 0;
    for (PatternReader reader{section}; !reader.IsAtEnd();) {
        switch (reader.Next().symbol) {
        case '0':
            layout.firstZero = std::min(layout.firstZero, layout.digits);
            layout.afterLastZero = layout.digits + 1;
            [[fallthrough]];
        case '#': ++layout.digits; break;
        case '.':
            if (layout.decimalAt < 0) layout.decimalAt = layout.digits;
            break;
        case ',':
            if (!layout.digits || layout.decimalAt >= 0) break;
            if (commasAt >= 0 && commasAt != layout.digits) layout.hasGroups = true;
            commas = commasAt == layout.digits ? commas + 1 : 1;
            commasAt = layout.digits;
            break;
        case '%': layout.shift += 2; break;
        case 'm': layout.shift += 3; break;
        case 'E': layout.isScientific = true; break;
        }
    }
    if (layout.decimalAt < 0) layout.decimalAt = layout.digits;
    if (commasAt == layout.decimalAt)
        layout.shift -= 3 * commas;
    else if (commasAt >= 0)
        layout.hasGroups = true;
    return layout;
}

class PatternWriter {
public:
    PatternWriter(std::string& out, const DecimalDigits& number, const PatternLayout& layout, const Culture& culture)
        : _out(out), _number(number), _layout(layout), _culture(culture),
          _place(layout.isScientific ? layout.decimalAt : std::max(number.scale, layout.decimalAt)),
          _surplus(layout.isScientific ? 0 : number.scale - layout.decimalAt),
          _firstShown(layout.firstZero < layout.decimalAt ? layout.decimalAt - layout.firstZero : 0),
          _lastShown(layout.afterLastZero > layout.decimalAt ? layout.decimalAt - layout.afterLastZero : 0) {}

    void Write(std::string_view section) {
        for (PatternReader reader{section}; !reader.IsAtEnd();) {
            const PatternReader::Token token = reader.Next();
            switch (token.symbol) {
            case '#':
            case '0':
                WriteSurplus();
                WritePlace();
                break;
            case '.':
                WriteSurplus();
                WritePoint();
                break;
            case ',': break;
            case 'E': WriteExponent(token.text); break;
            default: _out += token.text;
            }
        }
    }

private:
    // If the number has more digits than the pattern, writes all surplus digits at the first place of the pattern.
    void WriteSurplus() {
        for (; _surplus > 0; --_surplus) WriteDigit(_number.At(_next++));
    }

    void WritePlace() {
        if (_surplus < 0) { // the pattern has more digits than the number
            ++_surplus;
            if (_place <= _firstShown)
                WriteDigit('0');
            else
                --_place;
        } else if (_next < _number.count || _place > _lastShown)
            WriteDigit(_number.At(_next++));
        else
            --_place;
    }

    void WriteDigit(char digit) {
        _out += digit;
        if (_layout.hasGroups && _place > 1 && (_place - 1) % 3 == 0) _out += _culture.groupSeparator;
        --_place;
    }

    void WritePoint() {
        if (_place != 0 || _wrotePoint) return;
        if (_lastShown >= 0 && (_layout.decimalAt >= _layout.digits || _next >= _number.count)) return;
        _out += _culture.decimalSeparator;
        _wrotePoint = true;
    }

    void WriteExponent(std::string_view form) {
        const bool hasSign = form[1] != '0';
        const int32_t exponent = _number.count ? _number.scale - _layout.decimalAt : 0;
        Detail::AppendExponent(_out, exponent, form[0], form[1] == '+', form.size() - (hasSign ? 2 : 1));
    }

    std::string& _out;
    const DecimalDigits& _number;
    const PatternLayout& _layout;
    const Culture& _culture;
    int32_t _place;
    int32_t _surplus;
    int32_t _firstShown;
    int32_t _lastShown;
    int32_t _next = 0;
    bool _wrotePoint = false;
};

} // namespace

void Detail::AppendByPattern(std::string& out, DecimalDigits number, std::string_view pattern, const Culture& culture) {
    std::string_view section = FindSection(pattern, !number.count ? 2 : number.isNegative ? 1 : 0);
    PatternLayout layout = ReadLayout(section);
    if (number.count) {
        number.scale += layout.shift;
        number.RoundTo(layout.isScientific ? layout.digits : number.scale + layout.digits - layout.decimalAt);
        if (!number.count) { // rounded to zero: the section for zero applies
            section = FindSection(pattern, 2);
            layout = ReadLayout(section);
        }
    }
    const bool sectionHasSign = section.data() != pattern.data();
    if (number.isNegative && !sectionHasSign) out += '-';
    PatternWriter(out, number, layout, culture).Write(section);
}

} // namespace Qz
