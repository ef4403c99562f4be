#include "slots/effects/EaseType.h"

#include "core/stats/Ease.h"

#include <cmath>

namespace ZodaDerira2 {

namespace Curves = Core::Math::Ease;
using std::numbers::pi;

static double SwingBack(double t) { return t * t * t - t * std::sin(t * pi); }
static double SwingOften(double t) { return std::sin(6.5 * pi * t) * std::exp2(10 * (t - 1)); }
static double FallAndBounce(double t) { // bounces three times, lower each time
    if (t < 4 / 11.0) return 121 * t * t / 16;
    if (t < 8 / 11.0) return 363 / 40.0 * t * t - 99 / 10.0 * t + 17 / 5.0;
    if (t < 9 / 10.0) return 4356 / 361.0 * t * t - 35442 / 1805.0 * t + 16061 / 1805.0;
    return 54 / 5.0 * t * t - 513 / 25.0 * t + 268 / 25.0;
}

using Swinging = Curves::Curve<SwingBack>;
using Springing = Curves::Curve<SwingOften>;

// In the order of EaseType.
static constexpr std::pair<const char*, double (*)(double)> cCurves[] = {
    {"Linear", Curves::Linear},
    {"SineEaseIn", Curves::Sine::In},
    {"SineEaseOut", Curves::Sine::Out},
    {"SineEaseInOut", Curves::Sine::InOut},
    {"QuadraticEaseIn", Curves::Quadratic::In},
    {"QuadraticEaseOut", Curves::Quadratic::Out},
    {"QuadraticEaseInOut", Curves::Quadratic::InOut},
    {"CubicEaseIn", Curves::Cubic::In},
    {"CubicEaseOut", Curves::Cubic::Out},
    {"CubicEaseInOut", Curves::Cubic::InOut},
    {"QuarticEaseIn", Curves::Quartic::In},
    {"QuarticEaseOut", Curves::Quartic::Out},
    {"QuarticEaseInOut", Curves::Quartic::InOut},
    {"QuinticEaseIn", Curves::Quintic::In},
    {"QuinticEaseOut", Curves::Quintic::Out},
    {"QuinticEaseInOut", Curves::Quintic::InOut},
    {"ExponentialEaseIn", Curves::Exponential::In},
    {"ExponentialEaseOut", Curves::Exponential::Out},
    {"ExponentialEaseInOut", Curves::Exponential::InOut},
    {"CircularEaseIn", Curves::Circle::In},
    {"CircularEaseOut", Curves::Circle::Out},
    {"CircularEaseInOut", Curves::Circle::InOut},
    {"BackEaseIn", Swinging::In},
    {"BackEaseOut", Swinging::Out},
    {"BackEaseInOut", Swinging::InOut},
    {"ElasticEaseIn", Springing::In},
    {"ElasticEaseOut", Springing::Out},
    {"ElasticEaseInOut", Springing::InOut},
    {"BounceEaseOut", FallAndBounce}};

void Describe(DescriptionOf<EaseType>& type) {
    for (size_t i = 0; i < std::size(cCurves); ++i) type.Enumerator(cCurves[i].first, static_cast<EaseType>(i));
}

float Evaluate(EaseType ease, float t) {
    const auto index = static_cast<size_t>(ease);
    const auto value = index < std::size(cCurves) ? static_cast<float>(cCurves[index].second(t)) : t;
    return std::isnan(value) ? 1 : value; // circular curves are undefined beyond their end
}

} // namespace ZodaDerira2
