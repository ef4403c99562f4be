#pragma once
// Binary searches in sorted lists, and insertions that keep a list sorted.
//
//     int32_t at = OrderedList::UpperBound(entries, draw, [](const Entry& e, int32_t d) { return e.boundary - d; });
//     auto [first, last] = OrderedList::EqualRange(edges, vertex, compareOnDependent);
//     OrderedList::Insert(scores, 5);                            // after equal elements
//
// A list is anything with a count and `list[index]`. Comparisons take an element and the key, and return a negative,
// zero or positive number. The default is the natural order.
#include "core/algorithms/Sorting.h"
#include "core/containers/Indexing.h"
#include "core/queries/Cursors.h"

#include <utility>
#include <vector>

namespace Qz::Core::Collections::OrderedList {

namespace Detail {
// Returns the first index in [start, end) for whose element `isBefore` returns false, or `end` if there is none.
template<class List, class IsBefore>
int32_t PartitionPoint(const List& list, int32_t start, int32_t end, const IsBefore& isBefore) {
    while (start < end) {
        const int32_t middle = start + (end - start) / 2;
        if (isBefore(list[middle]))
            start = middle + 1;
        else
            end = middle;
    }
    return start;
}
} // namespace Detail

// Returns the index of the first element in [start, end) that isn't less than `key`, or `end` if there is none.
template<class List, class Key, class Compare = Algorithms::NaturalOrder>
int32_t LowerBound(const List& list, int32_t start, int32_t end, const Key& key, const Compare& compare = {}) {
    CheckRange(start, end - start, CountOf(list));
    return Detail::PartitionPoint(list, start, end, [&](const auto& element) { return compare(element, key) < 0; });
}
template<class List, class Key, class Compare = Algorithms::NaturalOrder>
int32_t LowerBound(const List& list, const Key& key, const Compare& compare = {}) {
    return LowerBound(list, 0, CountOf(list), key, compare);
}

// Returns the index of the first element in [start, end) that is greater than `key`, or `end` if there is none.
template<class List, class Key, class Compare = Algorithms::NaturalOrder>
int32_t UpperBound(const List& list, int32_t start, int32_t end, const Key& key, const Compare& compare = {}) {
    CheckRange(start, end - start, CountOf(list));
    return Detail::PartitionPoint(list, start, end, [&](const auto& element) { return compare(element, key) <= 0; });
}
template<class List, class Key, class Compare = Algorithms::NaturalOrder>
int32_t UpperBound(const List& list, const Key& key, const Compare& compare = {}) {
    return UpperBound(list, 0, CountOf(list), key, compare);
}

// Returns the range of elements equal to `key`: the index of the first one, and the index after the last one.
template<class List, class Key, class Compare = Algorithms::NaturalOrder>
std::pair<int32_t, int32_t> EqualRange(const List& list, const Key& key, const Compare& compare = {}) {
    const int32_t first = LowerBound(list, key, compare);
    return {first, UpperBound(list, first, CountOf(list), key, compare)};
}

// Inserts an element after all equal ones, and returns its index.
template<class T, class Compare = Algorithms::NaturalOrder>
int32_t Insert(std::vector<T>& list, std::type_identity_t<T> element, const Compare& compare = {}) {
    const int32_t at = UpperBound(list, element, compare);
    list.insert(list.begin() + at, std::move(element));
    return at;
}

// Appends the elements and, if there are any, sorts the whole list.
template<class T, class S, class Compare = Algorithms::NaturalOrder>
void InsertRange(std::vector<T>& list, const S& elements, const Compare& compare = {}) {
    const size_t before = list.size();
    for (auto cursor = CursorOver(elements); cursor.Next();) list.push_back(cursor.Current());
    if (list.size() > before) Algorithms::QuickSort(list, compare);
}

} // namespace Qz::Core::Collections::OrderedList
