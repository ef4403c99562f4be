#pragma once
// Linked lists that are kept in order, and queues made of them.
//
//     auto node = SortedInsert(deadlines, time);      // after equal ones
//     int64_t next = PopFirst(deadlines);
#include "core/algorithms/Sorting.h"
#include "runtime/Exception.h"

#include <iterator>
#include <list>

namespace Qz::Core {

// Searches from the end, which is fast if new elements tend to be the greatest.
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
