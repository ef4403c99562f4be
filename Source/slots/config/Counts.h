#pragma once
// How many of something there are, as configurations, templates and scripts write it. Whoever makes so many, or goes
// through them, asks for the number here: by a slip, or on purpose, it may be one that would stop the game for minutes.
//
//     for (int32_t row = 0; row < CountOf(NumRows); ++row) …
#include <algorithm>
#include <cstdint>

namespace ZodaDerira2 {

// None if it is below 0, and never more than any machine has.
constexpr int32_t CountOf(int32_t written) { return std::clamp(written, 0, 100); }

} // namespace ZodaDerira2
