#include "toolkit/bits/BitSet.h"

#include "runtime/Exception.h"
#include "toolkit/bits/Bits.h"

#include <algorithm>

namespace Qz::Core::Collections {

namespace {
constexpr uint64_t cAll = ~uint64_t{0};

// Returns a mask of the first `count` bits of a word, counted from the highest bit.
constexpr uint64_t FirstBits(int64_t count) { return count <= 0 ? 0 : cAll << (64 - count); }
} // namespace

BitSet::BitSet(int32_t length, bool value) {
    SetLength(length);
    SetAll(value);
}

BitSet::BitSet(const std::vector<bool>& states) : BitSet(static_cast<int32_t>(states.size())) {
    for (int32_t i = 0; i < _length; ++i) Set(i, states[i]);
}

BitSet BitSet::FromBytes(std::span<const uint8_t> bytes) {
    if (bytes.size() > INT32_MAX / 8) throw ArgumentOutOfRangeException("bytes");
    BitSet set(static_cast<int32_t>(bytes.size()) * 8);
    for (size_t word = 0; word < set._words.size(); ++word) {
        const auto group = bytes.subspan(word * 8, std::min<size_t>(8, bytes.size() - word * 8));
        uint64_t bits = 0;
        for (uint8_t byte : group) bits = bits >> 8 | uint64_t{byte} << 56;
        set.Write(word, bits);
    }
    return set;
}

std::vector<uint8_t> BitSet::ToBytes() const {
    std::vector<uint8_t> bytes;
    bytes.reserve(_words.size() * 8);
    for (uint64_t word : _words)
        for (int32_t shift = 0; shift < 64; shift += 8) bytes.push_back(static_cast<uint8_t>(word >> shift));
    return bytes;
}

BitSet BitSet::FromBinaryString(std::string_view text) {
    BitSet set(static_cast<int32_t>(text.size()));
    for (int32_t i = 0; i < set._length; ++i) set.Set(i, text[i] == '1');
    return set;
}

std::string BitSet::ToBinaryString() const {
    std::string text(_length, '0');
    for (int32_t index : SetBitIndices()) text[index] = '1';
    return text;
}

void BitSet::SetLength(int32_t length) {
    if (length < 0) throw ArgumentOutOfRangeException("value");
    if (length < _length) ClearBits(length, _length - length);
    _words.resize((int64_t{length} + 63) >> 6);
    _length = length;
}

void BitSet::Write(size_t word, uint64_t bits) {
    _cardinality += Bits::BitCount(bits) - Bits::BitCount(_words[word]);
    _words[word] = bits;
}

void BitSet::Set(int32_t bitIndex, bool value) {
    if ((*this)[bitIndex] != value) Toggle(bitIndex);
}

bool BitSet::Toggle(int32_t bitIndex) {
    if (!Contains(bitIndex)) return false;
    Write(bitIndex >> 6, _words[bitIndex >> 6] ^ BitOf(bitIndex));
    return (*this)[bitIndex];
}

// Calls `action` with the index of each word that overlaps the range, and a mask of the word's bits in the range.
template<class Action> void BitSet::ForEachWord(int32_t start, int32_t count, const Action& action) const {
    const int64_t end = std::min<int64_t>(int64_t{start} + count, _length);
    for (int64_t bit = std::max(start, 0); bit < end; bit = (bit | 63) + 1)
        action(bit >> 6, ~FirstBits(bit & 63) & FirstBits(std::min<int64_t>(end - (bit & ~63), 64)));
}

bool BitSet::TestBits(int32_t start, int32_t count) const {
    uint64_t found = 0;
    ForEachWord(start, count, [&](size_t word, uint64_t mask) { found |= _words[word] & mask; });
    return found != 0;
}
void BitSet::SetBits(int32_t start, int32_t count) {
    ForEachWord(start, count, [&](size_t word, uint64_t mask) { Write(word, _words[word] | mask); });
}
void BitSet::ClearBits(int32_t start, int32_t count) {
    ForEachWord(start, count, [&](size_t word, uint64_t mask) { Write(word, _words[word] & ~mask); });
}
void BitSet::ToggleBits(int32_t start, int32_t count) {
    ForEachWord(start, count, [&](size_t word, uint64_t mask) { Write(word, _words[word] ^ mask); });
}
void BitSet::SetAll(bool value) {
    if (value)
        SetBits(0, _length);
    else
        ClearBits(0, _length);
}

template<class Operation> BitSet& BitSet::Combine(const BitSet& value, const Operation& operation) {
    ForEachWord(0, std::min(_length, value._length), [&](size_t word, uint64_t mask) {
        const uint64_t own = _words[word];
        Write(word, (own & ~mask) | (operation(own, value._words[word]) & mask));
    });
    return *this;
}

BitSet& BitSet::And(const BitSet& value) {
    return Combine(value, [](uint64_t a, uint64_t b) { return a & b; });
}
BitSet& BitSet::AndNot(const BitSet& value) {
    return Combine(value, [](uint64_t a, uint64_t b) { return a & ~b; });
}
BitSet& BitSet::Or(const BitSet& value) {
    return Combine(value, [](uint64_t a, uint64_t b) { return a | b; });
}
BitSet& BitSet::Xor(const BitSet& value) {
    return Combine(value, [](uint64_t a, uint64_t b) { return a ^ b; });
}
BitSet& BitSet::Not() {
    ToggleBits(0, _length);
    return *this;
}

bool BitSet::BitwiseEquals(const BitSet& other, int32_t bitsCount) const {
    const int32_t common = std::min({bitsCount, _length, other._length});
    uint64_t different = 0;
    ForEachWord(0, common,
                [&](size_t word, uint64_t mask) { different |= (_words[word] ^ other._words[word]) & mask; });
    // Bits beyond the end of the shorter set must be clear in the longer one.
    return different == 0 && !TestBits(common, bitsCount - common) && !other.TestBits(common, bitsCount - common);
}

bool BitSet::Overlaps(const BitSet& other) const {
    if (this == &other) return true; // a set overlaps itself, even if it is empty
    uint64_t alike = 0;
    ForEachWord(0, std::min(_length, other._length),
                [&](size_t word, uint64_t mask) { alike |= ~(_words[word] ^ other._words[word]) & mask; });
    return alike != 0;
}

bool BitSet::OverlapsSansZeros(const BitSet& other) const {
    if (this == &other) return true;
    for (size_t word = 0; word < std::min(_words.size(), other._words.size()); ++word)
        if (_words[word] & other._words[word]) return true;
    return false;
}

int32_t BitSet::CompareTo(const BitSet& other) const {
    return _length != other._length ? _length - other._length : _cardinality - other._cardinality;
}

int32_t BitSet::NextBitIndex(int32_t start, bool state) const {
    if (start < 0) throw ArgumentOutOfRangeException("startBitIndex");
    uint64_t wanted = ~FirstBits(start & 63);
    for (size_t word = start >> 6; word < _words.size(); ++word, wanted = cAll) {
        const uint64_t found = (state ? _words[word] : ~_words[word]) & wanted;
        if (!found) continue;
        const int32_t index = static_cast<int32_t>(word * 64) + Bits::LeadingZerosCount(found);
        return index < _length ? index : -1;
    }
    return -1;
}

} // namespace Qz::Core::Collections
