#pragma once
// BitFieldTraits describes a bit field within a word. HandleBitEncoder packs fields into a handle of up to 64 bits.
//
//     constexpr BitFieldTraits cKind(3), cLevel(5, cKind);         // bits 0 to 2, and 3 to 7
//     uint32_t word = BitEncode(level, word, cLevel);
//
//     HandleBitEncoder encoder;                                    // fields are decoded in the order they were encoded
//     encoder.Encode(kind, cKind);
//     encoder.EncodeNoneable(slot, 0x3);                           // `slot` may be -1 for none
//     uint64_t handle = encoder.GetHandle64();
#include "toolkit/bits/Bits.h"

#include <string>

namespace Qz::Core::Bitwise {

class BitFieldTraits {
public:
    static constexpr int32_t cMaxBitCount = 64;

    constexpr BitFieldTraits() = default; // an empty field
    explicit constexpr BitFieldTraits(int32_t bitCount, int32_t bitIndex = 0)
        : _bitCount(static_cast<uint8_t>(bitCount)), _bitIndex(static_cast<uint8_t>(bitIndex)),
          _is32Bit(_bitCount <= 32) {}
    // Creates a field that directly follows `previous`.
    constexpr BitFieldTraits(int32_t bitCount, const BitFieldTraits& previous)
        : BitFieldTraits(bitCount, previous.NextFieldBitIndex()) {}

    constexpr int32_t BitCount() const { return _bitCount; }
    constexpr int32_t BitIndex() const { return _bitIndex; }
    constexpr bool IsEmpty() const { return _bitCount == 0; }
    constexpr bool Is32Bit() const { return _is32Bit; }
    constexpr int32_t NextFieldBitIndex() const { return _bitCount + _bitIndex; }

    // Bitmask() is the mask of the field's value, starting at bit 0. FieldsBitmask() covers all bits up to the end of
    // the field.
    constexpr uint64_t Bitmask() const { return MaskOf(_bitCount, _is32Bit); }
    constexpr uint64_t FieldsBitmask() const { return MaskOf(NextFieldBitIndex(), NextFieldBitIndex() <= 32); }

private:
    static constexpr uint64_t MaskOf(int32_t bitCount, bool is32Bit) {
        return is32Bit ? Bits::BitCountToMask<uint32_t>(bitCount) : Bits::BitCountToMask<uint64_t>(bitCount);
    }

    uint8_t _bitCount = 0;
    uint8_t _bitIndex = 0;
    bool _is32Bit = false;
};

template<Bits::FieldWord W> constexpr W BitDecode(W bits, const BitFieldTraits& field) {
    return Bits::BitDecode(bits, field.BitIndex(), static_cast<W>(field.Bitmask()));
}
template<Bits::FieldWord W> constexpr auto BitDecodeNoneable(W bits, const BitFieldTraits& field) {
    return Bits::BitDecodeNoneable(bits, field.BitIndex(), static_cast<W>(field.Bitmask()));
}
template<Bits::FieldWord W> constexpr W BitEncode(std::type_identity_t<W> value, W bits, const BitFieldTraits& field) {
    return Bits::BitEncode(value, bits, field.BitIndex(), static_cast<W>(field.Bitmask()));
}

// Encodes or decodes a handle's fields one after the other, without gaps. The positions in BitFieldTraits are ignored.
class HandleBitEncoder {
public:
    explicit constexpr HandleBitEncoder(uint64_t handle = 0) : _handle(handle) {}

    constexpr int32_t UsedBitCount() const { return _bitIndex; }
    constexpr uint32_t GetHandle32() const { return Bits::GetLowBits(_handle); }
    constexpr uint64_t GetHandle64() const { return _handle; }
    constexpr uint32_t GetCombinedHandle() const { return Bits::GetLowBits(_handle) ^ Bits::GetHighBits(_handle); }

    constexpr void Encode(uint64_t value, uint64_t bitMask) { Bits::BitEncodeNext(value, _handle, _bitIndex, bitMask); }
    constexpr void EncodeNoneable(int64_t value, uint64_t bitMask) {
        Encode(static_cast<uint64_t>(value) + 1, bitMask);
    }
    constexpr uint64_t Decode(uint64_t bitMask) { return Bits::BitDecodeNext(_handle, _bitIndex, bitMask); }
    constexpr int64_t DecodeNoneable(uint64_t bitMask) { return static_cast<int64_t>(Decode(bitMask) - 1); }

    constexpr void Encode(uint64_t value, const BitFieldTraits& field) { Encode(value, field.Bitmask()); }
    constexpr void EncodeNoneable(int64_t value, const BitFieldTraits& field) {
        EncodeNoneable(value, field.Bitmask());
    }
    constexpr uint64_t Decode(const BitFieldTraits& field) { return Decode(field.Bitmask()); }
    constexpr int64_t DecodeNoneable(const BitFieldTraits& field) { return DecodeNoneable(field.Bitmask()); }

    // Throws ArgumentOutOfRangeException unless `advanceBitCount` more bits fit into the handle. No other function
    // checks for overflow.
    void VerifyBitIndex(int32_t advanceBitCount) const;

    bool operator==(const HandleBitEncoder&) const = default;
    constexpr int32_t GetHashCode() const { return static_cast<int32_t>(GetCombinedHandle()); }
    std::string ToString() const; // "[00000000000000FF @ 8]"

private:
    uint64_t _handle;
    int32_t _bitIndex = 0;
};

} // namespace Qz::Core::Bitwise
