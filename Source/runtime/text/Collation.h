#pragma once
// The sort order of names, for players and for stored data alike: the same on every device and in every language.
//
//     std::sort(names.begin(), names.end(), InNameOrder());       // _id, 1st, Äpfel, apple, Apple, Zoo
//
// Case and accents are ignored at first: white space comes first, then symbols, digits and letters; scripts other than
// Latin follow in the order of their code points. If two names are equal that way, the first accent decides, then the
// first capital, which comes after its small letter. Only equal strings compare equal, so the sorted list doesn't
// depend on the order before.
//
// The order of members in stored data depends on this order: changing it makes stored data unreadable.
#include <compare>
#include <string_view>

namespace Qz {

std::strong_ordering CompareNames(std::string_view a, std::string_view b) noexcept;
std::weak_ordering CompareNamesIgnoringCase(std::string_view a, std::string_view b) noexcept;

struct InNameOrder {
    bool operator()(std::string_view a, std::string_view b) const noexcept { return CompareNames(a, b) < 0; }
};

} // namespace Qz
