#include "expressions/grammar/Tokens.h"

#include "runtime/text/Format.h"
#include "runtime/text/Scanner.h"
#include "runtime/text/Strings.h"
#include "runtime/text/Utf.h"

#include <charconv>

namespace Brackwen::Sim::QzExpressCompiler {

using namespace Qz;

namespace {

bool IsDigit(char c) { return c >= '0' && c <= '9'; }
// Every non-ASCII character counts as a letter, because operators are ASCII.
bool IsLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_' || (c & 0x80); }

size_t LengthOfWord(std::string_view text) {
    size_t length = 0;
    while (length < text.size() && (IsLetter(text[length]) || (length > 0 && IsDigit(text[length])))) ++length;
    return length;
}

// The LengthOf functions return the length of the token at the start of the text, or 0 if there is no such token.

size_t LengthOfNumber(std::string_view text) {
    Scanner scanner(text);
    if (!scanner.Skip('-')) scanner.Skip('+');
    if (scanner.TakeDigits().empty()) return 0;
    if (scanner.Peek() == '.' && scanner.Rest().size() > 1 && IsDigit(scanner.Rest()[1])) {
        scanner.Take(1);
        scanner.TakeDigits();
    }
    constexpr std::string_view cSuffixes[] = {"%", "ms", "ff", "s", "m", "h", "d", "l", "f"};
    for (std::string_view suffix : cSuffixes)
        if (scanner.Rest().starts_with(suffix)) {
            scanner.Take(suffix.size());
            break;
        }
    return text.size() - scanner.Rest().size();
}

// Matches ":30", "1:30", "2:01:30.5" or "1:2:3:4".
size_t LengthOfTimeSpan(std::string_view text) {
    Scanner scanner(text);
    const bool beginsWithColon = scanner.TakeDigits().empty();
    int32_t colons = 0;
    while (colons < 3 && scanner.Rest().size() > 1 && scanner.Peek() == ':' && IsDigit(scanner.Rest()[1])) {
        scanner.Take(1);
        scanner.TakeDigits();
        ++colons;
    }
    if (colons == 0 || (beginsWithColon && colons == 2)) return 0;
    if (scanner.Peek() == '.' && scanner.Rest().size() > 1 && IsDigit(scanner.Rest()[1])) {
        scanner.Take(1);
        scanner.TakeDigits();
    }
    return text.size() - scanner.Rest().size();
}

// Returns the length of the pattern if the start of the text matches it, otherwise 0. In the pattern, "0" matches any
// digit, and "am" matches "am" or "pm".
size_t LengthOfPattern(std::string_view text, std::string_view pattern) {
    if (text.size() < pattern.size()) return 0;
    for (size_t i = 0; i < pattern.size(); ++i) {
        const char found = text[i];
        const bool fits = pattern[i] == '0'   ? IsDigit(found)
                          : pattern[i] == 'a' ? std::string_view("aApP").find(found) != std::string_view::npos
                          : pattern[i] == 'm' ? found == 'm' || found == 'M'
                                              : found == pattern[i];
        if (!fits) return 0;
    }
    return pattern.size();
}

size_t LengthOfAny(std::string_view text, std::initializer_list<std::string_view> patterns) {
    for (std::string_view pattern : patterns)
        if (const size_t length = LengthOfPattern(text, pattern)) return length;
    return 0;
}

// Matches month/day/year, optionally followed by a time.
size_t LengthOfDate(std::string_view text) {
    const size_t month = LengthOfAny(text, {"00/", "0/"});
    const size_t day = month ? LengthOfAny(text.substr(month), {"00/", "0/"}) : 0;
    const size_t year = day ? LengthOfAny(text.substr(month + day), {"0000", "00"}) : 0;
    const size_t date = month + day + year;
    return year ? date + LengthOfAny(text.substr(date), {" 00:00:00 am", " 00:00 am", " 00:00:00", " 00:00"}) : 0;
}

size_t LengthOfColor(std::string_view text) {
    if (!text.starts_with('#')) return 0;
    size_t digits = 0;
    while (digits < 8 && digits + 1 < text.size() && std::isxdigit(static_cast<unsigned char>(text[digits + 1])))
        ++digits;
    return digits < 2 ? 0 : 1 + digits / 2 * 2;
}

} // namespace

void Tokens::SkipBlanks() noexcept {
    while (_at < _source.size() && std::string_view(" \t\r\n\v\f").find(_source[_at]) != std::string_view::npos) ++_at;
}

std::string_view Tokens::Advance(size_t length) noexcept {
    const std::string_view taken = _source.substr(_at, length);
    _at += taken.size();
    SkipBlanks();
    return taken;
}

bool Tokens::Take(std::string_view symbol) {
    if (!IsNext(symbol)) return false;
    Advance(symbol.size());
    return true;
}

void Tokens::Require(std::string_view symbol) {
    if (!Take(symbol)) Fail(Format("expected '{0}'", symbol));
}

bool Tokens::TakeNullConditional() {
    if (!IsNext("?") || IsNext("??")) return false;
    const std::string_view after = Rest().substr(1);
    // If there is a space between "?" and "[", the "[" begins an array: "a ? [b] : c".
    if (!after.starts_with('[') && !Trim(after).starts_with('.')) return false;
    Advance(1);
    return true;
}

std::string Tokens::TakeName() {
    const bool isVerbatim = IsNext("@");
    const size_t length = LengthOfWord(Rest().substr(isVerbatim));
    if (length == 0) return {};
    return std::string(Advance(length + isVerbatim).substr(isVerbatim));
}

std::optional<Tokens::Literal> Tokens::TakeLiteral() {
    const std::string_view rest = Rest();
    if (rest.starts_with('\'') || rest.starts_with('^')) return TakeString(rest[0]);
    if (const size_t length = LengthOfDate(rest)) return Literal{SyntaxKind::DateTime, std::string(Advance(length))};
    if (const size_t length = LengthOfColor(rest)) return Literal{SyntaxKind::Color, std::string(Advance(length))};

    const size_t number = LengthOfNumber(rest), span = LengthOfTimeSpan(rest);
    if (const size_t length = std::max(number, span)) {
        if (length < rest.size() && (IsLetter(rest[length]) || IsDigit(rest[length])))
            Fail(Format("'{0}' isn't a number", rest.substr(0, length + LengthOfWord(rest.substr(length)))));
        return Literal{span > number ? SyntaxKind::TimeSpan : SyntaxKind::Number, std::string(Advance(length))};
    }
    for (const auto& [start, kind] : {std::pair("@p{", SyntaxKind::ProtoLiteral), {"@e{", SyntaxKind::EnumLiteral}}) {
        if (!rest.starts_with(start)) continue;
        const size_t end = rest.find('}');
        if (end == std::string_view::npos || IsBlank(rest.substr(3, end - 3))) Fail("expected a name and '}'");
        return Literal{kind, std::string(Trim(Advance(end + 1).substr(3, end - 3)))};
    }
    const std::string_view word = rest.substr(0, LengthOfWord(rest));
    for (const auto& [keyword, kind] :
         {std::pair("null", SyntaxKind::Null), {"true", SyntaxKind::True}, {"false", SyntaxKind::False}})
        if (word == keyword) return Literal{kind, std::string(Advance(word.size()))};
    return std::nullopt;
}

Tokens::Literal Tokens::TakeString(char quote) {
    std::string text;
    for (++_at; !IsNext(std::string_view(&quote, 1));) {
        if (IsAtEnd() || _source[_at] == '\n' || _source[_at] == '\r')
            Fail(Format("the text lacks its closing {0}", quote));
        const char c = _source[_at++];
        if (c != '\\')
            text += c;
        else
            AppendUtf8(text, TakeEscape());
    }
    Advance(1);
    return {quote == '^' ? SyntaxKind::LocString : SyntaxKind::String, std::move(text)};
}

char32_t Tokens::TakeEscape() {
    if (IsAtEnd()) Fail("expected a character after '\\'");
    const char c = _source[_at++];
    constexpr std::string_view cLetters = "abtnvfr";
    constexpr std::string_view cControls = "\a\b\t\n\v\f\r";
    if (const size_t letter = cLetters.find(c); letter != std::string_view::npos)
        return static_cast<char32_t>(cControls[letter]);
    if (std::string_view("\"'^\\ \n\r").find(c) != std::string_view::npos) return static_cast<char32_t>(c);
    if (c == 'x') return TakeCharacterCode(4, 16);
    if (c >= '0' && c <= '7') {
        --_at;
        return TakeCharacterCode(3, 8);
    }
    if (c != 'u') {
        --_at;
        Fail(Format("there is no escape '\\{0}'", c));
    }
    const char32_t unit = TakeCharacterCode(4, 16);
    if (unit < 0xD800 || unit > 0xDBFF || !IsNext("\\u")) return unit;
    _at += 2; // the second half of a surrogate pair
    const char32_t low = TakeCharacterCode(4, 16);
    return low >= 0xDC00 && low <= 0xDFFF ? 0x10000 + ((unit - 0xD800) << 10) + (low - 0xDC00) : cReplacementCharacter;
}

char32_t Tokens::TakeCharacterCode(size_t maxDigits, int32_t base) {
    uint32_t code = 0;
    const char* start = _source.data() + _at;
    const auto [end, problem] = std::from_chars(start, start + std::min(maxDigits, Rest().size()), code, base);
    if (problem != std::errc()) Fail("expected the number of a character");
    _at += static_cast<size_t>(end - start);
    return code;
}

void Tokens::Fail(std::string_view problem) const {
    const std::string_view before = _source.substr(0, _at);
    const size_t line = static_cast<size_t>(std::ranges::count(before, '\n')) + 1;
    const int32_t column = CountUtf16(before.substr(before.rfind('\n') + 1)) + 1;
    const std::string_view found = Rest().substr(0, std::max<size_t>(1, LengthOfWord(Rest())));
    const std::string where = IsAtEnd() ? "at the end" : Format("at '{0}'", found);
    throw FormatException(line == 1 ? Format("Column {0}, {1}: {2}.", column, where, problem)
                                    : Format("Line {0}, column {1}, {2}: {3}.", line, column, where, problem));
}

} // namespace Brackwen::Sim::QzExpressCompiler
