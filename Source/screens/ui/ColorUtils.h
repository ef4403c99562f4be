#pragma once
// Helpers for colours: HSV conversion, hexadecimal notation, and the colours of UI elements.
//
//     HSVA gold = ToHSVA(Color::FromHex("#ffd34d"));
//     gold.v *= 0.5f;
//     SetColor(label, ToColor(gold));                       // does nothing if `label` is null
//     Color ribbon = GetColorFromHex("ff8800");             // with or without #; black if it isn't valid
#include "core/utilities/QzColor.h"
#include "engine/math/Hues.h"
#include "engine/ui/Canvas.h"
#include "screens/EngineNames.h"

namespace Qz::Engine {
class Slider;
}

namespace Brackwen::Client::UI::ColorUtils {

struct HSVA {
    float h = 0; // hue in degrees, from 0 to 360
    float s = 0, v = 0, a = 0;
};

HSVA ToHSVA(const Color& color);
Color ToColor(const HSVA& color);
Color ToColor(const Core::QzColor& color);
Core::QzColor ToQzColor(const Color& color);

// Accepts #rgb, #rgba, #rrggbb and #rrggbbaa. Returns an empty optional for other strings.
std::optional<Color> TryGetColorFromHex(std::string_view hex);
Color GetColorFromHex(const std::string& hex);

// If the element is null, GetColor returns white and SetColor does nothing. A slider's colour is that of its fill.
Color GetColor(const Graphic* graphic);
Color GetColor(const Slider* slider);
void SetColor(Graphic* graphic, const Color& color);
void SetColor(const Slider* slider, const Color& color);
void SetAlpha(Graphic* graphic, float alpha);
void SetAlpha(CanvasGroup* group, float alpha);

} // namespace Brackwen::Client::UI::ColorUtils
