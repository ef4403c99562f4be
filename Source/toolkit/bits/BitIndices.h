#pragma once
// The indexes of the bits that are set in a word, lowest first.
//
//     for (int32_t index : BitIndices(0x21u)) …     // 0, then 5
#include <bit>
#include <concepts>
#include <cstdint>
#include <iterator>

namespace Qz::Core {

template<std::unsigned_integral W> class BitIndices {
public:
    class Walk {
    public:
        explicit constexpr Walk(W left) : _left(left) {}
        constexpr int32_t operator*() const { return std::countr_zero(_left); }
        constexpr Walk& operator++() {
            _left &= _left - 1;
            return *this;
        }
        constexpr bool operator==(std::default_sentinel_t) const { return _left == 0; }

    private:
        W _left;
    };

    explicit constexpr BitIndices(W bits) : _bits(bits) {}

    constexpr Walk begin() const { return Walk(_bits); }
    constexpr std::default_sentinel_t end() const { return {}; }

private:
    W _bits;
};

} // namespace Qz::Core
