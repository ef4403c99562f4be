#include "screens/ui/ColorUtils.h"

#include "engine/ui/Slider.h"

namespace Brackwen::Client::UI::ColorUtils {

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
    const bool hasHash = hex.find('#') != std::string::npos;
    return TryGetColorFromHex(hasHash ? hex : "#" + hex).value_or(Color{0, 0, 0, 1});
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
