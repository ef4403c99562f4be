#include "slots/scene/SlotEaseType.h"

#include "core/stats/Ease.h"
#include "runtime/text/Parse.h"

#include <cmath>

namespace ZodaDerira2 {

using Curve = Core::Math::Ease::Type;

// Listed in the order of SlotEaseType. Punch has its own function.
static constexpr std::pair<const char*, Curve> cCurves[] = {{"Linear", Curve::Linear},
                                                            {"SineIn", Curve::SineIn},
                                                            {"SineOut", Curve::SineOut},
                                                            {"SineInOut", Curve::SineInOut},
                                                            {"QuadIn", Curve::QuadraticIn},
                                                            {"QuadOut", Curve::QuadraticOut},
                                                            {"QuadInOut", Curve::QuadraticInOut},
                                                            {"CubicIn", Curve::CubicIn},
                                                            {"CubicOut", Curve::CubicOut},
                                                            {"CubicInOut", Curve::CubicInOut},
                                                            {"QuartIn", Curve::QuarticIn},
                                                            {"QuartOut", Curve::QuarticOut},
                                                            {"QuartInOut", Curve::QuarticInOut},
                                                            {"QuintIn", Curve::QuinticIn},
                                                            {"QuintOut", Curve::QuinticOut},
                                                            {"QuintInOut", Curve::QuinticInOut},
                                                            {"ExpoIn", Curve::ExponentialIn},
                                                            {"ExpoOut", Curve::ExponentialOut},
                                                            {"ExpoInOut", Curve::ExponentialInOut},
                                                            {"CircIn", Curve::CircleIn},
                                                            {"CircOut", Curve::CircleOut},
                                                            {"CircInOut", Curve::CircleInOut},
                                                            {"ElasticIn", Curve::ElasticIn},
                                                            {"ElasticOut", Curve::ElasticOut},
                                                            {"ElasticInOut", Curve::ElasticInOut},
                                                            {"Punch", Curve::Linear},
                                                            {"BackIn", Curve::BackIn},
                                                            {"BackOut", Curve::BackOut},
                                                            {"BackInOut", Curve::BackInOut},
                                                            {"BackInOutSmallBounce", Curve::BackInOut},
                                                            {"BounceIn", Curve::BounceIn},
                                                            {"BounceOut", Curve::BounceOut},
                                                            {"BounceInOut", Curve::BounceInOut},
                                                            {"AnimationCurve", Curve::Linear}};

void Describe(DescriptionOf<SlotEaseType>& type) {
    for (size_t i = 0; i < std::size(cCurves); ++i) type.Enumerator(cCurves[i].first, static_cast<SlotEaseType>(i));
}

std::optional<SlotEaseType> TryParseEase(std::string_view name) {
    const auto number = TryParse<size_t>(name);
    for (size_t i = 0; i < std::size(cCurves); ++i)
        if (name == cCurves[i].first || number == i) return static_cast<SlotEaseType>(i);
    return std::nullopt;
}
SlotEaseType ParseEase(std::string_view name, SlotEaseType byDefault) { return TryParseEase(name).value_or(byDefault); }

// Oscillates around 0 with decreasing amplitude, and ends at 0.
static double Punch(double t) { return t >= 1 ? 0 : std::pow(2, -10 * t) * std::sin(t * 2 * std::numbers::pi / 0.3); }

float Evaluate(SlotEaseType ease, float t) {
    if (ease == SlotEaseType::Punch) return static_cast<float>(Punch(t));
    const double plain = Core::Math::Ease::Interpolate(cCurves[static_cast<size_t>(ease)].second, t);
    if (ease != SlotEaseType::BackInOutSmallBounce) return static_cast<float>(plain);
    return static_cast<float>((plain + Core::Math::Ease::Cubic::InOut(t)) / 2); // overshoots half as far
}

} // namespace ZodaDerira2
