#include "engine/math/Hues.h"

#include <algorithm>
#include <cmath>

namespace Qz::Engine {

std::array<float, 3> RGBtoHSV(float r, float g, float b) {
    const float max = std::max({r, g, b}), range = max - std::min({r, g, b});
    if (range == 0) return {0, 0, max};
    if (max == 0) return {-1, 0, max};
    const float sector = r == max ? (g - b) / range : g == max ? 2 + (b - r) / range : 4 + (r - g) / range;
    return {sector < 0 ? sector * 60 + 360 : sector * 60, range / max, max};
}

std::array<float, 3> HSVtoRGB(float h, float s, float v) {
    if (s == 0) return {v, v, v};
    const int32_t sector = static_cast<int32_t>(h / 60);
    const float part = h / 60 - static_cast<float>(sector);
    const float p = v * (1 - s), q = v * (1 - s * part), t = v * (1 - s * (1 - part));
    switch (sector) {
    case 0: return {v, t, p};
    case 1: return {q, v, p};
    case 2: return {p, v, t};
    case 3: return {p, q, v};
    case 4: return {t, p, v};
    default: return {v, p, q};
    }
}

Color LerpHue(const Color& from, const Color& to, float t) {
    static constexpr float cNothing = 0.001f;
    t = std::clamp(t, 0.0f, 1.0f);
    auto [h, s, v] = RGBtoHSV(from.r, from.g, from.b);
    auto [toHue, toSaturation, toValue] = RGBtoHSV(to.r, to.g, to.b);
    if (v < cNothing) {
        h = toHue;
        s = toSaturation;
    }
    if (toValue < cNothing) {
        toHue = h;
        toSaturation = s;
    }
    if (s < cNothing) h = toHue;
    if (toSaturation < cNothing) toHue = h;
    const float hue = h + std::remainder(toHue - h, 360.0f) * t;
    const auto [r, g, b] = HSVtoRGB(std::fmod(hue + 360, 360.0f), Lerp(s, toSaturation, t), Lerp(v, toValue, t));
    const auto within = [](float part) { return std::clamp(part, 0.0f, 1.0f); };
    return {within(r), within(g), within(b), Lerp(from.a, to.a, t)};
}

} // namespace Qz::Engine
