#pragma once
// Limits counts that come from configurations, templates and scripts. Use this before you create that many things or
// iterate over them: by mistake or on purpose, the count may be one that would freeze the game for minutes.
//
//     for (int32_t row = 0; row < CountOf(NumRows); ++row) …
#include <algorithm>
#include <cstdint>

namespace ZodaDerira2 {

// Returns 0 for a negative number, and never more than any machine needs.
constexpr int32_t CountOf(int32_t written) { return std::clamp(written, 0, 100); }

} // namespace ZodaDerira2
