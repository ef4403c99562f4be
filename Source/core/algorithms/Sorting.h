#pragma once
// Stable in-place sorts for data that the client and the server must order identically.
//
//     Algorithms::QuickSort(scores);                                     // in natural order
//     Algorithms::MergeSort(players, [](auto& a, auto& b) { return a->Rank() - b->Rank(); });
//     Algorithms::QuickSort(players, 2, 5, compare);                     // five elements, starting at index 2
//
// A list is anything with a count and `list[index]`. Comparisons return a negative, zero or positive number. If a
// comparison is inconsistent, the resulting order depends on the exact steps of the algorithm, so the algorithms must
// never change. If a comparison throws, no element is lost. QuickSort is fastest on nearly sorted lists, and slow on
// reversed ones.
#include "core/containers/Indexing.h"
#include "runtime/text/Collation.h"

#include <algorithm>
#include <concepts>
#include <cstdint>
#include <type_traits>
#include <utility>
#include <vector>

namespace Qz::Core::Algorithms {

// The default comparison: numbers by value, with NaN first; strings by CompareNames (Collation.h).
struct NaturalOrder {
    template<class T> int32_t operator()(const T& left, const T& right) const {
        if constexpr (std::convertible_to<const T&, std::string_view>) {
            const auto order = CompareNames(left, right);
            return (order > 0) - (order < 0);
        } else {
            if (left < right) return -1;
            if (right < left) return 1;
            if constexpr (std::floating_point<T>) return (left == left) - (right == right);
            return 0;
        }
    }
};

// Throws ArgumentOutOfRangeException if the range exceeds a list of `size` elements. An empty range must start at 0.
void CheckRange(int32_t index, int32_t count, int32_t size);

namespace Detail {

template<class List> using ElementOf = std::remove_cvref_t<decltype(std::declval<List&>()[0])>;

// Temporary memory for a sort. Each merge or partition does all its comparisons before it moves any element, so that no
// element is lost if a comparison throws.
template<class T> struct Scratch {
    std::vector<T> elements;
    std::vector<bool> choices;
};

template<class List> void MoveBack(List& list, int32_t to, std::vector<ElementOf<List>>& elements, size_t from = 0) {
    for (; from < elements.size(); ++from) list[to++] = std::move(elements[from]);
    elements.clear();
}

// Sorts the range if it has at most three elements. Otherwise returns false.
template<class List, class Compare> bool SortFew(List& list, int32_t index, int32_t count, const Compare& compare) {
    using std::swap;
    if (count > 3) return false;
    if (count < 2) return true;
    auto& a = list[index];
    auto& b = list[index + 1];
    if (count == 2) {
        if (compare(b, a) < 0) swap(a, b);
        return true;
    }
    auto& c = list[index + 2];
    const auto order = compare(a, b);
    if (order > 0) {
        if (compare(c, b) < 0) {
            swap(a, c);
        } else {
            const bool isLast = compare(c, a) < 0;
            swap(a, b);
            if (isLast) swap(b, c);
        }
    } else if (compare(c, a) < 0) {
        swap(a, c);
        swap(b, c);
    } else if (order < 0 && compare(c, b) < 0) {
        swap(b, c);
    }
    return true;
}

template<class List, class Compare>
void Merge(List& list, int32_t index, int32_t middle, int32_t end, const Compare& compare,
           Scratch<ElementOf<List>>& scratch) {
    while (index < middle && !(compare(list[middle], list[index]) < 0)) ++index;
    if (index == middle) return;

    scratch.choices.assign(1, true); // whether each element comes from the right half
    for (int32_t left = index, right = middle + 1; left < middle && right < end;) {
        const bool isRight = compare(list[left], list[right]) > 0;
        scratch.choices.push_back(isRight);
        ++(isRight ? right : left);
    }

    for (int32_t left = index; left < middle; ++left) scratch.elements.push_back(std::move(list[left]));
    size_t left = 0;
    int32_t right = middle;
    for (const bool isRight : scratch.choices)
        list[index++] = std::move(isRight ? list[right++] : scratch.elements[left++]);
    MoveBack(list, index, scratch.elements, left);
}

template<class List, class Compare>
void MergeSort(List& list, int32_t index, int32_t count, const Compare& compare, Scratch<ElementOf<List>>& scratch) {
    if (SortFew(list, index, count, compare)) return;
    const int32_t middle = index + count / 2;
    MergeSort(list, index, count / 2, compare, scratch);
    MergeSort(list, middle, count - count / 2, compare, scratch);
    Merge(list, index, middle, index + count, compare, scratch);
}

template<class List, class Compare> void QuickSort(List& list, int32_t index, int32_t count, const Compare& compare) {
    if (SortFew(list, index, count, compare)) return;
    struct Range {
        int32_t start;
        int32_t end;
        bool isUpper; // whether it is the upper part of a partitioned range
    };
    std::vector<Range> pending{{index, index + count, false}};
    Scratch<ElementOf<List>> scratch;
    while (!pending.empty()) {
        const auto [start, end, isUpper] = pending.back();
        pending.pop_back();
        if (isUpper && end - start == 2) {
            if (compare(list[start], list[start + 1]) > 0) std::swap(list[start], list[start + 1]);
            continue;
        }
        if (SortFew(list, start, end - start, compare)) continue;

        int32_t pivot = start + 1;
        while (pivot < end && !(compare(list[pivot - 1], list[pivot]) > 0)) ++pivot;
        if (pivot == end) continue;

        scratch.choices.clear(); // whether each element belongs after the pivot
        for (int32_t at = start; at < end; ++at) scratch.choices.push_back(compare(list[at], list[pivot]) > 0);
        int32_t split = start;
        for (int32_t at = start; at < end; ++at) {
            if (scratch.choices[at - start])
                scratch.elements.push_back(std::move(list[at]));
            else if (split++ != at)
                list[split - 1] = std::move(list[at]);
        }
        MoveBack(list, split, scratch.elements);

        if (split == start || split == end) {
            // A pivot can only fail to split the range if the comparison is inconsistent, for instance if it never
            // returns 0.
            MergeSort(list, start, end - start, compare, scratch);
            continue;
        }
        pending.push_back({start, split, false});
        pending.push_back({split, end, true});
    }
}

} // namespace Detail

template<class List, class Compare = NaturalOrder>
void MergeSort(List&& list, int32_t index, int32_t count, const Compare& compare = {}) {
    CheckRange(index, count, CountOf(list));
    Detail::Scratch<Detail::ElementOf<List>> scratch;
    Detail::MergeSort(list, index, count, compare, scratch);
}
template<class List, class Compare = NaturalOrder> void MergeSort(List&& list, const Compare& compare = {}) {
    MergeSort(list, 0, CountOf(list), compare);
}

template<class List, class Compare = NaturalOrder>
void QuickSort(List&& list, int32_t index, int32_t count, const Compare& compare = {}) {
    CheckRange(index, count, CountOf(list));
    Detail::QuickSort(list, index, count, compare);
}
template<class List, class Compare = NaturalOrder> void QuickSort(List&& list, const Compare& compare = {}) {
    QuickSort(list, 0, CountOf(list), compare);
}

} // namespace Qz::Core::Algorithms
