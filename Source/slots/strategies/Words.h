#pragma once
// The arguments that a sequence passes to a method. The method reads them by position, with a default for each argument
// that may be missing.
//
//     float seconds = Word(words, 0, 0.1f);
//     std::string state = Word(words, 1);
//     bool isShown = Word(words, 2, true);              // any word except "true" is false; case is ignored
//
//     Vec3 place = Word(words, 3, Vec3{0, 0, -1});      // "4,2" keeps the default z
//
// Throws a FormatException if a number is expected but the word isn't one.
#include "runtime/text/Parse.h"
#include "runtime/text/Strings.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

using Words = std::vector<std::string>;

std::string Word(const Words& words, size_t at, std::string_view byDefault = {});
template<class T>
    requires std::is_arithmetic_v<T>
T Word(const Words& words, size_t at, T byDefault) {
    if (at >= words.size()) return byDefault;
    if constexpr (std::same_as<T, bool>)
        return EqualsIgnoringCase(words[at], "true");
    else
        return Parse<T>(words[at]);
}

Vec3 Word(const Words& words, size_t at, Vec3 byDefault);

} // namespace ZodaDerira2
