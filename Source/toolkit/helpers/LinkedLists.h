#pragma once
// Inserts elements into sorted linked lists, and removes the first element.
//
//     auto node = SortedInsert(deadlines, time);      // inserts after equal elements
//     int64_t next = PopFirst(deadlines);
#include "core/algorithms/Sorting.h"
#include "runtime/Exception.h"

#include <iterator>
#include <list>

namespace Qz::Core {

// Searches from the end, so inserting an element near the end is fast.
template<class T, class Compare = Algorithms::NaturalOrder>
auto SortedInsert(std::list<T>& list, std::type_identity_t<T> item, const Compare& compare = {}) {
    auto at = list.end();
    while (at != list.begin() && compare(*std::prev(at), item) > 0) --at;
    return list.insert(at, std::move(item));
}

template<class T> T PopFirst(std::list<T>& list) {
    if (list.empty()) throw InvalidOperationException("list is empty");
    T first = std::move(list.front());
    list.pop_front();
    return first;
}

} // namespace Qz::Core
