#pragma once
#include <cstdint>

namespace Qz::Engine {

// How many rooms a reverb can imitate. They have numbers from 1: 1 is a generic room, 4 a bathroom, 9 a cave, 23 under
// water.
inline constexpr uint8_t cReverbs = 26;

// Creates an effect slot in the current audio context. A source that sends its sound there gets the reverb of that
// room. Returns 0 if the sound card doesn't support it.
uint32_t MakeReverb(uint8_t number);

} // namespace Qz::Engine
