#include "screens/ui/ColorUtils.h"

#include "engine/ui/Slider.h"

#include <algorithm>

namespace Brackwen::Client::UI::ColorUtils {

std::array<float, 3> RGBtoHSV(float r, float g, float b) {
    const float most = std::max({r, g, b}), range = most - std::min({r, g, b});
    if (range == 0) return {0, 0, most};
    if (most == 0) return {-1, 0, most};
    const float sector = r == most ? (g - b) / range : g == most ? 2 + (b - r) / range : 4 + (r - g) / range;
    return {sector < 0 ? sector * 60 + 360 : sector * 60, range / most, most};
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

HSVA ToHSVA(const Color& color) {
    const auto [h, s, v] = RGBtoHSV(color.r, color.g, color.b);
    return {h, s, v, color.a};
}
Color ToColor(const HSVA& color) {
    const auto [r, g, b] = HSVtoRGB(color.h, color.s, color.v);
    return {r, g, b, color.a};
}

Color ToColor(const Core::QzColor& color) {
    return {color.r.ToFloat(), color.g.ToFloat(), color.b.ToFloat(), color.a.ToFloat()};
}
Core::QzColor ToQzColor(const Color& color) { return {double{color.r}, color.g, color.b, color.a}; }

std::optional<Color> TryGetColorFromHex(std::string_view hex) {
    if (!hex.starts_with('#')) return {};
    std::string digits(hex.substr(1));
    if (digits.find_first_not_of("0123456789abcdefABCDEF") != std::string::npos) return {};
    if (digits.size() == 3 || digits.size() == 4) {
        std::string doubled;
        for (const char digit : digits) doubled.append(2, digit);
        digits = doubled;
    }
    if (digits.size() != 6 && digits.size() != 8) return {};
    return Color::FromHex("#" + digits);
}

Color GetColorFromHex(const std::string& hex) {
    const bool isMarked = hex.find('#') != std::string::npos;
    return TryGetColorFromHex(isMarked ? hex : "#" + hex).value_or(Color{0, 0, 0, 1});
}

static Graphic* FillOf(const Slider* slider) {
    return slider && slider->_fillArea ? slider->_fillArea->Get<Graphic>() : nullptr;
}

Color GetColor(const Graphic* graphic) { return graphic ? graphic->_color : Color(); }
Color GetColor(const Slider* slider) { return GetColor(FillOf(slider)); }
void SetColor(Graphic* graphic, const Color& color) {
    if (graphic) graphic->_color = color;
}
void SetColor(const Slider* slider, const Color& color) { SetColor(FillOf(slider), color); }
void SetAlpha(Graphic* graphic, float alpha) {
    if (graphic) graphic->_color.a = alpha;
}
void SetAlpha(CanvasGroup* group, float alpha) {
    if (group) group->Alpha = alpha;
}

} // namespace Brackwen::Client::UI::ColorUtils
