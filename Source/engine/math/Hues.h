#pragma once
// Converts colours between RGB and HSV (hue in degrees, saturation, value), and blends them by hue.
//
//     auto [h, s, v] = RGBtoHSV(gold.r, gold.g, gold.b);
//     Color between = LerpHue(red, yellow, 0.5f);            // orange
#include "engine/math/Vectors.h"

#include <array>

namespace Qz::Engine {

std::array<float, 3> RGBtoHSV(float r, float g, float b); // the hue of black, grey and white is 0
std::array<float, 3> HSVtoRGB(float h, float s, float v);

// Blends two colours in the shorter direction around the colour wheel. Black, grey and white adopt the other colour's
// hue.
Color LerpHue(const Color& from, const Color& to, float t);

} // namespace Qz::Engine
