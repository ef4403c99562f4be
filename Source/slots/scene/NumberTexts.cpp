#include "slots/scene/NumberTexts.h"

#include "runtime/text/Strings.h"
#include "runtime/text/Utf.h"

namespace ZodaDerira2 {

std::string FormatNumberToCharacters(Decimal number, int32_t numChars) {
    static constexpr int32_t cAll = -1, cMaxChars = 30;
    numChars = std::min(numChars, cMaxChars);
    if (numChars == cAll) return FormatNumber(number);
    if (number < 1000) return TextOf(number);
    for (const char suffix : {'K', 'M', 'B', 'T', 'Q'}) {
        number /= 1000;
        if (number >= 1000) continue;
        std::string text = TextOf(static_cast<int32_t>(number));
        if (std::ssize(text) + 2 < numChars) {
            text += '.';
            while (std::ssize(text) + 1 < numChars) {
                number = (number - static_cast<int32_t>(number)) * 10;
                text += TextOf(static_cast<int32_t>(number));
            }
        }
        return text + suffix;
    }
    return {};
}

std::string FormatNumberShort(int64_t number, int64_t minK, int64_t minM, int64_t minB, bool punctuation) {
    struct Unit {
        int64_t from, size;
        const char* suffix;
    };
    for (const auto& [from, size, suffix] :
         {Unit{minB, 1'000'000'000, "B"}, {minM, 1'000'000, "M"}, {minK, 1'000, "K"}}) {
        if (number < from) continue;
        const int64_t whole = number / size, tenths = number % size / (size / 10);
        if (!punctuation) return TextOf(whole) + suffix;
        if (whole > 99 || tenths < 1) return FormatNumber(whole) + suffix;
        return TextOf(whole) + "." + TextOf(tenths) + suffix;
    }
    return punctuation ? FormatNumber(number) : TextOf(number);
}

std::string FormatShort(Decimal number, int32_t decimals, bool fromThousands, bool isSpaced) {
    static constexpr size_t cWhole = 8; // numbers with up to this many characters aren't shortened
    static constexpr std::pair<int64_t, const char*> cUnits[] = {
        {1, ""}, {1, ""}, {1'000, "K"}, {1'000'000, "M"}, {1'000'000'000, "B"}, {1'000'000'000'000, "T"}};
    if (number < 0) return "NA";
    const size_t length = TextOf(number).size();
    if (!fromThousands && length <= cWhole) return FormatNumber(number);
    const auto& [size, unit] = cUnits[std::min((length + (fromThousands ? 2 : 0)) / 3, std::size(cUnits) - 1)];
    const std::string form = "#,##0." + std::string(static_cast<size_t>(decimals), '#');
    return TextOf(Decimal::Round(number / size, decimals), form, DeviceCulture()) + (isSpaced ? " " : "") + unit;
}

std::string SimpleFormatNumber(int64_t number) {
    static constexpr std::pair<int64_t, std::string_view> cForms[] = {
        {999'999'999'999, "#,##0,,,,T"}, {999'999'999, "#,##0,,,B"}, {999'999, "0,,.##M"}, {99'999, "#,##0,K"}};
    for (const auto& [above, form] : cForms)
        if (number > above) return TextOf(number, form, DeviceCulture());
    return TextOf(number, "#,#", DeviceCulture());
}

std::string AddOrdinal(int64_t number, bool addCommas) {
    if (number < 1) return TextOf(number);
    static constexpr const char* cEndings[] = {"th", "st", "nd", "rd"};
    const int64_t last = number % 10;
    const bool isTeen = number / 10 % 10 == 1;
    return (addCommas ? FormatNumber(number) : TextOf(number)) + cEndings[isTeen || last > 3 ? 0 : last];
}

static std::string FirstCharacters(std::string_view text, int32_t count) {
    size_t end = 0;
    for (; count > 0 && end < text.size(); --count) DecodeUtf8(text, end);
    return std::string(text.substr(0, end));
}

std::string FirstNameLastInitial(const std::string& name) {
    const auto parts = Split(name, ' ');
    if (parts.size() == 1) return name;
    std::string shown;
    for (const std::string_view part : parts)
        if (part != parts.back())
            shown += std::string(part) + " ";
        else if (!part.empty())
            shown += FirstCharacters(part, 1) + ".";
    return shown;
}

std::string FirstNameLastInitial(const std::string& name, int32_t maxChars) {
    const auto parts = Split(name, ' ');
    if (parts.size() == 1) return FirstCharacters(name, maxChars);
    const std::string initial = FirstCharacters(parts.back(), 1);
    const bool isShort = initial.size() == parts.back().size();
    return FirstCharacters(parts.front(), maxChars < 3 ? 1 : maxChars - 3) + " " + initial + (isShort ? "" : ".");
}

std::string Capitalize(const std::string& text) {
    if (text.empty()) return text;
    size_t end = 0;
    std::string capital;
    AppendUtf8(capital, ToUpper(DecodeUtf8(text, end)));
    return capital + text.substr(end);
}

} // namespace ZodaDerira2
