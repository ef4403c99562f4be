#include "runtime/text/Parse.h"

#include "runtime/Exception.h"
#include "runtime/numbers/Checked.h"
#include "runtime/text/ReadFloat.h"
#include "runtime/text/Scanner.h"
#include "runtime/text/Strings.h"

#include <charconv>

namespace Qz {

namespace {

enum class Outcome { Read, Malformed, OutOfRange };

template<class T> constexpr const char* cName = nullptr;
template<Integer T> constexpr const char* cName<T> = NameInMessages<T>();
template<> constexpr const char* cName<float> = "a Single";
template<> constexpr const char* cName<double> = "a Double";

template<Integer T> Outcome Read(std::string_view text, T& value) {
    const bool isNegative = text.starts_with('-');
    if (isNegative || text.starts_with('+')) text.remove_prefix(1);
    if (text.empty() || text.find_first_not_of("0123456789") != text.npos) return Outcome::Malformed;
    uint64_t magnitude = 0;
    const std::errc error = std::from_chars(text.data(), text.data() + text.size(), magnitude).ec;
    const uint64_t limit = static_cast<uint64_t>(std::numeric_limits<T>::max()) + (isNegative && std::is_signed_v<T>);
    if (error != std::errc() || magnitude > limit || (isNegative && magnitude && !std::is_signed_v<T>))
        return Outcome::OutOfRange;
    value = static_cast<T>(isNegative ? 0 - magnitude : magnitude);
    return Outcome::Read;
}

template<std::floating_point T> Outcome Read(std::string_view text, T& value) {
    for (const auto& [name, meaning] : {std::pair{"NaN", std::numeric_limits<T>::quiet_NaN()},
                                        std::pair{"Infinity", std::numeric_limits<T>::infinity()},
                                        std::pair{"-Infinity", -std::numeric_limits<T>::infinity()}}) {
        if (text != name) continue;
        value = meaning;
        return Outcome::Read;
    }

    // The standard library parses all other numbers. It must not see commas, or names such as "inf" and "nan".
    const std::string_view unsignedText = text.substr(text.starts_with('-') || text.starts_with('+'));
    if (text.starts_with('+')) text = unsignedText;
    if (unsignedText.empty() || std::string_view("0123456789.").find(unsignedText[0]) == text.npos)
        return Outcome::Malformed;
    const size_t wholeEnd = std::min(text.find_first_of(".eE"), text.size());
    const std::string digits = Replace(text.substr(0, wholeEnd), ",", "").append(text.substr(wholeEnd));
    const char* end = digits.data() + digits.size();
    const auto [stop, error] = ReadFloat(digits, value);
    if (stop != end || error == std::errc::invalid_argument) return Outcome::Malformed;
    if (error == std::errc()) return Outcome::Read;
    const bool isTiny =
        digits.find("e-") != digits.npos || digits.find("E-") != digits.npos || unsignedText.starts_with("0.");
    if (!isTiny) return Outcome::OutOfRange;
    value = 0;
    return Outcome::Read;
}

Outcome Read(std::string_view text, bool& value) {
    value = EqualsIgnoringCase(text, "True");
    return value || EqualsIgnoringCase(text, "False") ? Outcome::Read : Outcome::Malformed;
}

} // namespace

template<class T> std::optional<T> TryParse(std::string_view text) {
    T value{};
    return Read(Trim(text), value) == Outcome::Read ? std::optional(value) : std::nullopt;
}

template<class T> T Parse(std::string_view text) {
    T value{};
    switch (Read(Trim(text), value)) {
    case Outcome::Read: return value;
    case Outcome::OutOfRange: ThrowOutOfRangeFor(cName<T>);
    case Outcome::Malformed: break;
    }
    if constexpr (std::same_as<T, bool>)
        throw FormatException("String was not recognized as a valid Boolean.");
    else
        throw FormatException();
}

#define QZ_INSTANTIATE_PARSE(T)                                                                                        \
    template std::optional<T> TryParse<T>(std::string_view text);                                                      \
    template T Parse<T>(std::string_view text);

QZ_INSTANTIATE_PARSE(bool)
QZ_INSTANTIATE_PARSE(int8_t)
QZ_INSTANTIATE_PARSE(uint8_t)
QZ_INSTANTIATE_PARSE(int16_t)
QZ_INSTANTIATE_PARSE(uint16_t)
QZ_INSTANTIATE_PARSE(int32_t)
QZ_INSTANTIATE_PARSE(uint32_t)
QZ_INSTANTIATE_PARSE(int64_t)
QZ_INSTANTIATE_PARSE(uint64_t)
QZ_INSTANTIATE_PARSE(float)
QZ_INSTANTIATE_PARSE(double)

} // namespace Qz
