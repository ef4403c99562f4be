#pragma once
// Colours by hue, from 0 to 360 degrees, saturation and value.
//
//     auto [h, s, v] = RGBtoHSV(gold.r, gold.g, gold.b);
//     Color between = LerpHue(red, yellow, 0.5f);            // a full orange, where Lerp gives a duller one
#include "engine/math/Vectors.h"

#include <array>

namespace Qz::Engine {

std::array<float, 3> RGBtoHSV(float r, float g, float b); // -1 for the hue of what has none
std::array<float, 3> HSVtoRGB(float h, float s, float v);

// The short way round the circle of hues. What is black or grey takes the other's hue.
Color LerpHue(const Color& from, const Color& to, float t);

} // namespace Qz::Engine
