#pragma once
// A smooth curve through keys, such as a width, speed or brightness over time.
//
//     Curve rise{{0, 0, 0, 2}, {1, 1, 0, 0}};       // time, value, slope before, slope after
//     float height = rise.At(0.3f);                 // constant before the first key and after the last
//
// In data: "_rise": [[0, 0, 0, 2], [1, 1]]
#include "engine/math/Vectors.h"

namespace Qz::Engine {

struct CurveKey {
    static void Describe(DescriptionOf<CurveKey>& type);
    float time = 0, value = 0;
    float slopeIn = 0, slopeOut = 0; // change of the value per unit of time
};

struct Curve {
    static void Describe(DescriptionOf<Curve>& type);
    Curve() = default;
    Curve(std::initializer_list<CurveKey> all) : keys(all) {}

    float At(float time) const; // 0 if there are no keys
    float Length() const { return keys.empty() ? 0 : keys.back().time; }

    std::vector<CurveKey> keys; // sorted by time
};

} // namespace Qz::Engine
