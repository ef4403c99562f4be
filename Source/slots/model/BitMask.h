#pragma once
// A set of 32 flags for reels or positions. Indexes wrap around, so 32 is the same as 0.
//
//     _grown.SetBit(2);
//     if (_grown.IsSet(2)) ClearReel(2);
//     overlays.ExpandingSymbolReelsEnabled:IsSet(2)          -- in scripts
#include "slots/Names.h"

#include <bit>

namespace ZodaDerira2 {

struct BitMask {
    static void Describe(DescriptionOf<BitMask>& type);

    bool IsSet(int32_t index) const { return bitmask & BitOf(index); }
    uint32_t SetBit(int32_t index) { return bitmask |= BitOf(index); }
    uint32_t UnsetBit(int32_t index) { return bitmask &= ~BitOf(index); }
    int32_t LeastSignificantBit() const { return bitmask ? std::countr_zero(bitmask) : -1; }
    uint32_t GetBits() const { return bitmask; }
    bool IsEmpty() const { return !bitmask; }
    void Clear() { bitmask = 0; }
    std::string ToString() const; // in binary: "101"

    uint32_t bitmask = 0;

private:
    static uint32_t BitOf(int32_t index) { return 1u << (index & 31); }
};

} // namespace ZodaDerira2
