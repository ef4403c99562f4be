#pragma once
#include <cstdint>

namespace Qz::Engine {

// The number of reverb presets. They are numbered from 1. For example, 1 is a generic room, 4 a bathroom, 9 a cave, and
// 23 is underwater.
inline constexpr uint8_t cReverbs = 26;

// Creates an effect slot with a reverb preset in the current audio context. Returns 0 if the sound card doesn't support
// reverb.
uint32_t MakeReverb(uint8_t number);

} // namespace Qz::Engine
