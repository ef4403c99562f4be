#pragma once
// Lazy queries over lists and other sequences. Where, Select, Take and similar functions return queries that are
// evaluated only when they are iterated:
//
//     for (const Card& card : Where(cards, [](const Card& c) { return c.isOpen; })) …
//     Array<int32_t> prices = ToArray(Select(Take(offers, 3), [](const Offer& o) { return o.price; }));
//     int32_t spent = Sum(Where(offers, isBought), [](const Offer& o) { return o.price; });
//
// The source can be a list, a span, an array, a set, a dictionary or another query. It must outlive the query, unless
// it is a temporary. Counts and positions are int32_t, and positions outside the source are ignored. Comparisons return
// a negative number, zero or a positive number.
#include "core/algorithms/Sorting.h"
#include "core/queries/Cursors.h"
#include "runtime/Exception.h"
#include "runtime/types/Array.h"

namespace Qz::Core {

template<class S> auto ToEnumerable(S&& source) { return Enumerable(CursorOver(std::forward<S>(source))); }

template<class S, class Predicate> auto Where(S&& source, Predicate predicate) {
    return Enumerable(WhereCursor(CursorOver(std::forward<S>(source)), std::move(predicate)));
}
template<class S, class Selector> auto Select(S&& source, Selector selector) {
    return Enumerable(SelectCursor(CursorOver(std::forward<S>(source)), std::move(selector)));
}
template<class First, class Second> auto Concat(First&& first, Second&& second) {
    return Enumerable(ConcatCursor(CursorOver(std::forward<First>(first)), CursorOver(std::forward<Second>(second))));
}

namespace Detail {
// If the source is a list, elements that are appended after this call aren't included.
template<class S> auto PartOf(S&& source, int32_t start, int64_t end) {
    const auto last = static_cast<int32_t>(std::clamp<int64_t>(end, 0, INT32_MAX));
    if constexpr (IsList<std::remove_cvref_t<S>>) {
        const int32_t count = CountOf(source);
        return Enumerable(ListCursor(HoldSource(std::forward<S>(source)), start, std::min(last, count)));
    } else {
        return Enumerable(SliceCursor(CursorOver(std::forward<S>(source)), start, last));
    }
}
} // namespace Detail

template<class S> auto Take(S&& source, int32_t count) { return Detail::PartOf(std::forward<S>(source), 0, count); }
template<class S> auto Skip(S&& source, int32_t count) {
    return Detail::PartOf(std::forward<S>(source), count, INT32_MAX);
}
template<class S> auto TakeSlice(S&& source, int32_t start, int32_t count) {
    return Detail::PartOf(std::forward<S>(source), start, int64_t{start} + count);
}
// Returns the elements from `start` up to, but not including, `end`. Negative indexes count from the end of the list.
template<class L> auto Slice(L&& list, int32_t start, int32_t end) {
    const int32_t count = CountOf(list);
    return Detail::PartOf(std::forward<L>(list), start < 0 ? start + count : start, end < 0 ? end + count : end);
}

namespace Detail {
template<class List, class S> List Collect(S&& source) {
    auto cursor = CursorOver(std::forward<S>(source));
    List list;
    list.reserve(static_cast<size_t>(std::max(ExtentOf(cursor).maxCount, 0)));
    while (cursor.Next()) list.push_back(cursor.Current());
    return list;
}
} // namespace Detail

template<class S> auto ToList(S&& source) {
    return Detail::Collect<std::vector<ElementOf<S>>>(std::forward<S>(source));
}
template<class S> auto ToArray(S&& source) {
    auto array = Detail::Collect<Array<ElementOf<S>>>(std::forward<S>(source));
    array.shrink_to_fit();
    return array;
}
template<class S, class Selector> auto Transform(S&& source, Selector selector) {
    return ToArray(Select(std::forward<S>(source), std::move(selector)));
}

// Overwrites the elements of `target`, beginning at `start`, with the results of `selector`. Returns the number of
// results.
template<class S, class Target, class Selector>
int32_t CopySelected(S&& source, Target& target, Selector selector, int32_t start = 0) {
    auto cursor = CursorOver(std::forward<S>(source));
    int32_t at = start;
    for (; cursor.Next(); ++at) {
        if (at < 0 || at >= CountOf(target)) throw IndexOutOfRangeException();
        target[at] = selector(cursor.Current());
    }
    return at - start;
}

// Copies only the first `count` elements of the source, but returns the size of the whole source.
template<class S, class Target, class Selector>
int32_t CopySelected(const S& source, Target& target, Selector selector, int32_t start, int32_t count) {
    CopySelected(Take(source, count), target, std::move(selector), start);
    return CountOf(source);
}

template<class S, class Predicate> bool Any(S&& source, Predicate predicate) {
    for (auto cursor = CursorOver(std::forward<S>(source)); cursor.Next();)
        if (predicate(cursor.Current())) return true;
    return false;
}
template<class S> bool Any(S&& source) { return CursorOver(std::forward<S>(source)).Next(); }

template<class S, class Predicate> bool All(S&& source, Predicate predicate) {
    for (auto cursor = CursorOver(std::forward<S>(source)); cursor.Next();)
        if (!predicate(cursor.Current())) return false;
    return true;
}

template<class S> int32_t Count(S&& source) {
    auto cursor = CursorOver(std::forward<S>(source));
    if (const Extent extent = ExtentOf(cursor); extent.isExact) return extent.maxCount;
    int32_t count = 0;
    while (cursor.Next()) ++count;
    return count;
}
template<class S, class Predicate> int32_t Count(S&& source, Predicate predicate) {
    return Count(Where(std::forward<S>(source), std::move(predicate)));
}

template<class S, class Result, class Aggregator> Result Aggregate(S&& source, Result seed, Aggregator aggregator) {
    for (auto cursor = CursorOver(std::forward<S>(source)); cursor.Next();)
        seed = aggregator(std::move(seed), cursor.Current());
    return seed;
}

// The sum has the type of the elements, and wraps on overflow.
template<class S> ElementOf<S> Sum(S&& source) {
    ElementOf<S> sum{};
    for (auto cursor = CursorOver(std::forward<S>(source)); cursor.Next();)
        sum = static_cast<ElementOf<S>>(sum + cursor.Current());
    return sum;
}
template<class S, class Selector> auto Sum(S&& source, Selector selector) {
    return Sum(Select(std::forward<S>(source), std::move(selector)));
}

// Returns the position of the first match, or -1.
template<class S, class Predicate> int32_t FindIndex(S&& source, Predicate predicate) {
    auto cursor = CursorOver(std::forward<S>(source));
    for (int32_t at = 0; cursor.Next(); ++at)
        if (predicate(cursor.Current())) return at;
    return -1;
}
// Calls `action` for each element until it returns false, and returns the position of that element. If `action` never
// returns false, the result is the number of elements, or -1 if there are none.
template<class S, class Action> int32_t ForEachUntil(S&& source, Action action) {
    auto cursor = CursorOver(std::forward<S>(source));
    if (!cursor.Next()) return -1;
    int32_t at = 0;
    while (action(cursor.Current())) {
        ++at;
        if (!cursor.Next()) break;
    }
    return at;
}
template<class L, class Predicate> int32_t FindLastIndex(const L& list, Predicate predicate) {
    for (int32_t at = CountOf(list); --at >= 0;)
        if (predicate(list[at])) return at;
    return -1;
}

template<class S> std::optional<ElementOf<S>> FirstOrNullable(S&& source) {
    auto cursor = CursorOver(std::forward<S>(source));
    if (!cursor.Next()) return std::nullopt;
    return cursor.Current();
}
template<class S, class Predicate> std::optional<ElementOf<S>> FirstOrNullable(S&& source, Predicate predicate) {
    return FirstOrNullable(Where(std::forward<S>(source), std::move(predicate)));
}

// Returns the smallest of `initial` and the results of `selector`.
template<class S, class T, class Selector, class Compare = Algorithms::NaturalOrder>
T Min(S&& source, T initial, Selector selector, const Compare& compare = {}) {
    for (auto cursor = CursorOver(std::forward<S>(source)); cursor.Next();)
        if (T value = selector(cursor.Current()); compare(value, initial) < 0) initial = std::move(value);
    return initial;
}

// Returns the element for which `selector` returns the greatest result, together with that result. If there are
// several, returns the first one. If the source is empty, returns default values.
template<class S, class Selector, class Compare = Algorithms::NaturalOrder>
auto MaxOrDefaultSelected(S&& source, Selector selector, const Compare& compare = {}) {
    auto cursor = CursorOver(std::forward<S>(source));
    using Key = std::remove_cvref_t<decltype(selector(cursor.Current()))>;
    std::pair<ElementOf<S>, Key> best{};
    for (bool isFirst = true; cursor.Next(); isFirst = false) {
        Key key = selector(cursor.Current());
        if (isFirst || compare(key, best.second) > 0) best = {cursor.Current(), std::move(key)};
    }
    return best;
}

} // namespace Qz::Core
