#include "features/account/NameRules.h"

#include "core/logging/QzLogger.h"
#include "game/HardCodedStrings.h"
#include "runtime/text/Utf.h"

#include <regex>

namespace Brackwen::Client {

using namespace Sim::Proto::HardCodedProtoIDs;

static constexpr std::string_view cChannel = "SocialMessageBoxDataProvider";

static std::wstring Widen(std::string_view text) {
    std::wstring wide;
    for (size_t at = 0; at < text.size();) wide += static_cast<wchar_t>(DecodeUtf8(text, at));
    return wide;
}

NameRules::NameRules(const Ref<DataAsset>& patterns, std::string region, Length length)
    : _region(region.empty() ? "default" : std::move(region)), _length(length) {
    if (!patterns) return;
    try {
        _patterns = JsonValue::Parse(patterns->text()).As<JsonObject>();
    } catch (const Exception& e) {
        QzLogger::LogError(cChannel, "Parse config exception: {0}", e.Message());
    }
}

bool NameRules::HasRightLength(std::string_view name) const {
    const int32_t units = CountUtf16(name);
    return units >= _length.min && units <= _length.max;
}

std::string NameRules::FaultOf(std::string_view name) const {
    if (CountUtf16(name) < _length.min) return "TooShort";
    if (CountUtf16(name) > _length.max) return "TooLong";
    if (!Matches(name, "name_allowed", true, true)) return "InvalidCharacters";
    if (Matches(name, "name_illegal_prefix", true, false)) return "InvalidPrefix";
    if (Matches(name, "name_illegal_suffix", true, false)) return "InvalidSuffix";
    if (Matches(name, "name_numeric", false, false)) return "AllNumeric";
    if (Matches(name, "name_multi_space", false, false)) return "MultiSpace";
    return "";
}

// Returns whether the name matches the rule's pattern, or `fallback` if the rule has no valid pattern. A region can
// disable a rule by setting its pattern to null.
bool NameRules::Matches(std::string_view name, const char* rule, bool ignoresCase, bool fallback) const {
    const auto* regional = _patterns[_region].TryAs<JsonObject>();
    const JsonValue& section = _patterns[regional && regional->Contains(rule) ? _region : "default"];
    const std::string* pattern = section[rule].TryAs<std::string>();
    if (!pattern) return fallback;
    try {
        const auto flags = std::regex::ECMAScript | (ignoresCase ? std::regex::icase : std::regex::flag_type());
        return std::regex_search(Widen(name), std::wregex(Widen(*pattern), flags));
    } catch (const std::regex_error& e) {
        QzLogger::LogError(cChannel, "{0}: {1}", rule, e.what());
        return fallback;
    }
}

std::optional<int32_t> NameRules::MessageFor(std::string_view fault) {
    static constexpr std::pair<std::string_view, int32_t> cMessages[] = {
        {"Invalid", Strings::SetNameMessageInvalid},
        {"Unacceptable", Strings::SetNameMessageUnacceptable},
        {"AllNumeric", Strings::SetNameMessageAllNumeric},
        {"Taken", Strings::SetNameMessageTaken},
        {"InvalidCharacters", Strings::SetNameMessageInvalidCharacters},
        {"TooShort", Strings::SetNameMessageTooShort},
        {"TooLong", Strings::SetNameMessageTooLong},
        {"InvalidPrefix", Strings::SetNameMessageInvalidPrefix},
        {"InvalidSuffix", Strings::SetNameMessageInvalidSuffix},
        {"MultiSpace", Strings::SetNameMessageMultiSpace},
    };
    for (const auto& [word, text] : cMessages)
        if (word == fault) return text;
    return std::nullopt;
}

} // namespace Brackwen::Client
