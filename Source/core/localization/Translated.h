#pragma once
// Translates a text from the code into the player's language, and replaces its placeholders. Numbers are formatted for
// the player. Without a translation, the English text is used.
//
//     Translated("{0} has been promoted to {1}.", member.Name, rank)
//     Translated("Coming Soon!")                              // without placeholders; declared in LocalizedString.h
//
//     static constexpr Row cRows[] = {{Translatable("Limit Reached")}};   // in a table; use Translated(row.title)
//
// String literals passed directly to these functions are added to the text table automatically (Programs/content).
#include "core/localization/LocalizedString.h"

#include <span>
#include <vector>

namespace Qz::Core {

// If the placeholders of the translation don't match the arguments, `source` is used instead.
std::string TranslatedWith(std::string_view source, TextArguments arguments);

template<HasText First, HasText... Others>
std::string Translated(std::string_view source, const First& first, const Others&... others) {
    return TranslatedWith(source, std::initializer_list<TextArgument>{first, others...});
}

std::vector<std::string> TranslatedEach(std::span<const std::string> texts);

constexpr const char* Translatable(const char* source) { return source; }

} // namespace Qz::Core
