#include "core/localization/LocalizedString.h"

#include "core/helpers/ValueConversion.h"
#include "runtime/io/Md5.h"
#include "runtime/text/Culture.h"
#include "runtime/text/Strings.h"
#include "runtime/types/Describe.h"

#include <algorithm>

namespace Qz::Core {

namespace {

std::atomic<const Culture*> sLocaleCulture = nullptr;

// Whether a parameter needs no translation, because it is a number or a LocalizedString.
bool NeedsNoTranslation(const Value& parameter) {
    if (parameter.Is<LocalizedString>()) return true;
    return IsNumericValue(parameter) && !parameter.Is<bool>();
}

} // namespace

void LocalizedString::Describe(DescriptionOf<LocalizedString>& type) {
    type.Base<Object>();
    type.Field("_id", &LocalizedString::_id);
    type.Property("ID", &LocalizedString::ID);
    type.Method("ToUpper", &LocalizedString::ToUpper);
    type.Method("ToLower", &LocalizedString::ToLower);
    type.Method("CreateFromId", &LocalizedString::CreateFromId, {"id"});
    type.Method("FormatNumber", &LocalizedString::FormatNumber, {"num", "allowSpaces"});
    type.Implicit([](const Ref<LocalizedString>& text) { return TextOf(text); });
}

const Ref<LocalizedString>& LocalizedString::Empty() {
    static const Ref<LocalizedString> sEmpty = New<LocalizedString>("", true);
    return sEmpty;
}

Ref<LocalizedString> LocalizedString::CreateFromId(int32_t id) {
    Ref<LocalizedString> result = New<LocalizedString>("", true);
    result->_id = id;
    return result;
}

Ref<LocalizedString> LocalizedString::CreateFromRaw(std::string_view str) {
    if (str.empty()) return Empty();
    Ref<LocalizedString> result = CreateFromId(ComputeHash(str));
    result->_string = Table().Register(result->_id, str);
    return result;
}

int32_t LocalizedString::ComputeHash(std::string_view str) {
    if (str.empty()) return 0;
    const std::array<uint8_t, 16> digest = Md5(str);
    return static_cast<int32_t>(digest[0] | digest[1] << 8 | digest[2] << 16 | static_cast<uint32_t>(digest[3]) << 24);
}

TextTable& LocalizedString::Table() {
    static TextTable sTable;
    return sTable;
}

// Returns an empty optional if the table has no such entry.
std::optional<std::string> LocalizedString::FindText() const {
    return _string.empty() && _id ? Table().Find(_id) : _string;
}

std::string LocalizedString::ToString() const {
    if (_valid) return FindText().value_or("");
    return MarkInvalidStrings ? Qz::Format(INVALID, _string) : _string;
}

std::string LocalizedString::ToUpper() const { return Qz::ToUpper(ToString()); }
std::string LocalizedString::ToLower() const { return Qz::ToLower(ToString()); }

void LocalizedString::SynchronizeString() {
    if (!_id) return;
    if (!_string.empty())
        _string = Table().FindOrAdd(_id, _string);
    else
        _string = Table().Find(_id).value_or("");
}

Ref<LocalizedString> LocalizedString::FormatWith(TextArguments parameters) const {
    if (!_valid) throw InvalidOperationException("!_valid");
    const std::optional<std::string> text = FindText();
    if (!text) return CreateInvalid(Qz::Format(MISSING_ID, _id));
    return CreateInvalid(TryFormatWith(LocaleCultureInfo(), *text, parameters).value_or("param mismatch"));
}

Ref<LocalizedString> LocalizedString::Evaluate(int32_t id, std::span<const Value> parameters) {
    const std::optional<std::string> text = Table().Find(id);
    if (text == INVALID) return CreateInvalid(Qz::Join(parameters, ""));
    const bool isValid = std::all_of(parameters.begin(), parameters.end(), NeedsNoTranslation);
    if (!text) return New<LocalizedString>(Qz::Format(MISSING_ID, id), isValid);
    const std::vector<TextArgument> arguments(parameters.begin(), parameters.end());
    return New<LocalizedString>(TryFormatWith(LocaleCultureInfo(), *text, arguments).value_or("param mismatch"),
                                isValid);
}

Ref<LocalizedString> LocalizedString::Join(std::span<const Ref<LocalizedString>> locStrings,
                                           std::string_view delimiter) {
    if (delimiter.empty()) throw ArgumentNullException("delimiter");
    if (!IsBlank(delimiter)) throw ArgumentException("delimiter can only contain whitespace characters");
    const bool isValid = std::all_of(locStrings.begin(), locStrings.end(),
                                     [](const Ref<LocalizedString>& text) { return !text || text->_valid; });
    return New<LocalizedString>(Qz::Join(locStrings, delimiter), isValid);
}

std::string LocalizedString::CleanupForProcessing(std::string_view str) {
    constexpr struct {
        std::string_view from;
        std::string_view to;
    } cReplacements[] = {
        {"''", "'"},     {"\r\n", "<br>"}, {"\n\n    ", "\n"}, // a new paragraph in indented source text
        {"\n    ", " "}, {"\\n", "<br>"},  {"\n", "<br>"},
    };
    std::string text(Trim(str, "'\"\n"));
    for (const auto& [from, to] : cReplacements) text = Replace(text, from, to);
    return text;
}

const Culture& LocalizedString::LocaleCultureInfo() noexcept {
    const Culture* culture = sLocaleCulture;
    return culture ? *culture : DeviceCulture();
}

void LocalizedString::SetLocaleCultureInfo(const Culture& culture) noexcept { sLocaleCulture = &culture; }

std::string LocalizedString::FormatNumber(int32_t num, bool allowSpaces) {
    const Culture& culture = LocaleCultureInfo();
    const bool hasSpaces = IsBlank(culture.groupSeparator);
    return TextOf(num, hasSpaces && !allowSpaces ? "" : "##,#0", culture);
}

Ref<LocalizedString> operator+(const Ref<LocalizedString>& left, const Ref<LocalizedString>& right) {
    return left || right ? LocalizedString::CreateInvalid(TextOf(left) + TextOf(right)) : LocalizedString::Empty();
}
Ref<LocalizedString> operator+(const Ref<LocalizedString>& left, std::string_view right) {
    return LocalizedString::CreateInvalid(TextOf(left).append(right));
}
Ref<LocalizedString> operator+(std::string_view left, const Ref<LocalizedString>& right) {
    return LocalizedString::CreateInvalid(std::string(left) + TextOf(right));
}

std::string Translated(std::string_view source) {
    const std::string clean = LocalizedString::CleanupForProcessing(source);
    const std::optional<std::string> text = LocalizedString::Table().Find(LocalizedString::ComputeHash(clean));
    return text && *text != clean ? *text : std::string(source);
}

} // namespace Qz::Core
