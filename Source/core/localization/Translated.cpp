#include "core/localization/Translated.h"

namespace Qz::Core {

std::string TranslatedWith(std::string_view source, TextArguments arguments) {
    const Culture& culture = LocalizedString::LocaleCultureInfo();
    const std::optional<std::string> text = TryFormatWith(culture, Translated(source), arguments);
    return text ? *text : FormatWith(culture, source, arguments);
}

} // namespace Qz::Core
