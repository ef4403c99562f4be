#pragma once
// Limits counts that come from configurations, templates and scripts. Use this before you create that many things or
// iterate over them, because a wrong count could freeze the game for minutes.
//
//     for (int32_t row = 0; row < CountOf(NumRows); ++row) …
#include <algorithm>
#include <cstdint>

namespace ZodaDerira2 {

// Clamps the count to the range from 0 to 100. No machine needs more.
constexpr int32_t CountOf(int32_t written) { return std::clamp(written, 0, 100); }

} // namespace ZodaDerira2
