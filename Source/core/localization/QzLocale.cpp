#include "core/localization/QzLocale.h"

#include "runtime/types/Describe.h"

#include <algorithm>

namespace Qz::Core {

QZ_ENUMERATION(QzLocale, English, French, Italian, German, Spanish)

namespace LocalizationUtils {

namespace {

constexpr std::array<std::string_view, 5> cCultures{"en-US", "fr-FR", "it-IT", "de-DE", "es-ES"}; // indexed by QzLocale

std::string_view NameOf(QzLocale locale) noexcept {
    const auto index = static_cast<size_t>(locale);
    return index < cCultures.size() ? cCultures[index] : cCultures[0];
}

} // namespace

std::string_view LocaleToPrefix(QzLocale locale) noexcept { return NameOf(locale).substr(0, 2); }
const Culture& LocaleToCultureInfo(QzLocale locale) noexcept { return FindCulture(NameOf(locale)); }

bool TryConvertPrefixToLocale(std::string_view prefix, QzLocale& locale) noexcept {
    const auto found = std::find_if(cCultures.begin(), cCultures.end(),
                                    [&](std::string_view culture) { return culture.substr(0, 2) == prefix; });
    locale = found == cCultures.end() ? QzLocale::English : static_cast<QzLocale>(found - cCultures.begin());
    return found != cCultures.end();
}

QzLocale PrefixToLocale(std::string_view prefix) noexcept {
    QzLocale locale;
    TryConvertPrefixToLocale(prefix, locale);
    return locale;
}

} // namespace LocalizationUtils

} // namespace Qz::Core
