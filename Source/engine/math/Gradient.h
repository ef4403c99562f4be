#pragma once
// Colours that change over time, evenly from key to key.
//
//     Color now = embers.At(0.3f);        // times before the first key or after the last get that key's colour
//
// In data: "_embers": [[0, "#ffe9a0"], [1, "#ff5a1f00"]]
#include "engine/math/Vectors.h"

namespace Qz::Engine {

struct GradientKey {
    static void Describe(DescriptionOf<GradientKey>& type);
    float time = 0;
    Color color;
};

struct Gradient {
    static void Describe(DescriptionOf<Gradient>& type);
    Color At(float time) const; // white without keys

    std::vector<GradientKey> keys; // in the order of their times
};

} // namespace Qz::Engine
