#pragma once
// The languages that the game supports.
//
//     QzLocale locale = LocalizationUtils::PrefixToLocale("fr");
//     LocalizedString::SetLocaleCultureInfo(LocalizationUtils::LocaleToCultureInfo(locale));
//
// Unknown locales and prefixes are treated as English.
#include "runtime/text/Culture.h"

namespace Qz {
template<class T> class DescriptionOf;
}

namespace Qz::Core {

enum class QzLocale : int32_t { English, French, Italian, German, Spanish };

void Describe(DescriptionOf<QzLocale>& type);

namespace LocalizationUtils {

std::string_view LocaleToPrefix(QzLocale locale) noexcept;
const Culture& LocaleToCultureInfo(QzLocale locale) noexcept;
QzLocale PrefixToLocale(std::string_view prefix) noexcept;
bool TryConvertPrefixToLocale(std::string_view prefix, QzLocale& locale) noexcept;

} // namespace LocalizationUtils

} // namespace Qz::Core
