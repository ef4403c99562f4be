#pragma once
// Helpers for format strings and other text.
//
//     IndexedPlaceholderCount("{0} of {1}, {{0}") == 2
//     DetermineMaxIndexedPlaceholder("{1:N0} of {0}") == 1       // -1 if there is none
//     GetDeterministicHashCode("abc") == 96354                   // the same on every device and in every run
#include "runtime/text/Format.h"
#include "runtime/text/Strings.h"

#include <cstdint>

namespace Qz::Core {

// Returns the number of opened placeholders, whether they are well-formed or not.
int32_t IndexedPlaceholderCount(std::string_view format) noexcept;

// Returns the highest placeholder index. Ignores placeholders that aren't closed, contain braces or are inside braces.
// Throws OverflowException if an index is too large.
int32_t DetermineMaxIndexedPlaceholder(std::string_view format);

int32_t GetDeterministicHashCode(std::string_view text) noexcept;

// A slice of a list: `depth` elements, starting at index `start`. A negative `start` counts from the end. If `depth` is
// 0, the slice extends to the end; if it is negative, that many elements at the end are excluded. If the slice has
// fewer than `minCount` elements, GetSlice extends it, first towards the end of the list, then towards the beginning.
struct ListSlice {
    int32_t start = 0;
    int32_t depth = 0;
};
ListSlice GetSlice(int32_t listCount, ListSlice wanted, int32_t minCount = 0) noexcept;

template<class L>
std::string JoinSlice(const L& list, std::string_view separator, ListSlice wanted, int32_t minCount = 0) {
    const auto [start, depth] = GetSlice(static_cast<int32_t>(std::size(list)), wanted, minCount);
    return Join(std::span(list).subspan(static_cast<size_t>(start), static_cast<size_t>(depth)), separator);
}

// Formats a string, adds it to the list and returns it.
template<HasText... Args>
const std::string& AddFormat(std::vector<std::string>& list, std::string_view format, const Args&... args) {
    return list.emplace_back(Format(format, args...));
}

} // namespace Qz::Core
