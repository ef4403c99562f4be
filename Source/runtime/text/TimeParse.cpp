#include "runtime/Exception.h"
#include "runtime/numbers/Checked.h"
#include "runtime/text/Scanner.h"
#include "runtime/text/Strings.h"
#include "runtime/text/TimeText.h"

namespace Qz {

namespace {

bool IsLetter(char c) { return (c | 0x20) >= 'a' && (c | 0x20) <= 'z'; }
bool IsDigit(char c) { return c >= '0' && c <= '9'; }

bool IsValid(const CalendarTime& t) {
    return t.year >= 1 && t.year <= 9999 && t.month >= 1 && t.month <= 12 && t.day >= 1 &&
           t.day <= DaysInMonth(t.year, t.month) && t.hour >= 0 && t.hour < 24 && t.minute >= 0 && t.minute < 60 &&
           t.second >= 0 && t.second < 60;
}

// Reads the digits after the decimal point of the seconds. Returns the fraction in ticks: "5" is half a second, or
// 5'000'000 ticks.
std::optional<int32_t> ReadFraction(Scanner& scanner) {
    constexpr size_t cDigits = 7;
    std::string digits(scanner.TakeDigits().substr(0, cDigits));
    if (digits.empty()) return {};
    digits.resize(cDigits, '0');
    return Scanner(digits).TakeNumber();
}

// Returns the number (from 1) of the first name that begins with `word`, or 0 if there is none. `word` must have at
// least three letters.
int32_t FindName(std::string_view word, const auto& names) {
    for (size_t i = 0; i < names.size(); ++i)
        if (word.size() >= 3 && StartsWithIgnoringCase(names[i], word)) return static_cast<int32_t>(i + 1);
    return 0;
}

class DateTimeReader {
public:
    explicit DateTimeReader(std::string_view text) : _scanner(text) {}

    std::optional<DateTime> Read() {
        while (!_scanner.IsAtEnd())
            if (!ReadPiece()) return {};
        if (!AssignDate() || !IsValid(_time)) return {};
        if (!_offset) return DateTime(_time);
        const int64_t ticks = DateTime(_time).Ticks() - *_offset * TimeSpan::cTicksPerMinute;
        if (ticks < 0 || ticks > DateTime::cMaxTicks) return {};
        return DateTime(ticks, DateTimeKind::Utc);
    }

private:
    bool ReadPiece() {
        const char c = _scanner.Peek();
        if (IsDigit(c)) return ReadNumber();
        if (IsLetter(c)) return ReadWord();
        _scanner.Take(1);
        if (_hasTime && (c == '+' || c == '-')) return ReadOffset(c == '-' ? -1 : 1);
        return std::string_view(" ,/-.").find(c) != std::string_view::npos;
    }

    bool ReadNumber() {
        const std::string_view digits = _scanner.TakeDigits();
        const std::optional<int32_t> number = Scanner(digits).TakeNumber(4);
        if (!number) return false;
        if (_scanner.Peek() == ':') return !_hasTime && ReadTime(*number);
        if (_dateCount == 3) return false;
        _dateNumbers[_dateCount] = *number;
        if (digits.size() > 2) _yearAt = _dateCount;
        ++_dateCount;
        return true;
    }

    bool ReadTime(int32_t hour) {
        _hasTime = true;
        _time.hour = hour;
        _scanner.Take(1);
        _time.minute = _scanner.TakeNumber(2).value_or(-1);
        if (!_scanner.Skip(':')) return true;
        _time.second = _scanner.TakeNumber(2).value_or(-1);
        if (!_scanner.Skip('.')) return true;
        const std::optional<int32_t> fraction = ReadFraction(_scanner);
        _time.ticks = fraction.value_or(0);
        return fraction.has_value();
    }

    bool ReadOffset(int32_t sign) {
        const std::optional<int32_t> hours = _scanner.TakeNumber(2);
        if (!hours || _offset) return false;
        const int32_t minutes = _scanner.Skip(':') ? _scanner.TakeNumber(2).value_or(60) : 0;
        _offset = sign * (*hours * 60 + minutes);
        return *hours <= 14 && minutes < 60;
    }

    bool ReadWord() {
        const std::string_view rest = _scanner.Rest();
        const std::string_view word =
            _scanner.Take(static_cast<size_t>(std::find_if_not(rest.begin(), rest.end(), IsLetter) - rest.begin()));
        const bool isMorning = EqualsIgnoringCase(word, "AM");
        if (isMorning || EqualsIgnoringCase(word, "PM")) {
            if (!_hasTime || _time.hour < 1 || _time.hour > 12) return false;
            _time.hour = _time.hour % 12 + (isMorning ? 0 : 12);
            return true;
        }
        if (word == "Z" || EqualsIgnoringCase(word, "GMT") || EqualsIgnoringCase(word, "UTC")) {
            if (_offset.value_or(0) != 0) return false; // "+02:00 GMT" contradicts itself
            _offset = 0;
            return _hasTime;
        }
        if (word == "T") return _dateCount == 3 && !_hasTime;
        if (const int32_t month = FindName(word, InvariantCulture().months)) {
            const bool isFirst = !_namedMonth;
            _namedMonth = month;
            return isFirst;
        }
        return FindName(word, InvariantCulture().days) != 0;
    }

