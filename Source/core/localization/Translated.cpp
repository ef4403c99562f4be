#include "core/localization/Translated.h"

namespace Qz::Core {

std::string TranslatedWith(std::string_view source, TextArguments arguments) {
    const Culture& culture = LocalizedString::LocaleCultureInfo();
    const std::optional<std::string> text = TryFormatWith(culture, Translated(source), arguments);
    return text ? *text : FormatWith(culture, source, arguments);
}

std::vector<std::string> TranslatedEach(std::span<const std::string> texts) {
    std::vector<std::string> translated;
    for (const std::string& text : texts) translated.push_back(Translated(text));
    return translated;
}

} // namespace Qz::Core
