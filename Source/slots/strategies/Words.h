#pragma once
// The words that follow a method's name in a line of a sequence, and how a method reads them: by position, each with a
// default in case it is missing.
//
//     float seconds = Word(words, 0, 0.1f);
//     std::string state = Word(words, 1);
//     bool isShown = Word(words, 2, true);              // false for any word but "true", whatever its case
//
//     Vec3 place = Word(words, 3, Vec3{0, 0, -1});      // "4,2" keeps the default z
//
// Throws a FormatException if a word should be a number and isn't.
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
