#pragma once
// String operations other than formatting.
//
//     for (std::string_view part : Split("a,b,,c", ',')) …     // "a", "b", "", "c"
//     Join(names, ", ")                                        // elements of any type that TextOf supports
//     EqualsIgnoringCase(answer, "Yes")
//     std::unordered_map<std::string, Room, HashIgnoringCase, EqualIgnoringCase> roomsByName;
//
// Upper and lower case are supported for Latin, Greek, Cyrillic and Armenian letters. The conversion maps each letter
// to one other letter, and is the same in every language. To sort strings, see Collation.h.
#include "runtime/text/Text.h"

#include <utility>
#include <vector>

namespace Qz {

bool IsBlank(char32_t character) noexcept;    // any Unicode white space
bool IsBlank(std::string_view text) noexcept; // empty, or only white space
std::string_view Trim(std::string_view text) noexcept;
std::string_view Trim(std::string_view text, std::string_view characters) noexcept;

// Returns the parts between the separators, including empty ones. They point into `text`.
std::vector<std::string_view> Split(std::string_view text, char separator);
std::string Replace(std::string_view text, std::string_view oldPart, std::string_view newPart);

template<class Items> std::string Join(const Items& items, std::string_view separator) {
    std::string text;
    bool isFirst = true;
    for (const auto& item : items) {
        if (!std::exchange(isFirst, false)) text += separator;
        AppendText(text, item);
    }
    return text;
}

char32_t ToUpper(char32_t character) noexcept;
char32_t ToLower(char32_t character) noexcept;
std::string ToUpper(std::string_view text);
std::string ToLower(std::string_view text);

bool EqualsIgnoringCase(std::string_view a, std::string_view b) noexcept;
bool StartsWithIgnoringCase(std::string_view text, std::string_view start) noexcept;
bool ContainsIgnoringCase(std::string_view text, std::string_view part) noexcept;

struct EqualIgnoringCase {
    using is_transparent = void;
    bool operator()(std::string_view a, std::string_view b) const noexcept { return EqualsIgnoringCase(a, b); }
};
struct HashIgnoringCase {
    using is_transparent = void;
    size_t operator()(std::string_view text) const noexcept;
};

} // namespace Qz
