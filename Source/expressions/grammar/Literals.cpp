#include "expressions/grammar/Literals.h"

#include "core/numbers/FixedPointNumber.h"
#include "expressions/nodes/LiteralExpression.h"
#include "runtime/text/Parse.h"
#include "runtime/text/Scanner.h"
#include "runtime/time/DateTime.h"

namespace Brackwen::Sim::QzExpressCompiler {

using namespace Qz;
using namespace Qz::Express;
using Core::Math::FixedPointNumber;

namespace {

template<class T> Ref<Expression> Literal(T value) { return New<LiteralExpression<T>>(std::move(value)); }

Ref<Expression> MakeFixedPoint(Diagnostics& diagnostics, const std::string& text) {
    FixedPointNumber number;
    if (!FixedPointNumber::TryParse(text, number))
        diagnostics.LogError("Cannot convert '{0}' to FixedPointNumber", text);
    return Literal(number);
}

// Divides a number by 100, for percentages: "12.5" becomes ".125". Moving the decimal point avoids rounding errors.
std::string Hundredth(std::string_view text) {
    const std::string_view sign = text.substr(0, text.find_first_of("0123456789"));
    text.remove_prefix(sign.size());
    const size_t point = std::min(text.find('.'), text.size());
    std::string whole(text.substr(0, point));
    if (whole.size() < 2) whole.insert(0, 2 - whole.size(), '0');
    const std::string_view fraction = text.substr(std::min(point + 1, text.size()));
    return std::string(sign) + whole.substr(0, whole.size() - 2) + "." + whole.substr(whole.size() - 2) +
           std::string(fraction);
}

struct SpanUnit {
    std::string_view suffix;
    TimeSpan (*make)(double);
};
constexpr SpanUnit cSpanUnits[] = {
    {"ms", &TimeSpan::FromMilliseconds}, {"s", &TimeSpan::FromSeconds}, {"m", &TimeSpan::FromMinutes},
    {"h", &TimeSpan::FromHours},         {"d", &TimeSpan::FromDays},
};

} // namespace

Ref<Expression> MakeNumber(Diagnostics& diagnostics, std::string_view text) {
    const size_t end = text.find_last_of("0123456789") + 1;
    const std::string_view suffix = text.substr(end);
    text = text.substr(0, end);
    if (suffix == "%") return MakeFixedPoint(diagnostics, Hundredth(text));
    if (suffix == "l") return Literal(Parse<int64_t>(text));
    if (suffix == "f") return Literal(Parse<float>(text));
    if (suffix == "ff") return Literal(Parse<double>(text));
    for (const SpanUnit& unit : cSpanUnits)
        if (suffix == unit.suffix) return Literal(unit.make(Parse<double>(text)));
    if (text.find('.') != std::string_view::npos) return MakeFixedPoint(diagnostics, std::string(text));
    return Literal(Parse<int32_t>(text));
}

Ref<Expression> MakeDateTime(Diagnostics& diagnostics, std::string_view text) {
    Scanner scanner(text);
    const auto next = [&] {
        const int32_t number = *scanner.TakeNumber();
        if (scanner.Peek() != 'a' && scanner.Peek() != 'A') scanner.Take(1); // the separator
        return number;
    };
    CalendarTime time;
    time.month = next();
    time.day = next();
    const size_t yearLength = std::min(scanner.Rest().find(' '), scanner.Rest().size());
    time.year = next();
    if (yearLength == 2) time.year += time.year < 50 ? 2000 : 1900;
    if (!scanner.IsAtEnd()) {
        time.hour = next();
        time.minute = next();
        if (!scanner.IsAtEnd() && scanner.Peek() >= '0' && scanner.Peek() <= '9') time.second = next();
    }
    bool isValid = true;
    if (!scanner.IsAtEnd()) { // am or pm
        isValid = time.hour >= 1 && time.hour <= 12;
        time.hour = time.hour % 12 + (scanner.Peek() == 'p' || scanner.Peek() == 'P' ? 12 : 0);
    }
    try {
        if (isValid) return Literal(DateTime(time, DateTimeKind::Utc));
    } catch (const ArgumentOutOfRangeException&) {
    }
    diagnostics.LogError("Invalid date format: {0}", text);
    return Literal(DateTime());
}

Ref<Expression> MakeTimeSpan(Diagnostics& diagnostics, std::string_view duration) {
    // The parts are days, hours, minutes and seconds. Only the seconds are required.
    constexpr int64_t cTicks[] = {TimeSpan::cTicksPerDay, TimeSpan::cTicksPerHour, TimeSpan::cTicksPerMinute};
    constexpr int32_t cLimits[] = {10'000'000, 23, 59};
    const size_t lastColon = duration.rfind(':');
    const std::optional<double> seconds = TryParse<double>(duration.substr(lastColon + 1));
    bool isValid = seconds && *seconds < 60;
    TimeSpan span = isValid ? TimeSpan{static_cast<int64_t>(*seconds * TimeSpan::cTicksPerSecond + 0.5)} : TimeSpan();
    std::string_view rest = duration.substr(0, lastColon);
    for (size_t part = 3; part-- > 0 && !rest.empty();) {
        const size_t colon = rest.rfind(':');
        const std::string_view digits = rest.substr(colon + 1);
        const std::optional<int32_t> number = digits.empty() ? 0 : Scanner(digits).TakeNumber();
        isValid = isValid && number && *number <= cLimits[part];
        if (isValid) span += TimeSpan{*number * cTicks[part]};
        rest = rest.substr(0, colon == std::string_view::npos ? 0 : colon);
    }
    if (isValid) return Literal(span);
    diagnostics.LogError("Invalid duration format: {0}", duration);
    return Literal(TimeSpan());
}

template<class... T> static Ref<Expression> MakeOneOf(const ValueView& value, const Type& type) {
    Ref<Expression> literal;
    ((&type == &TypeOf<T>() ? void(literal = Literal(value.As<T>())) : void()), ...);
    return literal;
}

Ref<Expression> MakeInteger(Diagnostics& diagnostics, const ValueView& value, const Type& type) {
    Ref<Expression> literal =
        MakeOneOf<int8_t, uint8_t, int16_t, uint16_t, int32_t, uint32_t, int64_t, uint64_t>(value, type);
    if (!literal)
        diagnostics.LogError(
            "Can't map enum to its underlying type: {0}. Either add this as a known type of change the "
            "underlying type to a more common one.",
            type.Name());
    return literal;
}

} // namespace Brackwen::Sim::QzExpressCompiler
