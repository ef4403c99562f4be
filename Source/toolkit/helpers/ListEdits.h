#pragma once
// Removes, partitions and reorders the elements of a list in place.
//
//     RemoveAll(subscribers, id);                                    // fast, but doesn't keep the order
//     RemoveAll(cards, [](const Card& c) { return c.isPlayed; });
//     int32_t split = Partition(offers, isOpen);                     // [0, split) are open
//     SortAndRemoveDuplicates(names);
//
// The elements to remove are specified by a condition, or by a value that they equal. Lists are vectors; RemoveAll also
// accepts a span, and shortens it. To remove elements and keep the order, use std::erase_if.
#include "core/algorithms/Sorting.h"
#include "core/queries/Cursors.h"
#include "runtime/types/Equality.h"

#include <vector>

namespace Qz::Core {

namespace Detail {
template<class T, class Wanted> bool Matches(const T& element, const Wanted& valueOrCondition) {
    if constexpr (std::is_invocable_v<const Wanted&, const T&>)
        return valueOrCondition(element);
    else
        return AreEqual<T>(element, valueOrCondition);
}
template<class L> void SwapElements(L& list, int32_t a, int32_t b) {
    using std::swap;
    if (a != b) swap(list[a], list[b]);
}
} // namespace Detail

// Iterates backwards and fills each gap with the last remaining element. Returns the number of removed elements.
template<class L, class Wanted> int32_t RemoveAll(L& list, const Wanted valueOrCondition) {
    const int32_t count = CountOf(list);
    int32_t kept = count;
    for (int32_t at = count; --at >= 0;)
        if (Detail::Matches(list[at], valueOrCondition)) Detail::SwapElements(list, at, --kept);
    if constexpr (requires { list.first(kept); })
        list = list.first(kept);
    else
        list.erase(list.begin() + kept, list.end());
    return count - kept;
}

// Moves the elements to keep to the front, without changing their order, and returns their number. Checks only the
// first `length` elements. Doesn't shorten the list.
template<class L, class Wanted> int32_t EraseIf(L& list, int32_t length, const Wanted valueOrCondition) {
    int32_t kept = 0;
    for (int32_t at = 0; at < length; ++at)
        if (!Detail::Matches(list[CheckIndex(at, CountOf(list))], valueOrCondition))
            Detail::SwapElements(list, kept++, at);
    return kept;
}
template<class L, class Wanted> int32_t EraseIf(L& list, Wanted valueOrCondition) {
    return EraseIf(list, CountOf(list), std::move(valueOrCondition));
}

// Partitions the `count` elements that begin at `start`: moves the matches to the front, without changing their order.
// Returns the index of the first element that doesn't match.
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

// Removes and returns the last element. Returns T() if the list is empty.
template<class T> T PopLast(std::vector<T>& list) {
    if (list.empty()) return T();
    T last = std::move(list.back());
    list.pop_back();
    return last;
}

// Removes each element that equals its predecessor. Returns the number of removed elements.
template<class T, class Equal = Equality> int32_t RemoveDuplicates(std::vector<T>& list, const Equal& equal = {}) {
    const auto end = std::unique(list.begin(), list.end(), equal);
    const auto removed = static_cast<int32_t>(list.end() - end);
    list.erase(end, list.end());
    return removed;
}
template<class T> int32_t SortAndRemoveDuplicates(std::vector<T>& list) {
    Algorithms::MergeSort(list);
    return RemoveDuplicates(list);
}
// With a comparison, elements are duplicates if it returns 0.
template<class T, class Compare> int32_t SortAndRemoveDuplicates(std::vector<T>& list, const Compare& compare) {
    Algorithms::MergeSort(list, compare);
    return RemoveDuplicates(list, [&](const T& kept, const T& next) { return compare(kept, next) == 0; });
}

} // namespace Qz::Core
