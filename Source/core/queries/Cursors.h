#pragma once
// Cursors iterate over elements. A cursor may also filter, transform or combine the elements of other cursors. Queries
// are built from cursors: see toolkit/queries/Queries.h.
//
//     for (auto cursor = CursorOver(cards); cursor.Next();) Show(cursor.Current());
//
// Cursors read lists by index, so a list may grow during the loop: appended elements are visited, too. An Enumerable
// holds a cursor in its initial position, so it can be iterated over any number of times. A class with its own kind of
// cursor returns it as an Enumerable: `Enumerable<SetBitCursor> SetBits() const`.
#include "core/containers/Indexing.h"

#include <algorithm>
#include <concepts>
#include <cstdint>
#include <functional>
#include <iterator>
#include <optional>
#include <type_traits>
#include <utility>

namespace Qz::Core {

// A source with a count, whose elements can be read by index. A map with numeric keys isn't a list, because it yields
// entries.
template<class S>
concept IsList = requires(const S& list, int32_t index) {
    CountOf(list);
    { list[index] } -> std::same_as<decltype(*std::begin(list))>;
};

// The number of elements that a cursor yields from its start: exact, an upper limit or unknown.
struct Extent {
    static constexpr int32_t cUnknown = -1;

    int32_t maxCount = cUnknown;
    bool isExact = false;

