#pragma once
// The sort order of names, both on the screen and in stored data. It is the same on every device and in every language.
//
//     std::sort(names.begin(), names.end(), InNameOrder());       // _id, 1st, Äpfel, apple, Apple, Zoo
//
// Names are first compared without case and accents. White space comes first, then symbols, digits and letters. Scripts
// other than Latin follow in code point order. If two names are equal so far, the first difference in accents decides,
// then the first difference in case, with lower case first. Only identical strings compare equal, so the sorted order
// doesn't depend on the original order.
//
// Never change this order. Stored data lists its members in this order, so existing data would become unreadable.
#include <compare>
#include <string_view>

namespace Qz {

std::strong_ordering CompareNames(std::string_view a, std::string_view b) noexcept;
std::weak_ordering CompareNamesIgnoringCase(std::string_view a, std::string_view b) noexcept;

struct InNameOrder {
    bool operator()(std::string_view a, std::string_view b) const noexcept { return CompareNames(a, b) < 0; }
};

} // namespace Qz
