#pragma once
// Colours by hue, from 0 to 360 degrees, saturation and value.
//
//     auto [h, s, v] = RGBtoHSV(gold.r, gold.g, gold.b);
//     Color between = LerpHue(red, yellow, 0.5f);            // a full orange, where Lerp returns a duller one
#include "engine/math/Vectors.h"

#include <array>

namespace Qz::Engine {

std::array<float, 3> RGBtoHSV(float r, float g, float b); // the hue of black, grey and white is 0
std::array<float, 3> HSVtoRGB(float h, float s, float v);

// The short way round the circle of hues. Black, grey and white take the other colour's hue.
Color LerpHue(const Color& from, const Color& to, float t);

} // namespace Qz::Engine
