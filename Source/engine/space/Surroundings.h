#pragma once
#include "engine/math/Vectors.h"

namespace Qz::Engine {

// Fog and a fade colour for the views of all cameras.
struct Surroundings {
    Color _WorldFadeColor;
    float _WorldFade = 0; // 1 hides everything behind the fade colour
    Color _FogColor;
    float _FogHeightMin = 0, _FogHeightMax = 1; // full fog below the first height, none above the second
    float _HeightFog = 0;                       // density from 0 to 1
};

} // namespace Qz::Engine
