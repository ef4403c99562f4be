#include "runtime/text/TimeText.h"

#include "runtime/Exception.h"
#include "runtime/text/Scanner.h"

#include <cstdlib>

namespace Qz {

namespace {

struct StandardForm {
    char letter;
    std::string_view Culture::*first;
    std::string_view Culture::*second = nullptr; // follows `first` after a space
};

constexpr StandardForm cStandardForms[] = {
    {'d', &Culture::shortDate},
    {'D', &Culture::longDate},
    {'t', &Culture::shortTime},
    {'T', &Culture::longTime},
    {'f', &Culture::longDate, &Culture::shortTime},
    {'F', &Culture::longDate, &Culture::longTime},
    {'g', &Culture::shortDate, &Culture::shortTime},
    {'G', &Culture::shortDate, &Culture::longTime},
    {'m', &Culture::monthDay},
    {'M', &Culture::monthDay},
    {'y', &Culture::yearMonth},
    {'Y', &Culture::yearMonth},
};

constexpr struct {
    std::string_view letters;
    std::string_view pattern;
} cFixedForms[] = {
    {"oO", "yyyy'-'MM'-'dd'T'HH':'mm':'ss.fffffffK"},
    {"s", "yyyy'-'MM'-'dd'T'HH':'mm':'ss"},
    {"u", "yyyy'-'MM'-'dd HH':'mm':'ss'Z'"},
    {"rR", "ddd, dd MMM yyyy HH':'mm':'ss 'GMT'"},
};

void AppendPadded(std::string& out, int64_t number, size_t minDigits) {
    const std::string digits = std::to_string(number);
    if (digits.size() < minDigits) out.append(minDigits - digits.size(), '0');
    out += digits;
}

// Appends the first `digits` of the seven decimals of the seconds. `trims` removes trailing zeros, and also the decimal
// point if no digit remains.
void AppendFraction(std::string& out, int32_t ticks, size_t digits, bool trims) {
    if (digits > 7) throw FormatException();
    std::string fraction;
    AppendPadded(fraction, ticks, 7);
    fraction.resize(digits);
    if (trims) fraction.resize(fraction.find_last_not_of('0') + 1);
    if (fraction.empty() && out.ends_with('.')) out.pop_back();
    out += fraction;
}

struct PatternPiece {
    char letter;           // 0: literal text
    size_t count;          // how often the letter is repeated
    std::string_view text; // without quotes or backslash
};

PatternPiece NextPiece(Scanner& scanner) {
    const char c = scanner.Peek();
    if (c == '\'' || c == '"') {
        scanner.Take(1);
        const std::string_view literal = scanner.Take(scanner.Rest().find(c));
        if (!scanner.Skip(c)) throw FormatException();
        return {0, 0, literal};
    }
    if (c == '\\') {
        scanner.Take(1);
        return {0, 0, scanner.Take(1)};
    }
    if (c == '%') { // "%d" is a pattern, while "d" alone is a standard form
        scanner.Take(1);
        return {0, 0, {}};
    }
    const bool isLetter = (c | 0x20) >= 'a' && (c | 0x20) <= 'z';
    const size_t length = isLetter ? std::min(scanner.Rest().find_first_not_of(c), scanner.Rest().size()) : 1;
    return {c, length, scanner.Take(length)};
}

void AppendOffset(std::string& out, DateTime time, size_t count) {
    const int64_t minutes = (time - time.ToUniversalTime()).ticks / TimeSpan::cTicksPerMinute;
    out += minutes < 0 ? '-' : '+';
    AppendPadded(out, std::abs(minutes) / 60, std::min<size_t>(count, 2));
    if (count < 3) return;
    out += ':';
    AppendPadded(out, std::abs(minutes) % 60, 2);
}

void AppendName(std::string& out, int32_t number, size_t count, size_t index, const auto& names,
                const auto& shortNames) {
    if (count < 3)
        AppendPadded(out, number, count);
    else
        out += count == 3 ? shortNames[index] : names[index];
}

void AppendPattern(std::string& out, DateTime time, std::string_view pattern, const Culture& culture) {
    const CalendarTime t = time.Calendar();
    for (Scanner scanner(pattern); !scanner.IsAtEnd();) {
        const PatternPiece piece = NextPiece(scanner);
        const size_t twoAtMost = std::min<size_t>(piece.count, 2);
        switch (piece.letter) {
        case 'd':
            AppendName(out, t.day, piece.count, static_cast<size_t>(time.DayOfWeek()), culture.days, culture.shortDays);
            break;
        case 'M':
            AppendName(out, t.month, piece.count, static_cast<size_t>(t.month - 1), culture.months,
                       culture.shortMonths);
            break;
        case 'y': AppendPadded(out, piece.count < 3 ? t.year % 100 : t.year, piece.count); break;
        case 'h': AppendPadded(out, t.hour % 12 ? t.hour % 12 : 12, twoAtMost); break;
        case 'H': AppendPadded(out, t.hour, twoAtMost); break;
        case 'm': AppendPadded(out, t.minute, twoAtMost); break;
        case 's': AppendPadded(out, t.second, twoAtMost); break;
        case 'f':
        case 'F': AppendFraction(out, t.ticks, piece.count, piece.letter == 'F'); break;
        case 't': out += std::string_view(t.hour < 12 ? "AM" : "PM").substr(0, twoAtMost); break;
        case 'z': AppendOffset(out, time, piece.count); break;
        case 'K':
            if (time.Kind() == DateTimeKind::Utc)
                out += 'Z';
            else if (time.Kind() == DateTimeKind::Local)
                AppendOffset(out, time, 3);
            break;
        case '/': out += culture.dateSeparator; break;
        default: out += piece.text;
        }
    }
}

struct SpanParts {
    uint64_t ticks; // without the sign
    uint64_t Count(int64_t unit) const { return ticks / static_cast<uint64_t>(unit); }
    int32_t Fraction() const { return static_cast<int32_t>(ticks % TimeSpan::cTicksPerSecond); }
};

void AppendPattern(std::string& out, SpanParts span, std::string_view pattern) {
    for (Scanner scanner(pattern); !scanner.IsAtEnd();) {
        const PatternPiece piece = NextPiece(scanner);
        switch (piece.letter) {
        case 'd': AppendPadded(out, static_cast<int64_t>(span.Count(TimeSpan::cTicksPerDay)), piece.count); break;
        case 'h': AppendPadded(out, static_cast<int64_t>(span.Count(TimeSpan::cTicksPerHour) % 24), piece.count); break;
        case 'm':
            AppendPadded(out, static_cast<int64_t>(span.Count(TimeSpan::cTicksPerMinute) % 60), piece.count);
            break;
        case 's':
            AppendPadded(out, static_cast<int64_t>(span.Count(TimeSpan::cTicksPerSecond) % 60), piece.count);
            break;
        case 'f':
        case 'F': AppendFraction(out, span.Fraction(), piece.count, piece.letter == 'F'); break;
        case 0: out += piece.text; break;
        default: throw FormatException(); // a span's literal text must be in quotes
        }
    }
}

} // namespace

void Detail::AppendValue(std::string& out, const DateTime& time, std::string_view style, const Culture& culture) {
    if (style.size() > 1) return AppendPattern(out, time, style, culture);
    const char letter = style.empty() ? 'G' : style[0];
    for (const StandardForm& form : cStandardForms) {
        if (form.letter != letter) continue;
        AppendPattern(out, time, culture.*form.first, culture);
        if (form.second) AppendPattern(out += ' ', time, culture.*form.second, culture);
        return;
    }
    for (const auto& form : cFixedForms)
        if (form.letters.find(letter) != form.letters.npos)
            return AppendPattern(out, time, form.pattern, InvariantCulture());
    throw FormatException();
}

void Detail::AppendValue(std::string& out, const TimeSpan& span, std::string_view style, const Culture& culture) {
    const uint64_t bits = static_cast<uint64_t>(span.ticks);
    const SpanParts parts{span.ticks < 0 ? 0 - bits : bits};
    if (style.size() > 1) return AppendPattern(out, parts, style);
    const char letter = style.empty() ? 'c' : style[0];
    const bool hasDays = parts.Count(TimeSpan::cTicksPerDay) > 0, hasFraction = parts.Fraction() > 0;
    if (span.ticks < 0) out += '-';
    switch (letter) {
    case 'c':
    case 't':
    case 'T':
        if (hasDays) AppendPattern(out, parts, "d'.'");
        AppendPattern(out, parts, "hh':'mm':'ss");
        if (hasFraction) AppendPattern(out, parts, "'.'fffffff");
        return;
    case 'g':
        if (hasDays) AppendPattern(out, parts, "d':'");
        AppendPattern(out, parts, "h':'mm':'ss");
        if (hasFraction) AppendPattern(out += culture.decimalSeparator, parts, "FFFFFFF");
        return;
    case 'G':
        AppendPattern(out, parts, "d':'hh':'mm':'ss");
        AppendPattern(out += culture.decimalSeparator, parts, "fffffff");
        return;
    default: throw FormatException();
    }
}

} // namespace Qz
