#include "core/utilities/QzColor.h"

#include "core/hashing/FNVHasher.h"
#include "runtime/text/Format.h"
#include "runtime/types/Describe.h"

#include <algorithm>
#include <charconv>

namespace Qz::Core {

using Math::FixedPointNumber;

void QzColor::Describe(DescriptionOf<QzColor>& type) {
    using Self = QzColor;
    QZ_EACH(QZ_RECORD_FIELD, r, g, b, a)
    type.Property("HexString", &QzColor::HexString);
}

namespace {

constexpr std::pair<std::string_view, QzColor> cNames[] = {
    {"white", QzColor::white}, {"black", QzColor::black},     {"red", QzColor::red},       {"green", QzColor::green},
    {"blue", QzColor::blue},   {"cyan", QzColor::cyan},       {"gray", QzColor::gray},     {"grey", QzColor::gray},
    {"clear", QzColor::clear}, {"magenta", QzColor::magenta}, {"yellow", QzColor::yellow},
};

} // namespace

QzColor QzColor::FromValue(uint32_t n) {
    auto component = [n](int32_t shift) { return static_cast<uint8_t>(n >> shift) / FixedPointNumber(255); };
    return {component(24), component(16), component(8), component(0)};
}

bool QzColor::TryParse(std::string_view color, QzColor& result) {
    for (const auto& [name, value] : cNames)
        if (color == name) {
            result = value;
            return true;
        }
    result = black;
    if (!color.starts_with('#') || color.size() > 9) return false;

    uint32_t digits = 0;
    const auto [end, error] = std::from_chars(color.data() + 1, color.data() + color.size(), digits, 16);
    if (error != std::errc() || end != color.data() + color.size()) return false;
    const size_t bytes = color.size() / 2;
    if (bytes < 4) digits = digits << (32 - 8 * bytes) | 0xFF;
    result = FromValue(digits);
    return true;
}

QzColor QzColor::Parse(std::string_view color) {
    QzColor result;
    if (!TryParse(color, result)) throw FormatException("'" + std::string(color) + "' is not a valid color");
    return result;
}

std::string QzColor::HexString() const {
    std::string text;
    for (FixedPointNumber component : {r, g, b, a})
        AppendText(text, (FixedPointNumber::Clamp(component, Whole(0), Whole(1)) * 255).ToInt(), "x2");
    return text;
}

QzColor::Triple QzColor::RGBtoHSV(FixedPointNumber r, FixedPointNumber g, FixedPointNumber b) {
    const FixedPointNumber value = std::max({r, g, b});
    const FixedPointNumber delta = value - std::min({r, g, b});
    if (delta == 0) return {Whole(0), Whole(0), value};
    if (value == 0) return {FixedPointNumber::NegativeOne, Whole(0), value}; // the other components are negative
    const FixedPointNumber sector = r == value   ? (g - b) / delta
                                    : g == value ? 2 + (b - r) / delta
                                                 : 4 + (r - g) / delta;
    const FixedPointNumber hue = sector * 60;
    return {hue < 0 ? hue + 360 : hue, delta / value, value};
}

QzColor::Triple QzColor::HSVtoRGB(FixedPointNumber h, FixedPointNumber s, FixedPointNumber v) {
    if (s == 0) return {v, v, v};
    const FixedPointNumber sector = h / 60;
    const FixedPointNumber f = sector.FractionalPart();
    const FixedPointNumber p = v * (1 - s);
    const FixedPointNumber q = v * (1 - s * f);
    const FixedPointNumber t = v * (1 - s * (1 - f));
    switch (sector.ToLong()) {
    case 0: return {v, t, p};
    case 1: return {q, v, p};
    case 2: return {p, v, t};
    case 3: return {p, q, v};
    case 4: return {t, p, v};
    default: return {v, p, q};
    }
}

int32_t QzColor::GetHashCode() const { return Hashing::HashingUtils::Combine(std::array{r, g, b, a}); }

} // namespace Qz::Core
