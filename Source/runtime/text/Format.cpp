#include "runtime/text/Format.h"

#include "runtime/Exception.h"
#include "runtime/text/Scanner.h"
#include "runtime/text/Utf.h"

#include <algorithm>

namespace Qz {

#define QZ_INSTANTIATE(TYPE) template TextArgument::TextArgument(const TYPE&) noexcept;
QZ_COMMON_ARGUMENTS(QZ_INSTANTIATE)

namespace {

constexpr size_t cMaxDigits = 6; // for indices and widths

enum class FormatOutcome { Done, Malformed, NoSuchArgument };

struct Placeholder {
    int32_t index = 0;
    int32_t width = 0;
    bool isLeftAligned = false;
    std::string_view style;
};

// Appends the text before the next placeholder, with `{{` and `}}` as single braces. Returns false for a lone `}`.
bool ReadText(Scanner& scanner, std::string& out) {
    while (!scanner.IsAtEnd()) {
        out += scanner.Take(std::min(scanner.Rest().find_first_of("{}"), scanner.Rest().size()));
        const char brace = scanner.Peek();
        if (!brace || !scanner.Rest().substr(1).starts_with(brace)) return brace != '}';
        out += scanner.Take(2)[0];
    }
    return true;
}

// Reads {index[,width][:style]}.
bool ReadPlaceholder(Scanner& scanner, Placeholder& placeholder) {
    const auto readNumber = [&](int32_t& number) {
        const std::optional<int32_t> read = scanner.TakeNumber(cMaxDigits);
        number = read.value_or(0);
        scanner.SkipSpaces();
        return read.has_value();
    };
    scanner.Take(1);
    if (!readNumber(placeholder.index)) return false;
    if (scanner.Skip(',')) {
        scanner.SkipSpaces();
        placeholder.isLeftAligned = scanner.Skip('-');
        if (!readNumber(placeholder.width)) return false;
    }
    if (scanner.Skip(':')) placeholder.style = scanner.Take(scanner.Rest().find_first_of("{}"));
    return scanner.Skip('}');
}

void AppendAligned(std::string& out, const Placeholder& placeholder, const TextArgument& argument,
                   const Culture& culture) {
    const size_t start = out.size();
    argument.AppendTo(out, placeholder.style, culture);
    if (!placeholder.width) return;
    const int32_t missing = placeholder.width - CountUtf16(std::string_view(out).substr(start));
    if (missing > 0) out.insert(placeholder.isLeftAligned ? out.size() : start, static_cast<size_t>(missing), ' ');
}

FormatOutcome AppendFormat(std::string& out, const Culture& culture, std::string_view format, TextArguments arguments) {
    for (Scanner scanner(format);;) {
        if (!ReadText(scanner, out)) return FormatOutcome::Malformed;
        if (scanner.IsAtEnd()) return FormatOutcome::Done;
        Placeholder placeholder;
        if (!ReadPlaceholder(scanner, placeholder)) return FormatOutcome::Malformed;
        if (static_cast<size_t>(placeholder.index) >= arguments.size()) return FormatOutcome::NoSuchArgument;
        AppendAligned(out, placeholder, arguments[static_cast<size_t>(placeholder.index)], culture);
    }
}

} // namespace

std::string FormatWith(const Culture& culture, std::string_view format, TextArguments arguments) {
    std::string text;
    switch (AppendFormat(text, culture, format, arguments)) {
    case FormatOutcome::Done: return text;
    case FormatOutcome::Malformed: throw FormatException();
    case FormatOutcome::NoSuchArgument: break;
    }
    throw FormatException("Index (zero based) must be greater than or equal to zero and less than the size of the "
                          "argument list.");
}

std::optional<std::string> TryFormatWith(const Culture& culture, std::string_view format, TextArguments arguments) {
    try {
        std::string text;
        if (AppendFormat(text, culture, format, arguments) == FormatOutcome::Done) return text;
    } catch (const FormatException&) { // the type of a value doesn't support the style
    }
    return {};
}

std::string FormatOrRawWith(const Culture& culture, std::string_view format, TextArguments arguments) {
    return TryFormatWith(culture, format, arguments).value_or(std::string(format));
}

} // namespace Qz
