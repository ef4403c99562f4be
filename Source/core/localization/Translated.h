#pragma once
// Translates a text from the code and fills its placeholders. It is shown in the player's language if there is a
// translation, and with the player's number format.
//
//     Translated("{0} has been promoted to {1}.", member.Name, rank)
//     Translated("Coming Soon!")                              // without placeholders; declared in LocalizedString.h
//
//     static constexpr Row cRows[] = {{Translatable("Limit Reached")}};   // in a table: Translated(row.title) shows it
//
// String literals right inside these calls are added to the text table automatically (Programs/content).
#include "core/localization/LocalizedString.h"

#include <span>
#include <vector>

namespace Qz::Core {

// If the translation can't be filled with these arguments, `source` is used instead.
std::string TranslatedWith(std::string_view source, TextArguments arguments);

template<HasText First, HasText... Others>
std::string Translated(std::string_view source, const First& first, const Others&... others) {
    return TranslatedWith(source, std::initializer_list<TextArgument>{first, others...});
}

std::vector<std::string> TranslatedEach(std::span<const std::string> texts);

constexpr const char* Translatable(const char* source) { return source; }

} // namespace Qz::Core
