#pragma once
#include <cstdint>

namespace Qz::Engine {

// Rooms in which sounds are heard, by number: 1 is any room, 4 a bathroom, 9 a cave, 23 under water.
inline constexpr uint8_t cReverbs = 26;

// For the mixer's present context: an effect slot, to which sources send. 0 if the sound card can't do it.
uint32_t MakeReverb(uint8_t number);

} // namespace Qz::Engine