    // Assigns the numbers of the date to year, month and day. The year is the number with more than two digits, or else
    // the last number.
    bool AssignDate() {
        const size_t expected = _namedMonth ? 2 : 3;
        if (_dateCount != expected) return false;
        const size_t yearAt = _yearAt.value_or(expected - 1);
        if (yearAt != 0 && yearAt != expected - 1) return false;
        const size_t firstOther = yearAt == 0 ? 1 : 0;
        _time.year = _dateNumbers[yearAt];
        if (!_yearAt) _time.year += _time.year < 30 ? 2000 : 1900;
        _time.month = _namedMonth ? _namedMonth : _dateNumbers[firstOther];
        _time.day = _dateNumbers[_namedMonth ? firstOther : firstOther + 1];
        return true;
    }

    Scanner _scanner;
    CalendarTime _time;
    bool _hasTime = false;
    std::array<int32_t, 3> _dateNumbers{};
    size_t _dateCount = 0;
    std::optional<size_t> _yearAt;
    int32_t _namedMonth = 0;        // 1 to 12; 0 if the text contains no month name
    std::optional<int32_t> _offset; // minutes ahead of UTC
};

enum class SpanOutcome { Read, Malformed, OutOfRange };

SpanOutcome ReadSpan(std::string_view text, TimeSpan& span) {
    Scanner scanner(Trim(text));
    const bool isNegative = scanner.Skip('-');
    std::optional<int32_t> days, hours, minutes, seconds = 0, ticks = 0;
    hours = scanner.TakeNumber();
    if (scanner.IsAtEnd()) {
        days = std::exchange(hours, 0);
        minutes = 0;
    } else {
        days = scanner.Skip('.') ? std::exchange(hours, scanner.TakeNumber()) : 0;
        if (!scanner.Skip(':')) return SpanOutcome::Malformed;
        minutes = scanner.TakeNumber();
        if (scanner.Skip(':')) seconds = scanner.TakeNumber();
        if (scanner.Skip('.')) ticks = ReadFraction(scanner);
    }
    if (!days || !hours || !minutes || !seconds || !ticks || !scanner.IsAtEnd()) return SpanOutcome::Malformed;
    if (*hours > 23 || *minutes > 59 || *seconds > 59) return SpanOutcome::OutOfRange;
    const Int128 length = Int128{*days} * TimeSpan::cTicksPerDay + *hours * TimeSpan::cTicksPerHour +
                          *minutes * TimeSpan::cTicksPerMinute + *seconds * TimeSpan::cTicksPerSecond + *ticks;
    const Int128 total = isNegative ? -length : length;
    span.ticks = static_cast<int64_t>(total);
    return span.ticks == total ? SpanOutcome::Read : SpanOutcome::OutOfRange;
}

} // namespace

template<> std::optional<DateTime> TryParse<DateTime>(std::string_view text) {
    return DateTimeReader(Trim(text)).Read();
}

template<> DateTime Parse<DateTime>(std::string_view text) {
    if (const std::optional<DateTime> time = TryParse<DateTime>(text)) return *time;
    throw FormatException("String was not recognized as a valid DateTime.");
}

template<> std::optional<TimeSpan> TryParse<TimeSpan>(std::string_view text) {
    TimeSpan span;
    return ReadSpan(text, span) == SpanOutcome::Read ? std::optional(span) : std::nullopt;
}

template<> TimeSpan Parse<TimeSpan>(std::string_view text) {
    TimeSpan span;
    switch (ReadSpan(text, span)) {
    case SpanOutcome::Read: return span;
    case SpanOutcome::OutOfRange:
        throw OverflowException(
            "The TimeSpan could not be parsed because at least one of the numeric components is out of "
            "range or contains too many digits.");
    case SpanOutcome::Malformed: break;
    }
    throw FormatException("String was not recognized as a valid TimeSpan.");
}

DateTime ParseExact(std::string_view text, std::string_view pattern) {
    CalendarTime time;
    Scanner input(text);
    bool matches = true;
    const auto readInto = [&](int32_t& field, size_t digits) {
        Scanner part(input.Take(digits));
        const std::optional<int32_t> number = part.TakeNumber(digits);
        matches = matches && number && part.IsAtEnd();
        field = number.value_or(0);
    };
    for (Scanner patternScanner(pattern); !patternScanner.IsAtEnd();) {
        const char letter = patternScanner.Peek();
        const size_t count = std::min(patternScanner.Rest().find_first_not_of(letter), patternScanner.Rest().size());
        const std::string_view literal = patternScanner.Take(count);
        switch (letter) {
        case 'y': readInto(time.year, count); break;
        case 'M': readInto(time.month, count); break;
        case 'd': readInto(time.day, count); break;
        case 'H': readInto(time.hour, count); break;
        case 'm': readInto(time.minute, count); break;
        case 's': readInto(time.second, count); break;
        case 'f': {
            Scanner digits(input.Take(count));
            matches = matches && digits.Rest().size() == count;
            time.ticks = ReadFraction(digits).value_or(-1);
            matches = matches && digits.IsAtEnd();
            break;
        }
        default: matches = matches && input.Take(count) == literal;
        }
    }
    if (!matches || !input.IsAtEnd() || !IsValid(time) || time.ticks < 0)
        throw FormatException("String was not recognized as a valid DateTime.");
    return DateTime(time, pattern.find('Z') == pattern.npos ? DateTimeKind::Unspecified : DateTimeKind::Utc);
}

} // namespace Qz
