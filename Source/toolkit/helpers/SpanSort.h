#pragma once
// Sorts a span in place, or only some of its elements, such as the two that begin at index 1:
//
//     Sort(std::span(ids));
//     Sort(std::span(items), 1, 2, [](const Item& a, const Item& b) { return a.rank - b.rank; });
//
// The sort is deterministic, but not stable. For a stable sort, use Algorithms::MergeSort.
#include "core/algorithms/Sorting.h"
#include "runtime/Exception.h"

#include <span>

namespace Qz::Core {

namespace Detail {

// Moves the elements that sort after a pivot behind all others, and returns the index of the first of them. Returns
// `end` if the whole range is sorted afterwards.
template<class T, class Compare>
int32_t PartitionUnlessSorted(std::span<T> span, int32_t start, int32_t end, const Compare& compare) {
    if (Algorithms::Detail::SortFew(span, start, end - start, compare)) return end;
    int32_t descent = start + 1;
    while (descent < end && !(compare(span[descent], span[descent - 1]) < 0)) ++descent;
    if (descent == end) return end;

    const T pivot = span[descent];
    const auto isAfter = [&](int32_t at) { return compare(span[at], pivot) > 0; };
    int32_t left = start;
    for (int32_t right = end; left < right; ++left) {
        while (left < right && !isAfter(left)) ++left;
        if (left == right) break;
        do --right;
        while (right > left && isAfter(right));
        if (left == right) break;
        using std::swap;
        swap(span[left], span[right]);
    }
    if (left > start && left < end) return left;
    // The pivot fails to split the range only if the comparison is inconsistent, for instance if it never returns 0.
    Algorithms::MergeSort(span, start, end - start, compare);
    return end;
}

} // namespace Detail

template<class T, class Compare = Algorithms::NaturalOrder>
void Sort(std::span<T> span, int32_t index, int32_t count, const Compare& compare = {}) {
    const auto size = static_cast<int32_t>(span.size());
    if (index < 0 || index > size) throw ArgumentOutOfRangeException("index");
    if (count < 0 || count > size - index) throw ArgumentOutOfRangeException("count");

    struct Range {
        int32_t start;
        int32_t end;
    };
    std::vector<Range> later;
    for (Range now{index, index + count};;) {
        const int32_t split = Detail::PartitionUnlessSorted(span, now.start, now.end, compare);
        if (split < now.end) {
            later.push_back({split, now.end});
            now.end = split;
        } else {
            if (later.empty()) return;
            now = later.back();
            later.pop_back();
        }
    }
}
template<class T, class Compare = Algorithms::NaturalOrder> void Sort(std::span<T> span, const Compare& compare = {}) {
    Sort(span, 0, static_cast<int32_t>(span.size()), compare);
}

} // namespace Qz::Core
