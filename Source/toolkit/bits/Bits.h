#pragma once
// Counts, masks and packs bits in unsigned words of 8 to 64 bits.
//
//     uint32_t mask = Bits::BitCountToMask<uint32_t>(3);       // 0x7
//     uint32_t word = Bits::BitEncode(5u, 0u, 4, mask);        // 5 at bits 4 to 6
//     int32_t next = 0;                                        // index of the next field's first bit
//     uint32_t kind = Bits::BitDecodeNext(word, next, mask);   // reads a field, and advances `next` to 3
//
// Shift counts are taken modulo the width of the word, or modulo 32 for narrower words, so every count is valid.
// BitCountToMask(0) returns a mask with all bits set.
#include "core/containers/Indexing.h"

#include <algorithm>
#include <bit>
#include <concepts>
#include <cstdint>
#include <span>
#include <type_traits>

namespace Qz::Core::Bits {

template<std::unsigned_integral W> inline constexpr int32_t cBitCount = 8 * sizeof(W);

namespace Detail {
// Words of less than 32 bits are widened to 32 bits, shifted, and truncated.
template<class W> using Shifted = std::conditional_t<(sizeof(W) < 4), uint32_t, W>;
template<class W> constexpr W ShiftLeft(W bits, int32_t count) {
    return static_cast<W>(Shifted<W>{bits} << (count & (cBitCount<Shifted<W>> - 1)));
}
template<class W> constexpr W ShiftRight(W bits, int32_t count) {
    return static_cast<W>(Shifted<W>{bits} >> (count & (cBitCount<Shifted<W>> - 1)));
}
} // namespace Detail

constexpr uint32_t GetHighBits(uint64_t bits) { return static_cast<uint32_t>(bits >> 32); }
constexpr uint32_t GetLowBits(uint64_t bits) { return static_cast<uint32_t>(bits); }

template<std::unsigned_integral W> constexpr int32_t BitCount(W bits) { return std::popcount(bits); }
template<std::unsigned_integral W> constexpr int32_t LeadingZerosCount(W bits) { return std::countl_zero(bits); }
template<std::unsigned_integral W> constexpr int32_t TrailingZerosCount(W bits) { return std::countr_zero(bits); }
template<std::unsigned_integral W> constexpr int32_t IndexOfHighestBitSet(W bits) { // 0 if no bit is set
    return bits ? static_cast<int32_t>(std::bit_width(bits)) - 1 : 0;
}

// Returns a mask of the lowest `bitCount` bits.
template<std::unsigned_integral W> constexpr W BitCountToMask(int32_t bitCount) {
    return Detail::ShiftRight<W>(static_cast<W>(~W{0}), -bitCount & (cBitCount<W> - 1));
}

// An enumeration of `maxValue` values (at least two) can be stored as a number or as flags. GetMaxEnumBits and
// GetBitmaskEnum return the width and the mask of the number. GetBitmaskFlags returns the mask of the flags: one for
// each value except the first.
template<std::unsigned_integral W> constexpr int32_t GetMaxEnumBits(W maxValue) {
    return IndexOfHighestBitSet(static_cast<W>(maxValue - 1)) + 1;
}
template<std::unsigned_integral W> constexpr W GetBitmaskEnum(W maxValue) {
    return BitCountToMask<W>(GetMaxEnumBits(maxValue));
}
template<std::unsigned_integral W> constexpr W GetBitmaskFlags(W maxValue) {
    return BitCountToMask<W>(static_cast<int32_t>(maxValue - 1));
}

template<std::unsigned_integral W> struct EncodingTraits {
    int32_t bitCount;
    W bitMask;
};
// A noneable value ranges from -1 (none) to maxValue - 1. It is stored as the value plus 1.
template<std::unsigned_integral W> constexpr EncodingTraits<W> GetNoneableEncodingTraits(W maxValue) {
    const int32_t bitCount = GetMaxEnumBits(static_cast<W>(maxValue + 1));
    return {bitCount, BitCountToMask<W>(bitCount)};
}

// The following functions locate bits that are stored in an array of words.
enum class EndianFormat : int32_t {
    LittleEndian = 0, // bit 0 is the lowest bit of the first word
    BigEndian = 1,    // bit 0 is the highest bit of the first word
};

struct VectorCursor {
    int32_t index;
    int32_t bitOffset;
    bool operator==(const VectorCursor&) const = default;
};

template<std::unsigned_integral W> constexpr int32_t VectorIndex(int32_t bitIndex) {
    return bitIndex >> std::countr_zero(sizeof(W) * 8);
}
template<std::unsigned_integral W> constexpr int32_t VectorLength(int32_t bitCount) {
    return VectorIndex<W>(bitCount + cBitCount<W> - 1);
}
template<std::unsigned_integral W> constexpr int32_t VectorBitIndex(int32_t index, int32_t bitOffset) {
    return bitOffset + index * cBitCount<W>;
}
template<std::unsigned_integral W> constexpr VectorCursor VectorBitCursor(int32_t bitIndex) {
    return {VectorIndex<W>(bitIndex), bitIndex & (cBitCount<W> - 1)};
}
// Returns the mask of a bit within its word.
template<std::unsigned_integral W> constexpr W VectorElementBitMask(int32_t bitIndex, EndianFormat format) {
    const int32_t offset = bitIndex % cBitCount<W>;
    if (format == EndianFormat::LittleEndian) return Detail::ShiftLeft<W>(1, offset);
    return Detail::ShiftRight<W>(static_cast<W>(W{1} << (cBitCount<W> - 1)), offset);
}
// Returns a mask of a word's bits from offset `start` to the end of the word.
template<std::unsigned_integral W> constexpr W VectorElementSectionBitMask(int32_t start, EndianFormat format) {
    const W all = static_cast<W>(~W{0});
    return format == EndianFormat::LittleEndian ? Detail::ShiftLeft<W>(all, start) : Detail::ShiftRight<W>(all, start);
}

// Reads the little-endian word that begins at byte `index`.
template<std::unsigned_integral W> W VectorElementFromBuffer(std::span<const uint8_t> buffer, int32_t index) {
    CheckIndex(index, std::max(static_cast<int32_t>(buffer.size()) - static_cast<int32_t>(sizeof(W)) + 1, 0));
    W element = 0;
    for (size_t i = sizeof(W); i-- > 0;) element = static_cast<W>(Detail::ShiftLeft<W>(element, 8) | buffer[index + i]);
    return element;
}

// The following functions read and write fields in words of 32 or 64 bits. A field's mask starts at bit 0, regardless
// of the field's position. Values are truncated to the mask.
template<class W>
concept FieldWord = std::same_as<W, uint32_t> || std::same_as<W, uint64_t>;

template<FieldWord W> constexpr W BitDecode(W bits, int32_t bitIndex, std::type_identity_t<W> bitMask) {
    return Detail::ShiftRight(bits, bitIndex) & bitMask;
}
template<FieldWord W>
constexpr std::make_signed_t<W> BitDecodeNoneable(W bits, int32_t bitIndex, std::type_identity_t<W> bitMask) {
    return static_cast<std::make_signed_t<W>>(BitDecode(bits, bitIndex, bitMask) - 1);
}
// Returns `bits` with the field replaced by the value.
template<FieldWord W>
constexpr W BitEncode(std::type_identity_t<W> value, W bits, int32_t bitIndex, std::type_identity_t<W> bitMask) {
    return (bits & ~Detail::ShiftLeft<W>(bitMask, bitIndex)) | Detail::ShiftLeft<W>(value & bitMask, bitIndex);
}
// Returns `bits` with the flags in `value` added to the field.
template<FieldWord W>
constexpr W BitEncodeFlags(std::type_identity_t<W> value, W bits, int32_t bitIndex, std::type_identity_t<W> bitMask) {
    return bits | Detail::ShiftLeft<W>(value & bitMask, bitIndex);
}

// Reads a field like BitDecode, and advances `bitIndex` to the next field.
template<FieldWord W> constexpr W BitDecodeNext(W bits, int32_t& bitIndex, std::type_identity_t<W> bitMask) {
    const W value = BitDecode(bits, bitIndex, bitMask);
    bitIndex += BitCount(bitMask);
    return value;
}
template<FieldWord W>
constexpr std::make_signed_t<W> BitDecodeNoneableNext(W bits, int32_t& bitIndex, std::type_identity_t<W> bitMask) {
    return static_cast<std::make_signed_t<W>>(BitDecodeNext(bits, bitIndex, bitMask) - 1);
}
template<FieldWord W>
constexpr void BitEncodeNext(std::type_identity_t<W> value, W& bits, int32_t& bitIndex,
                             std::type_identity_t<W> bitMask) {
    bits = BitEncode(value, bits, bitIndex, bitMask);
    bitIndex += BitCount(bitMask);
}
template<FieldWord W>
constexpr void BitEncodeFlagsNext(std::type_identity_t<W> value, W& bits, int32_t& bitIndex,
                                  std::type_identity_t<W> bitMask) {
    bits = BitEncodeFlags(value, bits, bitIndex, bitMask);
    bitIndex += BitCount(bitMask);
}

} // namespace Qz::Core::Bits
