#pragma once
// Compares the elements of two lists or sequences:
//
//     ElementsEqual(names, others);                   // in the same order
//     HasSameElements(names, others);                 // in any order
//     for (const auto& [name, state] : FindSet(names, others))
//         if (state != SetState::Shared) …            // `name` is in only one of them
//
// Elements are matched one to one: if an element occurs twice in one list and once in the other, it is found once as
// shared and once as unmatched.
#include "runtime/types/Equality.h"
#include "toolkit/queries/Queries.h"

#include <vector>

namespace Qz::Core {

// The sequences that contain an element. The Flush states mean that the other sequence has no unmatched elements left.
enum class SetState : int32_t {
    Shared = 0,
    First = 1,
    Second = 2,
    IntersectDone = 4,
    FlushFirst = IntersectDone | First,
    FlushSecond = IntersectDone | Second,
};

template<class First, class Second, class Equal> class SetCursor {
public:
    using Element = std::remove_cvref_t<decltype(std::declval<const First&>().Current())>;

    SetCursor(First first, Second second, Equal equal)
        : _first(std::move(first)), _second(std::move(second)), _equal(std::move(equal)) {}

    bool Next() {
        if (!std::exchange(_hasBegun, true))
            for (int32_t next = 1; _second.Next(); ++next) _entries.push_back({_second.Current(), next});
        const auto end = static_cast<int32_t>(_entries.size());
        if (!_first.Next()) {
            if (_head == end) return false;
            _current = {_entries[_head].element, SetState::FlushSecond};
            _head = _entries[_head].next;
            return true;
        }
        _current = {_first.Current(), _head == end ? SetState::FlushFirst : SetState::First};
        for (int32_t* at = &_head; *at != end; at = &_entries[*at].next) {
            if (!_equal(_current.first, _entries[*at].element)) continue;
            *at = _entries[*at].next;
            _current.second = SetState::Shared;
            break;
        }
        return true;
    }
    const std::pair<Element, SetState>& Current() const { return _current; }

private:
    // The unmatched elements of the second sequence form a linked list that starts at `_head`. The index
    // `_entries.size()` marks its end.
    struct Entry {
        Element element;
        int32_t next;
    };

    First _first;
    Second _second;
    Equal _equal;
    std::vector<Entry> _entries;
    int32_t _head = 0;
    bool _hasBegun = false;
    std::pair<Element, SetState> _current{};
};

// Yields the elements of the first sequence, then the unmatched elements of the second.
template<class First, class Second, class Equal = Equality>
auto FindSet(First&& first, Second&& second, Equal equal = {}) {
    return Enumerable(
        SetCursor(CursorOver(std::forward<First>(first)), CursorOver(std::forward<Second>(second)), std::move(equal)));
}

template<class First, class Second, class Equal = Equality>
bool HasSameElements(const First& first, const Second& second, Equal equal = {}) {
    return CountOf(first) == CountOf(second) && All(FindSet(first, second, std::move(equal)),
                                                    [](const auto& found) { return found.second == SetState::Shared; });
}

template<class First, class Second, class Equal = Equality>
bool ElementsEqual(const First& first, const Second& second, const Equal& equal = {}) {
    const int32_t count = CountOf(first);
    if (count != CountOf(second)) return false;
    for (int32_t at = 0; at < count; ++at)
        if (!equal(first[at], second[at])) return false;
    return true;
}

} // namespace Qz::Core
