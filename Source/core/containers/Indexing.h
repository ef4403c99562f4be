#pragma once
// What everything with elements at indexes has in common.
//
//     const T& operator[](int32_t index) const { return _elements[CheckIndex(index, Count())]; }
//     auto begin() const { return IndexWalk(*this); }
//     std::default_sentinel_t end() const { return {}; }
#include <cstdint>
#include <iterator>

namespace Qz::Core {

template<class S> constexpr int32_t CountOf(const S& sequence) {
    if constexpr (requires { sequence.Count(); })
        return static_cast<int32_t>(sequence.Count());
    else
        return static_cast<int32_t>(std::size(sequence));
}

[[noreturn]] void RaiseIndexOutOfRange();

// Gives the index back if there is an element at it, and raises IndexOutOfRangeException if there isn't.
inline int32_t CheckIndex(int32_t index, int32_t count) {
    if (static_cast<uint32_t>(index) >= static_cast<uint32_t>(count)) [[unlikely]]
        RaiseIndexOutOfRange();
    return index;
}

// Raises ArgumentOutOfRangeException, naming "index" or "count", unless a list of `size` elements has the whole range.
void CheckRange(int32_t index, int32_t count, int32_t size);

// Walks through a list by index: what is appended meanwhile is reached too, and nothing that the list does with its
// elements can lead the walk astray.
template<class List> class IndexWalk {
public:
    explicit IndexWalk(List& list) : _list(&list) {}
    decltype(auto) operator*() const { return (*_list)[_at]; }
    IndexWalk& operator++() {
        ++_at;
        return *this;
    }
    bool operator==(std::default_sentinel_t) const { return _at >= _list->Count(); }

private:
    List* _list;
    int32_t _at = 0;
};

} // namespace Qz::Core
