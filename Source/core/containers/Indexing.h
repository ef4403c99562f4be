#pragma once
// Helpers for all classes whose elements are accessed by index.
//
//     const T& operator[](int32_t index) const { return _elements[CheckIndex(index, Count())]; }
//     auto begin() const { return IndexIterator(*this); }
//     std::default_sentinel_t end() const { return {}; }
#include <cstdint>
#include <iterator>

namespace Qz::Core {

template<class S>
    requires requires(const S& sequence) { sequence.Count(); } || requires(const S& sequence) { std::size(sequence); }
constexpr int32_t CountOf(const S& sequence) {
    if constexpr (requires { sequence.Count(); })
        return static_cast<int32_t>(sequence.Count());
    else
        return static_cast<int32_t>(std::size(sequence));
}

[[noreturn]] void RaiseIndexOutOfRange();

// Returns `index` if it is valid in a list of `count` elements. Otherwise throws IndexOutOfRangeException.
inline int32_t CheckIndex(int32_t index, int32_t count) {
    if (static_cast<uint32_t>(index) >= static_cast<uint32_t>(count)) [[unlikely]]
        RaiseIndexOutOfRange();
    return index;
}

// Throws ArgumentOutOfRangeException for "index" or "count" if the range exceeds a list of `size` elements.
void CheckRange(int32_t index, int32_t count, int32_t size);

// Iterates over a list by index. Elements appended during the loop are visited, too, and no change to the list
// invalidates the iterator.
template<class List> class IndexIterator {
public:
    explicit IndexIterator(List& list) : _list(&list) {}
    decltype(auto) operator*() const { return (*_list)[_at]; }
    IndexIterator& operator++() {
        ++_at;
        return *this;
    }
    bool operator==(std::default_sentinel_t) const { return _at >= _list->Count(); }

private:
    List* _list;
    int32_t _at = 0;
};

} // namespace Qz::Core
