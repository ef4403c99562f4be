#include "core/stats/Ease.h"

#include "runtime/types/Describe.h"

#include <cmath>
#include <iterator>

namespace Qz::Core::Math::Ease {

void Describe(DescriptionOf<Type>& type) {
    using Self = Type;
    QZ_EACH(QZ_ENUMERATOR, Linear, QuadraticIn, QuadraticOut, QuadraticInOut, CubicIn, CubicOut, CubicInOut, QuarticIn,
            QuarticOut, QuarticInOut, QuinticIn, QuinticOut, QuinticInOut, ExponentialIn, ExponentialOut,
            ExponentialInOut)
    QZ_EACH(QZ_ENUMERATOR, ExponentialOutIn, CircleIn, CircleOut, CircleInOut, SineIn, SineOut, SineInOut, ElasticIn,
            ElasticOut, ElasticInOut, BounceIn, BounceOut, BounceInOut, BackIn, BackOut, BackInOut)
}

namespace Detail {

double Quadratic(double t) { return t * t; }
double Cubic(double t) { return t * t * t; }
double Quartic(double t) { return t * t * t * t; }
double Quintic(double t) { return t * t * t * t * t; }
double Exponential(double t) { return t == 0 ? 0 : std::pow(2, (t - 1) * 10); }
double Circle(double t) { return 1 - std::sqrt(1 - t * t); }
double Sine(double t) { return 1 - std::cos(t * TAU / 4); }
double Back(double t) { return t * t * (t * 2.70158 - 1.70158); }

// Four parabolic arcs. Each bounce is smaller than the last.
static double BounceOut(double t) {
    struct Arc {
        double end, center, height;
    };
    static constexpr Arc cArcs[] = {
        {1 / 2.75, 0, 0}, {2 / 2.75, 1.5 / 2.75, 0.75}, {2.5 / 2.75, 2.25 / 2.75, 0.9375}, {1, 2.625 / 2.75, 0.984375}};
    const Arc* arc = cArcs;
    while (t >= arc->end && arc != std::end(cArcs) - 1) ++arc;
    const double d = t - arc->center;
    return d * d * 7.5625 + arc->height;
}
double Bounce(double t) { return Mirror(BounceOut, t); }

} // namespace Detail

double Elastic::Out(double t, double p, double s) {
    return t == 1 ? 1 : std::pow(2, -10 * t) * std::sin((t - p / s) * TAU / p) + 1;
}

double Interpolate(Type type, double t) {
    static constexpr double (*cCurves[])(double) = {
        Linear,
        Quadratic::In,
        Quadratic::Out,
        Quadratic::InOut,
        Cubic::In,
        Cubic::Out,
        Cubic::InOut,
        Quartic::In,
        Quartic::Out,
        Quartic::InOut,
        Quintic::In,
        Quintic::Out,
        Quintic::InOut,
        Exponential::In,
        Exponential::Out,
        Exponential::InOut,
        Exponential::OutIn,
        Circle::In,
        Circle::Out,
        Circle::InOut,
        Sine::In,
        Sine::Out,
        Sine::InOut,
        [](double t) { return Elastic::In(t, 0.3, 4); },
        [](double t) { return Elastic::Out(t, 0.3, 4); },
        [](double t) { return Elastic::InOut(t, 0.3, 4); },
        Bounce::In,
        Bounce::Out,
        Bounce::InOut,
        Back::In,
        Back::Out,
        Back::InOut,
    };
    const auto index = static_cast<uint32_t>(type);
    return index < std::size(cCurves) ? cCurves[index](t) : t;
}

} // namespace Qz::Core::Math::Ease
