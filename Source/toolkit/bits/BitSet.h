#pragma once
// A bit set of any length that keeps track of its number of set bits.
//
//     BitSet seen(200);
//     seen.Set(5, true);
//     seen.SetBits(60, 70);                                // bits 60 to 129
//     for (int32_t index : seen.SetBitIndices()) …
//     int32_t next = seen.NextSetBitIndex(6);              // the search includes bit 6; -1 if there is none
//
// Bits outside the set read as clear, and writing to them has no effect.
#include "core/queries/Cursors.h"

#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Qz::Core::Collections {

class BitSet {
public:
    class IndexCursor {
    public:
        IndexCursor(const BitSet& set, bool state) : _set(&set), _state(state) {}
        bool Next() {
            if (_current != -1 || !_isStarted) _current = _set->NextBitIndex(_current + 1, _state);
            _isStarted = true;
            return _current != -1;
        }
        int32_t Current() const { return _current; }

    private:
        const BitSet* _set;
        int32_t _current = -1;
        bool _state;
        bool _isStarted = false;
    };

    BitSet() = default;
    explicit BitSet(int32_t length, bool value = false);
    explicit BitSet(const std::vector<bool>& states);

    // The bytes are 64-bit little-endian words. The first bit of each word is its highest one. If fewer than eight
    // bytes remain at the end, they form a shorter word.
    static BitSet FromBytes(std::span<const uint8_t> bytes);
    std::vector<uint8_t> ToBytes() const; // padded to a multiple of eight bytes

    static BitSet FromBinaryString(std::string_view text); // such as "1011"; any character but '1' is a clear bit
    std::string ToBinaryString() const;

    int32_t Length() const { return _length; }
    void SetLength(int32_t length); // added bits are clear
    void TrimExcess() { _words.shrink_to_fit(); }
    int32_t Cardinality() const { return _cardinality; }
    int32_t CardinalityZeros() const { return _length - _cardinality; }
    bool IsAllClear() const { return _cardinality == 0; }
    bool IsAllSet() const { return _cardinality == _length; }

    bool operator[](int32_t bitIndex) const { return Contains(bitIndex) && (_words[bitIndex >> 6] & BitOf(bitIndex)); }
    void Set(int32_t bitIndex, bool value);
    bool Toggle(int32_t bitIndex); // returns the new state

    bool TestBits(int32_t start, int32_t count) const; // whether any bit in the range is set
    void SetBits(int32_t start, int32_t count);
    void ClearBits(int32_t start, int32_t count);
    void ToggleBits(int32_t start, int32_t count);
    void SetAll(bool value);
    void Clear() { SetAll(false); }

    // If the sets differ in length, bits beyond the end of the shorter one are left unchanged.
    BitSet& And(const BitSet& value);
    BitSet& AndNot(const BitSet& value);
    BitSet& Or(const BitSet& value);
    BitSet& Xor(const BitSet& value);
    BitSet& Not();

    bool operator==(const BitSet&) const = default;
    bool BitwiseEquals(const BitSet& other, int32_t bitsCount) const; // compares the first `bitsCount` bits
    // Whether `other` begins with the bits of this set.
    bool IsSubsetOf(const BitSet& other) const { return _length <= other._length && BitwiseEquals(other, _length); }
    bool IsSupersetOf(const BitSet& other) const { return other.IsSubsetOf(*this); }
    bool Overlaps(const BitSet& other) const;          // whether any bit is set in both, or clear in both
    bool OverlapsSansZeros(const BitSet& other) const; // whether any bit is set in both
    int32_t CompareTo(const BitSet& other) const;      // by length, then by the number of set bits
    int32_t GetHashCode() const { return _length * 23 + 8993 + _cardinality; }

    int32_t NextBitIndex(int32_t start, bool state) const;
    int32_t NextSetBitIndex(int32_t start) const { return NextBitIndex(start, true); }
    int32_t NextClearBitIndex(int32_t start) const { return NextBitIndex(start, false); }
    Enumerable<IndexCursor> SetBitIndices() const { return Enumerable(IndexCursor(*this, true)); }
    Enumerable<IndexCursor> ClearBitIndices() const { return Enumerable(IndexCursor(*this, false)); }

private:
    // Bit 0 is the highest bit of the first word.
    static constexpr uint64_t BitOf(int32_t bitIndex) { return 0x8000000000000000ull >> (bitIndex & 63); }

    bool Contains(int32_t bitIndex) const { return bitIndex >= 0 && bitIndex < _length; }
    void Write(size_t word, uint64_t bits);
    template<class Action> void ForEachWord(int32_t start, int32_t count, const Action& action) const;
    template<class Operation> BitSet& Combine(const BitSet& value, const Operation& operation);

    std::vector<uint64_t> _words; // just enough words for `_length` bits; unused bits are clear
    int32_t _length = 0;
    int32_t _cardinality = 0;
};

} // namespace Qz::Core::Collections