    constexpr Extent Between(int32_t start, int32_t end) const {
        return maxCount == cUnknown ? *this : Extent{std::max(std::min(end, maxCount) - start, 0), isExact};
    }
};

template<class C> Extent ExtentOf(const C& cursor) {
    if constexpr (requires { cursor.GetExtent(); })
        return cursor.GetExtent();
    else
        return {};
}

// Returns a holder for the source of a cursor. An lvalue is held by reference, and must outlive the cursor. A temporary
// is moved into the holder.
template<class S> auto HoldSource(S&& source) {
    if constexpr (std::is_lvalue_reference_v<S>)
        return std::cref(source);
    else
        return std::remove_cv_t<S>(std::move(source));
}
template<class Held> using SourceIn = const std::unwrap_reference_t<Held>&;

// Yields the elements in [start, end) of a list.
template<class Held> class ListCursor {
public:
    explicit ListCursor(Held list, int32_t start = 0, int32_t end = INT32_MAX)
        : _list(std::move(list)), _start(std::max(start, 0)), _end(end), _next(_start) {}

    bool Next() {
        if (_next >= _end || _next >= CountOf(List())) return false;
        ++_next;
        return true;
    }
    decltype(auto) Current() const { return List()[_next - 1]; }
    Extent GetExtent() const { return Extent{CountOf(List()), true}.Between(_start, _end); }

private:
    SourceIn<Held> List() const { return _list; }

    Held _list;
    int32_t _start;
    int32_t _end;
    int32_t _next;
};

// Yields the elements of any sequence with begin() and end(). The sequence is held by reference, and begin() is called
// by the first Next().
template<class S> class SequenceCursor {
public:
    explicit SequenceCursor(const S& sequence) : _sequence(&sequence) {}

    bool Next() {
        if (!_at)
            _at.emplace(std::begin(*_sequence));
        else if (*_at != std::end(*_sequence))
            ++*_at;
        return *_at != std::end(*_sequence);
    }
    decltype(auto) Current() const { return **_at; }
    Extent GetExtent() const {
        if constexpr (requires { CountOf(*_sequence); })
            return {CountOf(*_sequence), true};
        else
            return {};
    }

private:
    const S* _sequence;
    std::optional<decltype(std::begin(std::declval<const S&>()))> _at;
};

template<class C, class Predicate> class WhereCursor {
public:
    WhereCursor(C source, Predicate predicate) : _source(std::move(source)), _predicate(std::move(predicate)) {}

    bool Next() {
        while (_source.Next())
            if (_predicate(_source.Current())) return true;
        return false;
    }
    decltype(auto) Current() const { return _source.Current(); }
    Extent GetExtent() const { return {ExtentOf(_source).maxCount, false}; }

private:
    C _source;
    Predicate _predicate;
};

// Calls the selector whenever an element is read, but never for elements that are skipped.
template<class C, class Selector> class SelectCursor {
public:
    SelectCursor(C source, Selector selector) : _source(std::move(source)), _selector(std::move(selector)) {}

    bool Next() { return _source.Next(); }
    decltype(auto) Current() const { return _selector(_source.Current()); }
    Extent GetExtent() const { return ExtentOf(_source); }

private:
    C _source;
    Selector _selector;
};

// Yields the elements in [start, end) of another cursor, and never advances that cursor beyond `end`.
template<class C> class SliceCursor {
public:
    SliceCursor(C source, int32_t start, int32_t end)
        : _source(std::move(source)), _start(std::max(start, 0)), _end(end), _passed(_start < end ? 0 : end) {}

    bool Next() {
        do {
            if (_passed >= _end) return false;
            if (!_source.Next()) {
                _passed = _end;
                return false;
            }
        } while (++_passed <= _start);
        return true;
    }
    decltype(auto) Current() const { return _source.Current(); }
    Extent GetExtent() const { return ExtentOf(_source).Between(_start, _end); }

private:
    C _source;
    int32_t _start;
    int32_t _end;
    int32_t _passed;
};

template<class First, class Second> class ConcatCursor {
public:
    ConcatCursor(First first, Second second) : _first(std::move(first)), _second(std::move(second)) {}

    bool Next() {
        if (_isInFirst && _first.Next()) return true;
        _isInFirst = false;
        return _second.Next();
    }
    decltype(auto) Current() const { return _isInFirst ? _first.Current() : _second.Current(); }
    Extent GetExtent() const {
        const Extent first = ExtentOf(_first), second = ExtentOf(_second);
        if (first.maxCount == Extent::cUnknown || second.maxCount == Extent::cUnknown) return {};
        return {first.maxCount + second.maxCount, first.isExact && second.isExact};
    }

private:
    First _first;
    Second _second;
    bool _isInFirst = true;
};

template<class C> class Enumerable {
public:
    // Lets a `for` loop iterate over a cursor.
    class Iterator {
    public:
        explicit Iterator(C cursor) : _cursor(std::move(cursor)), _hasCurrent(_cursor.Next()) {}
        decltype(auto) operator*() const { return _cursor.Current(); }
        Iterator& operator++() {
            _hasCurrent = _cursor.Next();
            return *this;
        }
        bool operator==(std::default_sentinel_t) const { return !_hasCurrent; }

    private:
        C _cursor;
        bool _hasCurrent;
    };

    explicit Enumerable(C cursor) : _cursor(std::move(cursor)) {}

    Iterator begin() const { return Iterator(_cursor); }
    std::default_sentinel_t end() const { return {}; }

    const C& GetCursor() const& { return _cursor; }
    C GetCursor() && { return std::move(_cursor); }

    // Returns the number of elements if it is known without iterating.
    std::optional<int32_t> TryGetCount() const {
        const Extent extent = ExtentOf(_cursor);
        return extent.isExact ? std::optional(extent.maxCount) : std::nullopt;
    }
    std::optional<int32_t> TryGetMaxCount() const {
        const Extent extent = ExtentOf(_cursor);
        return extent.maxCount != Extent::cUnknown ? std::optional(extent.maxCount) : std::nullopt;
    }

private:
    C _cursor;
};

template<class S> inline constexpr bool cIsEnumerable = false;
template<class C> inline constexpr bool cIsEnumerable<Enumerable<C>> = true;

template<class S> auto CursorOver(S&& source) {
    using Bare = std::remove_cvref_t<S>;
    if constexpr (cIsEnumerable<Bare>) {
        return std::forward<S>(source).GetCursor();
    } else if constexpr (IsList<Bare>) {
        return ListCursor(HoldSource(std::forward<S>(source)));
    } else {
        static_assert(std::is_lvalue_reference_v<S>, "Only lists can be taken over: give this sequence a name");
        return SequenceCursor<Bare>(source);
    }
}

template<class S> using ElementOf = std::remove_cvref_t<decltype(CursorOver(std::declval<const S&>()).Current())>;

} // namespace Qz::Core
