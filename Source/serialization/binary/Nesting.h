#pragma once
// Limits how deeply values may be nested. Each level takes some of the stack, so a few thousand bytes from outside
// could crash the process otherwise.
//
//     RequireRoomForLevel(_depth);        // throws SerializationException
//     ++_depth;
#include <cstdint>

namespace Qz::Serialization {

// Writers count levels as well, so that nothing is written that can't be read again.
inline constexpr int32_t cMostLevels = 1000;

// `depth` is the number of levels around the one that is about to begin. On a thread with a small stack there may be
// room for fewer than cMostLevels.
void RequireRoomForLevel(int32_t depth);

} // namespace Qz::Serialization
