#pragma once
// A colour that changes over time, with linear interpolation between its keys.
//
//     Color now = embers.At(0.3f);        // constant before the first key and after the last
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
    Color At(float time) const; // white if there are no keys

    std::vector<GradientKey> keys; // sorted by time
};

} // namespace Qz::Engine
