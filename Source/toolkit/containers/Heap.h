#pragma once
// Binary heaps: lists that keep the element that sorts first at index 0.
//
//     MinHeap<int32_t> due{5, 3, 8};
//     due.Add(1);
//     while (std::optional<int32_t> next = due.Remove()) …           // 1, 3, 5, 8
//     Heap::Sort(players, byRank);                                   // sorts any list in place; not stable
//
// Comparisons return a negative number, zero or a positive number. The order of iteration is unspecified.
#include "core/algorithms/Sorting.h"
#include "core/containers/Indexing.h"
#include "core/queries/Cursors.h"
#include "runtime/types/Equality.h"

#include <initializer_list>
#include <optional>
#include <vector>

namespace Qz::Core::Collections {

namespace Heap {

// Moves the element at `index` up the heap until its parent doesn't sort after it.
template<class List, class Compare> void HeapUp(List& list, const Compare& compare, int32_t index) {
    auto item = std::move(list[index]);
    for (; index > 0 && compare(item, list[(index - 1) / 2]) < 0; index = (index - 1) / 2)
        list[index] = std::move(list[(index - 1) / 2]);
    list[index] = std::move(item);
}

// Moves the element at `index` down the heap until neither child sorts before it. The heap is the first `count`
// elements of the list.
template<class List, class Compare> void HeapDown(List& list, const Compare& compare, int32_t index, int32_t count) {
    if (index >= count / 2) return;
    auto item = std::move(list[index]);
    while (index < count / 2) {
        int32_t child = 2 * index + 1;
        if (child + 1 < count && compare(list[child + 1], list[child]) <= 0) ++child;
        if (compare(item, list[child]) <= 0) break;
        list[index] = std::move(list[child]);
        index = child;
    }
    list[index] = std::move(item);
}

template<class List, class Compare = Algorithms::NaturalOrder> void Sort(List& list, const Compare& compare = {}) {
    const auto reverse = [&](const auto& a, const auto& b) { return compare(b, a); };
    const int32_t count = CountOf(list);
    for (int32_t i = 1; i < count; ++i) HeapUp(list, reverse, i);
    for (int32_t last = count - 1; last > 0; --last) {
        std::swap(list[0], list[last]);
        HeapDown(list, reverse, 0, last);
    }
}

} // namespace Heap

template<class T, class Compare> class HeapOf {
public:
    explicit HeapOf(Compare compare = {}) : _compare(std::move(compare)) {}
    HeapOf(std::initializer_list<T> values, Compare compare = {}) : HeapOf(std::move(compare)) { AddRange(values); }

    int32_t Count() const { return static_cast<int32_t>(_heap.size()); }
    const T& Root() const { return _heap[CheckIndex(0, Count())]; }
    auto begin() const { return _heap.begin(); }
    auto end() const { return _heap.end(); }

    void Add(T value) {
        _heap.push_back(std::move(value));
        Heap::HeapUp(_heap, _compare, Count() - 1);
    }
    template<class S> void AddRange(const S& values) {
        for (const T& value : values) Add(value);
    }
    // Replaces the root with another element, and returns the old root.
    T Swap(T root) {
        std::swap(_heap[CheckIndex(0, Count())], root);
        Heap::HeapDown(_heap, _compare, 0, Count());
        return root;
    }
    std::optional<T> Remove() {
        if (_heap.empty()) return std::nullopt;
        T last = std::move(_heap.back());
        _heap.pop_back();
        return _heap.empty() ? std::move(last) : Swap(std::move(last));
    }
    // Removes one element that equals `value`. Returns false if there is none.
    bool Remove(const T& value) {
        const int32_t at = IndexOf(value);
        if (at < 0) return false;
        std::swap(_heap[at], _heap.back());
        _heap.pop_back();
        if (at == Count()) return true;
        Heap::HeapDown(_heap, _compare, at, Count());
        Heap::HeapUp(_heap, _compare, at);
        return true;
    }
    void Clear() { _heap.clear(); }

    bool Contains(const T& value) const { return IndexOf(value) >= 0; }
    int32_t IndexOf(const T& value) const {
        int32_t after = 0; // number of consecutive elements that sort after the value
        for (int32_t at = 0; at < Count(); ++at) {
            if (AreEqual(value, _heap[at])) return at;
            if (_compare(_heap[at], value) <= 0)
                after = 0;
            else if (after++ >= (at + 1) / 2)
                return -1; // the remaining elements are descendants of these, so they sort after the value, too
        }
        return -1;
    }

private:
    Compare _compare;
    std::vector<T> _heap;
};

struct ReverseOrder {
    template<class T> int32_t operator()(const T& left, const T& right) const {
        return Algorithms::NaturalOrder()(right, left);
    }
};
template<class T> using MinHeap = HeapOf<T, Algorithms::NaturalOrder>;
template<class T> using MaxHeap = HeapOf<T, ReverseOrder>;

} // namespace Qz::Core::Collections
