#pragma once
// The one order in which names are put, for players and for stored data alike: the same on every device and in every
// language.
//
//     std::sort(names.begin(), names.end(), InNameOrder());       // _id, 1st, Äpfel, apple, Apple, Zoo
//
// First by what stands there without regard to case and accents: white space, then signs, digits and letters; scripts
// other than Latin follow by their characters' numbers. Where that is equal, the first accent decides, then the first
// capital, which comes after its small letter. Only equal texts compare equal, so a sorted list is the same whatever it
// was before.
//
// The order of members in stored data follows from this one: changing it makes stored data unreadable.
#include <compare>
#include <string_view>

namespace Qz {

std::strong_ordering CompareNames(std::string_view a, std::string_view b) noexcept;
std::weak_ordering CompareNamesIgnoringCase(std::string_view a, std::string_view b) noexcept;

struct InNameOrder {
    bool operator()(std::string_view a, std::string_view b) const noexcept { return CompareNames(a, b) < 0; }
};

} // namespace Qz
