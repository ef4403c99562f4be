#pragma once
// Removes, partitions and reorders the elements of a list in place.
//
//     RemoveAll(subscribers, id);                                    // fast, but the rest changes its order
//     RemoveAll(cards, [](const Card& c) { return c.isPlayed; });
//     int32_t split = Partition(offers, isOpen);                     // [0, split) are open
//     SortAndRemoveDuplicates(names);
//
// The elements to remove are given by a condition, or by a value that they equal. Lists are vectors; RemoveAll accepts
// a span, too, and shortens it. To remove and keep the order, use std::erase_if.
#include "core/algorithms/Sorting.h"
#include "core/queries/Cursors.h"
#include "runtime/types/Equality.h"

#include <vector>

namespace Qz::Core {

namespace Detail {
template<class T, class What> bool IsMeant(const T& element, const What& what) {
    if constexpr (std::is_invocable_v<const What&, const T&>)
        return what(element);
    else
        return AreEqual<T>(element, what);
}
template<class L> void SwapElements(L& list, int32_t a, int32_t b) {
    using std::swap;
    if (a != b) swap(list[a], list[b]);
}
} // namespace Detail

// Goes from the last element to the first and fills each gap from the end. Returns how many were removed.
template<class L, class What> int32_t RemoveAll(L& list, const What what) {
    const int32_t count = CountOf(list);
    int32_t kept = count;
    for (int32_t at = count; --at >= 0;)
        if (Detail::IsMeant(list[at], what)) Detail::SwapElements(list, at, --kept);
    if constexpr (requires { list.first(kept); })
        list = list.first(kept);
    else
        list.erase(list.begin() + kept, list.end());
    return count - kept;
}

// Moves the elements to keep to the front, in their order, and returns how many there are. Only checks the first
// `length` elements. The list keeps its length.
template<class L, class What> int32_t EraseIf(L& list, int32_t length, const What what) {
    int32_t kept = 0;
    for (int32_t at = 0; at < length; ++at)
        if (!Detail::IsMeant(list[CheckIndex(at, CountOf(list))], what)) Detail::SwapElements(list, kept++, at);
    return kept;
}
template<class L, class What> int32_t EraseIf(L& list, What what) {
    return EraseIf(list, CountOf(list), std::move(what));
}

// Partitions the `count` elements from `start` on: moves the matches to the front, in their order. Returns the index of
// the first element that doesn't match.
template<class L, class Predicate>
int32_t Partition(L&& list, int32_t start, int32_t count, const Predicate& predicate) {
    int32_t split = start;
    for (int32_t at = start; at < start + count; ++at)
        if (predicate(std::as_const(list[CheckIndex(at, CountOf(list))]))) Detail::SwapElements(list, split++, at);
    return split;
}
template<class L, class Predicate> int32_t Partition(L&& list, const Predicate& predicate) {
    return Partition(list, 0, CountOf(list), predicate);
}

// Moves the first match to the front, and returns whether there is one.
template<class L, class Predicate> bool MoveToFront(L& list, const Predicate& predicate) {
    const auto match = std::find_if(list.begin(), list.end(), predicate);
    if (match == list.end()) return false;
    std::rotate(list.begin(), match, match + 1);
    return true;
}

// Removes and returns the last element; T() if there is none.
template<class T> T PopLast(std::vector<T>& list) {
    if (list.empty()) return T();
    T last = std::move(list.back());
    list.pop_back();
    return last;
}

// Removes each element that equals the one before it.
template<class T, class Equal = Equality> int32_t RemoveDuplicates(std::vector<T>& list, const Equal& equal = {}) {
    const auto end = std::unique(list.begin(), list.end(), equal);
    const auto removed = static_cast<int32_t>(list.end() - end);
    list.erase(end, list.end());
    return removed;
}
template<class T, class Compare = Algorithms::NaturalOrder>
int32_t SortAndRemoveDuplicates(std::vector<T>& list, const Compare& compare = {}) {
    Algorithms::MergeSort(list, compare);
    return RemoveDuplicates(list, [&](const T& kept, const T& next) { return compare(kept, next) == 0; });
}

} // namespace Qz::Core
