#pragma once
// How deep values may lie in one another: a few thousand bytes from outside could otherwise end the process, since each
// level of them takes some of the stack.
//
//     RequireRoomForLevel(_depth);        // raises SerializationException
//     ++_depth;
#include <cstdint>

namespace Qz::Serialization {

// Whoever writes values counts them as well, so that nothing is written that can't be read again.
inline constexpr int32_t cMostLevels = 1000;

// `depth` is the number of levels around the one that is about to begin. On a thread with a small stack there may be
// room for fewer than cMostLevels.
void RequireRoomForLevel(int32_t depth);

} // namespace Qz::Serialization
