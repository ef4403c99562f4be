#pragma once
// String operations other than formatting.
//
//     for (std::string_view part : Split("a,b,,c", ',')) …     // "a", "b", "", "c"
//     Join(names, ", ")                                        // of anything that TextOf can write
//     EqualsIgnoringCase(answer, "Yes")
//     std::unordered_map<std::string, Room, HashIgnoringCase, EqualIgnoringCase> roomsByName;
//
// Only Latin, Greek, Cyrillic and Armenian letters have an upper and a lower case here. Each letter has one
// counterpart, which is the same in every language. To sort strings, see Collation.h.
#include "runtime/text/Text.h"

#include <utility>
#include <vector>

namespace Qz {

bool IsBlank(char32_t character) noexcept;    // white space of any kind
bool IsBlank(std::string_view text) noexcept; // nothing but white space, or nothing at all
std::string_view Trim(std::string_view text) noexcept;
std::string_view Trim(std::string_view text, std::string_view characters) noexcept;

// The pieces between the separators, empty ones too. They point into `text`.
std::vector<std::string_view> Split(std::string_view text, char separator);
std::string Replace(std::string_view text, std::string_view what, std::string_view by);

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
bool ContainsIgnoringCase(std::string_view text, std::string_view what) noexcept;

struct EqualIgnoringCase {
    using is_transparent = void;
    bool operator()(std::string_view a, std::string_view b) const noexcept { return EqualsIgnoringCase(a, b); }
};
struct HashIgnoringCase {
    using is_transparent = void;
    size_t operator()(std::string_view text) const noexcept;
};

} // namespace Qz
