#include "content/JsonHelpers.h"

#include "runtime/text/Parse.h"
#include "runtime/text/Scanner.h"
#include "runtime/text/Strings.h"
#include "runtime/text/TimeText.h"
#include "runtime/types/Members.h"

namespace Qz::DeferredSim::JsonHelpers {

using Core::Math::FixedPointNumber;

namespace {

template<class T> bool AssignIfPresent(const std::optional<T>& found, T& result) {
    if (found) result = *found;
    return found.has_value();
}

template<class T> bool ConvertInteger(const JsonValue& value, T& result) {
    if (const std::string* text = value.TryAs<std::string>()) return AssignIfPresent(TryParse<T>(*text), result);
    const int64_t* number = value.TryAs<int64_t>();
    if (!number || !std::in_range<T>(*number)) return false;
    result = static_cast<T>(*number);
    return true;
}

// Parses one number with its unit, such as "30m", and adds it to `sum`.
bool ReadAmount(Scanner& scanner, TimeSpan& sum) {
    const auto skipBlanks = [&] {
        while (!scanner.IsAtEnd() && IsBlank(scanner.Rest().substr(0, 1))) scanner.Take(1);
    };
    skipBlanks();
    const std::string_view all = scanner.Rest();
    scanner.Skip('-');
    scanner.TakeDigits();
    scanner.Skip('.');
    scanner.TakeDigits();
    const auto amount = TryParse<double>(all.substr(0, all.size() - scanner.Rest().size()));
    if (!amount) return false;
    skipBlanks();
    if (scanner.Rest().starts_with("ms")) {
        scanner.Take(2);
        sum += TimeSpan::FromMilliseconds(*amount);
    } else if (scanner.Skip('s')) {
        sum += TimeSpan::FromSeconds(*amount);
    } else if (scanner.Skip('m')) {
        sum += TimeSpan::FromMinutes(*amount);
    } else if (scanner.Skip('h')) {
        sum += TimeSpan::FromHours(*amount);
    } else if (scanner.Skip('d')) {
        sum += TimeSpan::FromDays(*amount);
    } else {
        return false;
    }
    skipBlanks();
    return true;
}

} // namespace

bool TryConvert(const JsonValue& value, std::string& result) {
    const std::string* text = value.TryAs<std::string>();
    if (text) result = *text;
    return text;
}
bool TryConvert(const JsonValue& value, bool& result) {
    if (const std::string* text = value.TryAs<std::string>()) return AssignIfPresent(TryParse<bool>(*text), result);
    const bool* boolean = value.TryAs<bool>();
    if (boolean) result = *boolean;
    return boolean;
}
bool TryConvert(const JsonValue& value, uint8_t& result) { return ConvertInteger(value, result); }
bool TryConvert(const JsonValue& value, int32_t& result) { return ConvertInteger(value, result); }
bool TryConvert(const JsonValue& value, uint32_t& result) { return ConvertInteger(value, result); }
bool TryConvert(const JsonValue& value, int64_t& result) { return ConvertInteger(value, result); }

bool TryConvert(const JsonValue& value, float& result) {
    switch (value.Kind()) {
    case JsonKind::Null: result = 0; return true;
    case JsonKind::Bool: result = value.As<bool>() ? 1 : 0; return true;
    case JsonKind::Integer: result = static_cast<float>(value.As<int64_t>()); return true;
    case JsonKind::Unsigned: result = static_cast<float>(value.As<uint64_t>()); return true;
    case JsonKind::Double: result = static_cast<float>(value.As<double>()); return true;
    case JsonKind::Text: return AssignIfPresent(TryParse<float>(value.As<std::string>()), result);
    default: return false;
    }
}

bool TryConvert(const JsonValue& value, FixedPointNumber& result) {
    FixedPointNumber read;
    bool isRead = false;
    if (const std::string* text = value.TryAs<std::string>()) {
        isRead = FixedPointNumber::TryParse(*text, read);
    } else if (const double* number = value.TryAs<double>()) {
        isRead = FixedPointNumber::TryCreate(*number, read);
    } else if (const int64_t* whole = value.TryAs<int64_t>()) {
        constexpr int64_t cLimit = int64_t{1} << 32;
        isRead = *whole >= -cLimit && *whole < cLimit && FixedPointNumber::TryCreate(static_cast<double>(*whole), read);
    }
    if (isRead) result = read;
    return isRead;
}

bool TryConvert(const JsonValue& value, TimeSpan& result) {
    if (float number; TryConvert(value, number)) {
        if (number != 0) return false; // only zero is valid without a unit
        result = TimeSpan();
        return true;
    }
    const std::string* text = value.TryAs<std::string>();
    if (!text || text->empty()) return false;
    TimeSpan sum;
    for (Scanner scanner(*text); !scanner.IsAtEnd();)
        if (!ReadAmount(scanner, sum)) return false;
    result = sum;
    return true;
}

bool TryConvert(const JsonValue& value, DateTime& result) {
    const std::string* text = value.TryAs<std::string>();
    return text &&
           AssignIfPresent(TryParse<DateTime>(*text + (text->find(':') == std::string::npos ? " 0:00 GMT" : " GMT")),
                           result);
}

bool TryConvertToEnum(const JsonValue& value, const Type& enumeration, int64_t& result) {
    const std::string* text = value.TryAs<std::string>();
    if (!text) return false;
    int64_t combined = 0;
    for (std::string_view part : Split(*text, ',')) {
        part = Trim(part);
        const auto named = std::ranges::find_if(enumeration.Enumerators(), [&](const Enumerator& enumerator) {
            return EqualsIgnoringCase(enumerator.name, part);
        });
        if (named != enumeration.Enumerators().end())
            combined |= named->value;
        else if (const auto number = TryParse<int64_t>(part))
            combined |= *number;
        else
            return false;
    }
    result = combined;
    return true;
}

} // namespace Qz::DeferredSim::JsonHelpers
