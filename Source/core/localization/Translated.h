#pragma once
// A text that stands in the code, with something put into it, as the player reads it: in his own language where that
// has it, and with numbers as he writes them.
//
//     Translated("{0} has been promoted to {1}.", member.Name, rank)
//     Translated("Coming Soon!")                              // those without placeholders: LocalizedString.h
//
//     static constexpr Row cRows[] = {{Translatable("Limit Reached")}};   // in a table: Translated(row.title) shows it
//
// What stands right in these brackets comes into the table of texts by itself (Programs/content).
#include "core/localization/LocalizedString.h"

#include <span>
#include <vector>

namespace Qz::Core {

// A translation that asks for more than there is isn't shown.
std::string TranslatedWith(std::string_view source, TextArguments arguments);

template<HasText First, HasText... Others>
std::string Translated(std::string_view source, const First& first, const Others&... others) {
    return TranslatedWith(source, std::initializer_list<TextArgument>{first, others...});
}

// The choices of a list, which stand in the content.
std::vector<std::string> TranslatedEach(std::span<const std::string> texts);

constexpr const char* Translatable(const char* source) { return source; }

} // namespace Qz::Core
