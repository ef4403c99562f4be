#pragma once
// Limits counts from configurations, templates and scripts. Pass such a count to ClampCount() before you use it in a
// loop or to create objects, because an excessive value could freeze the game for minutes.
//
//     for (int32_t row = 0; row < ClampCount(NumRows); ++row) …
#include <algorithm>
#include <cstdint>

namespace ZodaDerira2 {

// Clamps the count to the range from 0 to 100. No machine needs more.
constexpr int32_t ClampCount(int32_t written) { return std::clamp(written, 0, 100); }

} // namespace ZodaDerira2
