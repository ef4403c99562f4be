#include "screens/ui/scroll/TweenType.h"

#include "core/stats/Ease.h"

#include <algorithm>
#include <cmath>

namespace Brackwen::Client {

namespace {

using Ease = Core::Math::Ease::Type;

double Spring(double t) {
    const double u = std::clamp(t, 0.0, 1.0);
    const double swing = std::sin(u * std::numbers::pi * (0.2 + 2.5 * u * u * u)) * std::pow(1 - u, 2.2);
    return (swing + u) * (1 + 1.2 * (1 - u));
}

// Overshoots further than Ease::BackInOut.
double BackInOut(double t) {
    const auto half = [](double u) { return u * u * (u * 3.5949094 - 2.5949094) / 2; };
    return t < 0.5 ? half(2 * t) : 1 - half(2 - 2 * t);
}

constexpr Ease cEases[] = {
    Ease::QuadraticIn,   Ease::QuadraticOut,   Ease::QuadraticInOut,   Ease::CubicIn,      Ease::CubicOut,
    Ease::CubicInOut,    Ease::QuarticIn,      Ease::QuarticOut,       Ease::QuarticInOut, Ease::QuinticIn,
    Ease::QuinticOut,    Ease::QuinticInOut,   Ease::SineIn,           Ease::SineOut,      Ease::SineInOut,
    Ease::ExponentialIn, Ease::ExponentialOut, Ease::ExponentialInOut, Ease::CircleIn,     Ease::CircleOut,
    Ease::CircleInOut,   Ease::BounceIn,       Ease::BounceOut,        Ease::BounceInOut,  Ease::BackIn,
    Ease::BackOut,       Ease::BackInOut,      Ease::ElasticIn,        Ease::ElasticOut,   Ease::ElasticInOut};

double Progress(TweenType type, double t) {
    if (type == TweenType::spring) return Spring(t);
    if (type == TweenType::easeInOutBack) return BackInOut(t);
    if (type < TweenType::easeInQuad) return std::clamp(t, 0.0, 1.0);
    return Core::Math::Ease::Interpolate(cEases[static_cast<int32_t>(type) - 3], t);
}

} // namespace

void Describe(DescriptionOf<TweenType>& type) {
    using Self = TweenType;
    QZ_EACH(QZ_ENUMERATOR, immediate, linear, spring, easeInQuad, easeOutQuad, easeInOutQuad, easeInCubic, easeOutCubic,
            easeInOutCubic, easeInQuart, easeOutQuart, easeInOutQuart, easeInQuint, easeOutQuint, easeInOutQuint)
    QZ_EACH(QZ_ENUMERATOR, easeInSine, easeOutSine, easeInOutSine, easeInExpo, easeOutExpo, easeInOutExpo, easeInCirc,
            easeOutCirc, easeInOutCirc)
    QZ_EACH(QZ_ENUMERATOR, easeInBounce, easeOutBounce, easeInOutBounce, easeInBack, easeOutBack, easeInOutBack,
            easeInElastic, easeOutElastic, easeInOutElastic)
}

float TweenBetween(TweenType type, float start, float end, float t) {
    return start + (end - start) * static_cast<float>(Progress(type, t));
}

} // namespace Brackwen::Client
