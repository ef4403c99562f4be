#pragma once
// Binary searches in sorted lists:
//
//     int32_t at = BinarySearch(numbers, 5);
//     int32_t at = BinarySearch(players, id, [](int32_t id, const Player& p) { return id - p.id; });
//     int32_t at = BinarySearch(players, [&](const Player& p) { return id - p.id; });
//     if (at < 0) players.insert(players.begin() + ~at, player);
//
// A comparison returns a negative number if the wanted element sorts before the given one, zero if they match, and a
// positive number otherwise. The result is the index of a match or, if there is none, the bitwise complement of the
// index at which to insert the element. Don't change the search steps: they determine which of several matches is
// found, and callers that insert there depend on it.
//
// The overloads with a range throw ArgumentOutOfRangeException if the range is empty or extends beyond the list.
#include "core/algorithms/Sorting.h"
#include "core/queries/Cursors.h"
#include "runtime/Exception.h"

namespace Qz::Core {

// Searches a range without validating it.
template<class L, class Compare>
int32_t BinarySearchUnchecked(const L& list, int32_t start, int32_t count, const Compare& compare) {
    while (count != 0) {
        const int32_t half = count >> 1;
        const auto order = compare(list[start + half]);
        if (order == 0) return start + half;
        if (order < 0) {
            count = half;
        } else {
            start += half + 1;
            count -= half + 1;
        }
    }
    return ~start;
}

template<class L, class Compare>
int32_t BinarySearch(const L& list, const Compare& compare, int32_t start, int32_t count) {
    if (start < 0 || start >= CountOf(list)) throw ArgumentOutOfRangeException("start");
    if (count < 1 || count > CountOf(list) - start) throw ArgumentOutOfRangeException("count");
    return BinarySearchUnchecked(list, start, count, compare);
}

template<class L, class Key, class Compare>
int32_t BinarySearch(const L& list, const Key& key, const Compare& compare, int32_t start, int32_t count) {
    return BinarySearch(
        list, [&](const auto& element) { return compare(key, element); }, start, count);
}

template<class L, class Key, class Compare>
int32_t BinarySearch(const L& list, const Key& key, const Compare& compare) {
    return BinarySearchUnchecked(list, 0, CountOf(list), [&](const auto& element) { return compare(key, element); });
}

template<class L, class Wanted> int32_t BinarySearch(const L& list, const Wanted& keyOrComparison) {
    if constexpr (std::is_invocable_v<const Wanted&, const ElementOf<L>&>)
        return BinarySearchUnchecked(list, 0, CountOf(list), keyOrComparison);
    else
        return BinarySearch(list, keyOrComparison, Algorithms::NaturalOrder());
}

} // namespace Qz::Core
