#pragma once
#include <cstdint>

namespace Qz::Engine {

// Rooms in which sounds are heard, by number: 1 is any room, 4 a bathroom, 9 a cave, 23 under water.
inline constexpr uint8_t cReverbs = 26;

// Creates an effect slot for the mixer's present context, to which sources send. Returns 0 if the sound card doesn't
// support it.
uint32_t MakeReverb(uint8_t number);

} // namespace Qz::Engine
