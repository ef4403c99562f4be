#pragma once
// Packs the result of a spin into a few bytes, because a slot machine picks from thousands of them: first the stops of
// the reels, then the lines that win. Fields follow one another without a gap, each with its highest bit first; a byte
// is filled from its lowest bit up.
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

// Kinds and pays are stored as indices into the given lists. A value that isn't in its list is logged and replaced with
// the first one. Throws ArgumentOutOfRangeException for values that don't fit.
Qz::Array<uint8_t> PackSpinResult(const BrisvaneChips_SpinResultEntry& result, const Qz::Array<int32_t>& kinds,
                                  const Qz::Array<int32_t>& pays);
BrisvaneChips_SpinResultEntry UnpackSpinResult(const Qz::Array<uint8_t>& packed, const Qz::Array<int32_t>& kinds,
                                               const Qz::Array<int32_t>& pays);

} // namespace Brackwen::Sim::Proto
