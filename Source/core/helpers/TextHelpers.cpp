#include "core/helpers/TextHelpers.h"

#include "runtime/text/Parse.h"
#include "runtime/text/Utf.h"

#include <algorithm>

namespace Qz::Core {

int32_t IndexedPlaceholderCount(std::string_view format) noexcept {
    int32_t count = 0;
    for (size_t at = 0; at + 1 < format.size(); ++at) {
        if (format[at] != '{') continue;
        if (format[at + 1] == '{')
            ++at;
        else
            ++count;
    }
    return count;
}

int32_t DetermineMaxIndexedPlaceholder(std::string_view format) {
    int32_t highest = -1;
    for (size_t at = 0; (at = format.find('{', at)) != format.npos; ++at) {
        const size_t first = at + 1;
        at = std::min(format.find_first_not_of("0123456789", first), format.size());
        if (at == format.size()) break;
        int32_t index = at > first ? Parse<int32_t>(format.substr(first, at - first)) : -1;
        for (int32_t depth = 1;; ++at) {
            if (at == format.size()) return highest;
            if (format[at] == '{') {
                ++depth;
                index = -1;
            } else if (format[at] == '}' && --depth == 0) {
                break;
            }
        }
        highest = std::max(highest, index);
    }
    return highest;
}

int32_t GetDeterministicHashCode(std::string_view text) noexcept {
    int32_t hash = 0;
    for (char16_t unit : Utf16Units(text)) hash = hash * 31 + unit;
    return hash;
}

ListSlice GetSlice(int32_t listCount, ListSlice wanted, int32_t minCount) noexcept {
    minCount = std::max(minCount, 0);
    if (listCount <= minCount) return {0, listCount};
    const int32_t start = wanted.start < 0 ? std::max(listCount + wanted.start, 0) : wanted.start;
    const int32_t left = listCount - start;
    if (left <= minCount) return {listCount - minCount, minCount};
    const int32_t depth = wanted.depth <= 0 ? std::max(left + wanted.depth, 0) : std::min(wanted.depth, left);
    return {start, std::max(depth, minCount)};
}

} // namespace Qz::Core
