#pragma once
// A contiguous list with operations for searching, sorting and ranges.
//
//     DynamicArray<Item> items;
//     items.Add({.id = 5}).count = 3;
//     int32_t at = items.FindIndex([&](const Item& item) { return item.id == id; });
//     if (at >= 0) items.SwapBackAndRemove(at);
//     for (Item& item : items) …                          // also visits elements appended during the loop
//
// Invalid indexes throw IndexOutOfRangeException, and invalid ranges throw ArgumentOutOfRangeException. References and
// spans are valid until the next addition. Searches return -1 if nothing matches. Ranges are passed as an index and a
// count. Backward searches start at the index and go down.
#include "core/containers/Indexing.h"
#include "core/containers/OrderedList.h"
#include "runtime/Exception.h"
#include "runtime/types/Array.h"

#include <initializer_list>
#include <span>

namespace Qz::Core::Collections {

template<class T> class DynamicArray;

// Implements the list operations on top of any Storage with the interface of std::vector.
template<class T, class Storage> class ArrayOver {
public:
    using value_type = T;

    ArrayOver() = default;
    explicit ArrayOver(int32_t capacity) { EnsureCapacity(capacity); }
    ArrayOver(std::initializer_list<T> elements) : _elements(elements) {}

    int32_t Count() const { return static_cast<int32_t>(_elements.size()); }
    int32_t Capacity() const { return static_cast<int32_t>(_elements.capacity()); }
    void EnsureCapacity(int32_t capacity) {
        if (capacity < 0) throw ArgumentOutOfRangeException("capacity");
        if (capacity > Capacity()) _elements.reserve(std::max(size_t(capacity), 2 * _elements.capacity()));
    }
    void TrimExcess() { _elements.shrink_to_fit(); }

    T& operator[](int32_t index) { return _elements[CheckIndex(index, Count())]; }
    const T& operator[](int32_t index) const { return _elements[CheckIndex(index, Count())]; }
    T& Front() { return (*this)[0]; }
    T& Back() { return (*this)[Count() - 1]; }

    auto begin() { return IndexIterator(*this); }
    auto begin() const { return IndexIterator(*this); }
    std::default_sentinel_t end() const { return {}; }

    std::span<T> AsSpan() { return {_elements.data(), _elements.size()}; }
    std::span<const T> AsSpan() const { return {_elements.data(), _elements.size()}; }
    Array<T> ToArray() const { return Array<T>(_elements.begin(), _elements.end()); }

    // Return a reference to the new element, or a span of the new elements.
    T& Add(T element) { return _elements.emplace_back(std::move(element)); }
    T& Insert(int32_t index, T element) {
        CheckIndex(index, Count() + 1);
        return *_elements.insert(_elements.begin() + index, std::move(element));
    }
    std::span<T> AddCount(int32_t count) { // adds value-initialized elements for the caller to fill
        const int32_t before = Count();
        if (count < 0) throw ArgumentOutOfRangeException("incomingCount");
        _elements.resize(_elements.size() + count);
        return AsSpan().subspan(before);
    }
    template<class S> std::span<T> AddRange(const S& elements) { return InsertRange(Count(), elements); }
    template<class S> std::span<T> InsertRange(int32_t index, const S& elements) {
        CheckIndex(index, Count() + 1);
        std::vector<T> added; // copied first, because `elements` may refer to this list
        for (auto cursor = CursorOver(elements); cursor.Next();) added.push_back(cursor.Current());
        _elements.insert(_elements.begin() + index, std::make_move_iterator(added.begin()),
                         std::make_move_iterator(added.end()));
        return AsSpan().subspan(index, added.size());
    }

    bool Remove(const T& element) {
        const int32_t at = IndexOf(element);
        if (at >= 0) RemoveAt(at);
        return at >= 0;
    }
    void RemoveAt(int32_t index) {
        [[maybe_unused]] const T removed = std::move((*this)[index]); // destroyed last, because ~T() may use this list
        _elements.erase(_elements.begin() + index);
    }
    void RemoveRange(int32_t index, int32_t count) {
        if (count <= 0) return;
        CheckRange(index, count, Count());
        Erase(index, index + count);
    }
    // Removes and returns an element, and moves the last element into its place.
    T SwapBackAndRemove(int32_t index) {
        T& place = (*this)[index];
        T removed = std::move(place);
        if (index != Count() - 1) place = std::move(_elements.back());
        _elements.pop_back();
        return removed;
    }
    // Removes all elements for which `match` returns true, and returns their number. Calls `match` once per element, in
    // order. If it throws, the elements matched so far are removed and the others stay.
    template<class Match> int32_t RemoveAll(const Match& match) {
        int32_t kept = 0, at = 0;
        try {
            for (; at < Count(); ++at) {
                if (match(std::as_const(_elements[at]))) continue;
                if (kept != at) std::swap(_elements[kept], _elements[at]);
                ++kept;
            }
        } catch (...) {
            Erase(kept, at);
            throw;
        }
        Erase(kept, at);
        return at - kept;
    }
    void Clear() { Erase(0, Count()); }

    bool Contains(const T& element) const { return IndexOf(element) >= 0; }
    int32_t IndexOf(const T& element) const { return IndexOf(element, 0, Count()); }
    int32_t IndexOf(const T& element, int32_t index) const { return IndexOf(element, index, Count() - index); }
    int32_t IndexOf(const T& element, int32_t index, int32_t count) const {
        if (Count() == 0) return -1; // even if the range is invalid
        return FindIndex(index, count, [&](const T& other) { return AreEqual(element, other); });
    }
    int32_t LastIndexOf(const T& element) const { return LastIndexOf(element, Count() - 1, Count()); }
    int32_t LastIndexOf(const T& element, int32_t index) const { return LastIndexOf(element, index, index + 1); }
    int32_t LastIndexOf(const T& element, int32_t index, int32_t count) const {
        if (Count() == 0) return -1;
        return FindLastIndex(index, count, [&](const T& other) { return AreEqual(element, other); });
    }

    template<class Match> int32_t FindIndex(const Match& match) const { return FindIndex(0, Count(), match); }
    template<class Match> int32_t FindIndex(int32_t index, const Match& match) const {
        return FindIndex(index, Count() - index, match);
    }
    template<class Match> int32_t FindIndex(int32_t index, int32_t count, const Match& match) const {
        if (count <= 0) return -1;
        CheckRange(index, count, Count());
        for (const int32_t end = index + count; index < end; ++index)
            if (match((*this)[index])) return index;
        return -1;
    }
    template<class Match> int32_t FindLastIndex(const Match& match) const {
        return FindLastIndex(Count() - 1, Count(), match);
    }
    template<class Match> int32_t FindLastIndex(int32_t index, const Match& match) const {
        return FindLastIndex(index, index + 1, match);
    }
    template<class Match> int32_t FindLastIndex(int32_t index, int32_t count, const Match& match) const {
        if (count <= 0) return -1;
        CheckRange(index - count + 1, count, Count());
        for (const int32_t end = index - count; index > end; --index)
            if (match((*this)[index])) return index;
        return -1;
    }

    template<class Match> bool Exists(const Match& match) const { return FindIndex(match) >= 0; }
    template<class Match> bool TrueForAll(const Match& match) const {
        return !Exists([&](const T& element) { return !match(element); });
    }
    // Returns the first matching element, or T() if there is none.
    template<class Match> T Find(const Match& match) const { return ElementAt(FindIndex(match)); }
    template<class Match> T FindLast(const Match& match) const { return ElementAt(FindLastIndex(match)); }
    template<class Match> DynamicArray<T> FindAll(const Match& match) const {
        DynamicArray<T> found;
        for (const T& element : *this)
            if (match(element)) found.Add(element);
        return found;
    }
    template<class Convert> auto ConvertAll(const Convert& convert) const {
        DynamicArray<std::remove_cvref_t<decltype(convert((*this)[0]))>> converted(Count());
        for (const T& element : *this) converted.Add(convert(element));
        return converted;
    }
    template<class Action> void ForEach(const Action& action) {
        for (T& element : *this) action(element);
    }

    // Equal elements keep their order. A range that extends beyond the end of the list is truncated.
    template<class Compare = Algorithms::NaturalOrder> void Sort(const Compare& compare = {}) {
        Algorithms::MergeSort(_elements, compare);
    }
    template<class Compare = Algorithms::NaturalOrder>
    void Sort(int32_t index, int32_t count, const Compare& compare = {}) {
        count = std::min(count, Count() - index);
        if (index < Count() && count != 0) Algorithms::MergeSort(_elements, index, count, compare);
    }
    void Sort(int32_t index) { Sort(index, Count() - index); }
    template<std::invocable<const T&, const T&> Compare> void Sort(int32_t index, const Compare& compare) {
        Sort(index, Count() - index, compare);
    }
    // Returns the index of an equal element in a sorted list. If there is none, returns ~index, where `index` is the
    // insertion point.
    template<class Compare = Algorithms::NaturalOrder>
    int32_t BinarySearch(const T& element, const Compare& compare = {}) const {
        return BinarySearch(0, Count(), element, compare);
    }
    // Searches a range of the list. Only that range must be sorted.
    template<class Compare = Algorithms::NaturalOrder>
    int32_t BinarySearch(int32_t index, int32_t count, const T& element, const Compare& compare = {}) const {
        const int32_t at = OrderedList::LowerBound(*this, index, index + count, element, compare);
        return at < index + count && compare((*this)[at], element) == 0 ? at : ~at;
    }
    void Reverse() { Reverse(0, Count()); }
    void Reverse(int32_t index, int32_t count) {
        CheckRange(index, count, Count());
        std::reverse(_elements.begin() + index, _elements.begin() + index + count);
    }

private:
    void Erase(int32_t start, int32_t end) {
        const auto first = _elements.begin() + start, last = _elements.begin() + end;
        std::vector<T> removed; // destroyed last, as in RemoveAt
        if constexpr (!std::is_trivially_destructible_v<T>)
            removed.assign(std::make_move_iterator(first), std::make_move_iterator(last));
        _elements.erase(first, last);
    }
    T ElementAt(int32_t index) const { return index < 0 ? T() : _elements[index]; }

    Storage _elements;
};

template<class T> class DynamicArray : public ArrayOver<T, std::vector<T>> {
public:
    using ArrayOver<T, std::vector<T>>::ArrayOver;
};

} // namespace Qz::Core::Collections
