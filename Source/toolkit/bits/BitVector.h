#pragma once
// A vector of 32 or 64 bits, stored in one word. Bit 0 is the lowest bit.
//
//     BitVector32 open;
//     open.SetBits(3, 2);                                  // bits 3 and 4
//     open.Set(0, true);
//     for (int32_t index : open.SetBitIndices()) …
//     int32_t first = open.NextSetBitIndex(-1);            // the search begins after the index; -1 if there is none
//
// The index of a single bit is taken modulo the width. Ranges are clipped to the word.
#include "toolkit/bits/BitIndices.h"
#include "toolkit/bits/Bits.h"

#include <algorithm>
#include <compare>
#include <string>

namespace Qz::Core::Collections {

template<Bits::FieldWord W> class BitVector {
public:
    static constexpr int32_t cNumberOfBits = Bits::cBitCount<W>;

    constexpr BitVector() = default;
    explicit constexpr BitVector(W word) : _word(word) {}

    constexpr W Data() const { return _word; }
    constexpr int32_t Length() const { return cNumberOfBits; }
    constexpr int32_t Cardinality() const { return Bits::BitCount(_word); }
    constexpr int32_t CardinalityZeros() const { return cNumberOfBits - Cardinality(); }
    constexpr bool IsAllClear() const { return _word == 0; }
    constexpr bool IsAllSet() const { return _word == cAll; }
    constexpr int32_t TrailingZerosCount() const { return Bits::TrailingZerosCount(_word); }
    constexpr int32_t IndexOfHighestBitSet() const { return Bits::IndexOfHighestBitSet(_word); }

    constexpr bool operator[](int32_t bitIndex) const { return (_word & BitOf(bitIndex)) != 0; }
    constexpr void Set(int32_t bitIndex, bool value) {
        _word = value ? _word | BitOf(bitIndex) : _word & ~BitOf(bitIndex);
    }

    constexpr bool TestBits(int32_t start, int32_t count) const { return (_word & RangeMask(start, count)) != 0; }
    constexpr void SetBits(int32_t start, int32_t count) { _word |= RangeMask(start, count); }
    constexpr void ClearBits(int32_t start, int32_t count) { _word &= ~RangeMask(start, count); }
    constexpr void ToggleBits(int32_t start, int32_t count) { _word ^= RangeMask(start, count); }
    constexpr void SetAll(bool value) { _word = value ? cAll : 0; }
    constexpr void Clear() { _word = 0; }

    friend constexpr BitVector operator&(BitVector a, BitVector b) { return BitVector(a._word & b._word); }
    friend constexpr BitVector operator|(BitVector a, BitVector b) { return BitVector(a._word | b._word); }
    friend constexpr BitVector operator^(BitVector a, BitVector b) { return BitVector(a._word ^ b._word); }
    constexpr BitVector operator~() const { return BitVector(~_word); }

    constexpr int32_t NextBitIndex(int32_t previous, bool state) const {
        const W following = (state ? _word : ~_word) & RangeMask(std::max(previous, -1) + int64_t{1}, cNumberOfBits);
        return following ? Bits::TrailingZerosCount(following) : -1;
    }
    constexpr int32_t NextSetBitIndex(int32_t previous) const { return NextBitIndex(previous, true); }
    constexpr int32_t NextClearBitIndex(int32_t previous) const { return NextBitIndex(previous, false); }
    constexpr BitIndices<W> SetBitIndices() const { return BitIndices<W>(_word); }
    constexpr BitIndices<W> ClearBitIndices() const { return BitIndices<W>(~_word); }

    auto operator<=>(const BitVector&) const = default;
    constexpr int32_t GetHashCode() const {
        if constexpr (cNumberOfBits == 64)
            return static_cast<int32_t>(Bits::GetLowBits(_word) ^ Bits::GetHighBits(_word));
        else
            return static_cast<int32_t>(_word);
    }
    std::string ToString() const { // the highest bit first
        std::string text = "BitVector" + std::to_string(cNumberOfBits) + "{";
        for (int32_t index = cNumberOfBits; --index >= 0;) text += (*this)[index] ? '1' : '0';
        return text + "}";
    }

private:
    static constexpr W cAll = static_cast<W>(~W{0});

    static constexpr W BitOf(int32_t bitIndex) { return W{1} << (bitIndex & (cNumberOfBits - 1)); }
    static constexpr W RangeMask(int64_t start, int64_t count) {
        const int64_t first = std::max<int64_t>(start, 0), end = std::min<int64_t>(start + count, cNumberOfBits);
        return first < end ? Bits::BitCountToMask<W>(static_cast<int32_t>(end - first)) << first : 0;
    }

    W _word = 0;
};

using BitVector32 = BitVector<uint32_t>;
using BitVector64 = BitVector<uint64_t>;

} // namespace Qz::Core::Collections
