#pragma once
// Iterates over the indexes of a word's set bits, lowest first.
//
//     for (int32_t index : BitIndices(0x21u)) …     // 0, then 5
#include <bit>
#include <concepts>
#include <cstdint>
#include <iterator>

namespace Qz::Core {

template<std::unsigned_integral W> class BitIndices {
public:
    class Iterator {
    public:
        explicit constexpr Iterator(W left) : _left(left) {}
        constexpr int32_t operator*() const { return std::countr_zero(_left); }
        constexpr Iterator& operator++() {
            _left &= _left - 1;
            return *this;
        }
        constexpr bool operator==(std::default_sentinel_t) const { return _left == 0; }

    private:
        W _left;
    };

    explicit constexpr BitIndices(W bits) : _bits(bits) {}

    constexpr Iterator begin() const { return Iterator(_bits); }
    constexpr std::default_sentinel_t end() const { return {}; }

private:
    W _bits;
};

} // namespace Qz::Core
