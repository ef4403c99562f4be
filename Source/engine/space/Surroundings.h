#pragma once
#include "engine/math/Vectors.h"

namespace Qz::Engine {

// Fog, and a colour to which the world fades: both are laid over all that cameras see.
struct Surroundings {
    Color _WorldFadeColor;
    float _WorldFade = 0; // 1: nothing else is seen
    Color _FogColor;
    float _FogHeightMin = 0, _FogHeightMax = 1; // full below the first, gone above the second
    float _HeightFog = 0;                       // how dense the fog is
};

} // namespace Qz::Engine
