#pragma once
// Packs the result of a spin into a few bytes, because a slot machine has thousands of results. A packed result
// contains the stops of the reels, followed by the winning paylines, without padding. Each field is written starting
// with its most significant bit, and each byte is filled starting with its least significant bit.
//
//     Array<uint8_t> packed = PackSpinResult({.ReelIndices = {1, 2, 3, 4, 5}, .PLW = {…}}, kinds, pays);
//     BrisvaneChips_SpinResultEntry outcome = UnpackSpinResult(packed, kinds, pays);
#include "runtime/types/Array.h"

#include <array>
#include <cstdint>
#include <vector>

namespace Brackwen::Sim::Proto {

struct PaylineWinEntry {
    int32_t PaylineID = 0, PaylinePay = 0, PaylineKind = 0;
    bool operator==(const PaylineWinEntry&) const = default;
};

struct BrisvaneChips_SpinResultEntry {
    std::array<int32_t, 5> ReelIndices{};
    std::vector<PaylineWinEntry> PLW;
    bool operator==(const BrisvaneChips_SpinResultEntry&) const = default;
};

// Stores kinds and pays as indices into the given lists. If a value isn't in its list, logs an error and stores the
// list's first value instead. Throws ArgumentOutOfRangeException if a value doesn't fit into its field.
Qz::Array<uint8_t> PackSpinResult(const BrisvaneChips_SpinResultEntry& result, const Qz::Array<int32_t>& kinds,
                                  const Qz::Array<int32_t>& pays);
BrisvaneChips_SpinResultEntry UnpackSpinResult(const Qz::Array<uint8_t>& packed, const Qz::Array<int32_t>& kinds,
                                               const Qz::Array<int32_t>& pays);

} // namespace Brackwen::Sim::Proto
