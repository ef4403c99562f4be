#pragma once
// Easing curves convert the elapsed time of an animation to its visible progress. Both run from 0 to 1.
//
//     double x = from + (to - from) * Ease::Interpolate(Ease::Type::BounceOut, t);
//     double y = Ease::Cubic::InOut(t);
//
// In curves start slowly, Out curves end slowly, and InOut curves do both. Back and Elastic temporarily go below 0 or
// above 1. Times outside 0..1 aren't clamped.
#include "runtime/types/TypeOf.h"

#include <cstdint>
#include <functional>
#include <numbers>

namespace Qz::Core::Math::Ease {

inline constexpr double TAU = 2 * std::numbers::pi;

enum class Type : int32_t {
    Linear,
    QuadraticIn,
    QuadraticOut,
    QuadraticInOut,
    CubicIn,
    CubicOut,
    CubicInOut,
    QuarticIn,
    QuarticOut,
    QuarticInOut,
    QuinticIn,
    QuinticOut,
    QuinticInOut,
    ExponentialIn,
    ExponentialOut,
    ExponentialInOut,
    ExponentialOutIn,
    CircleIn,
    CircleOut,
    CircleInOut,
    SineIn,
    SineOut,
    SineInOut,
    ElasticIn,
    ElasticOut,
    ElasticInOut,
    BounceIn,
    BounceOut,
    BounceInOut,
    BackIn,
    BackOut,
    BackInOut,
};
void Describe(DescriptionOf<Type>& type);

// Unknown types are treated as Linear.
double Interpolate(Type type, double t);

constexpr double Linear(double t) { return t; }

namespace Detail {
double Quadratic(double t);
double Cubic(double t);
double Quartic(double t);
double Quintic(double t);
double Exponential(double t);
double Circle(double t);
double Sine(double t);
double Bounce(double t);
double Back(double t);

// Mirror converts an In curve to an Out curve, and vice versa. Join creates an InOut curve from an In curve.
double Mirror(const auto& curve, double t) { return 1 - curve(1 - t); }
double Join(const auto& curve, double t) { return t < 0.5 ? curve(2 * t) * 0.5 : curve(2 * (1 - t)) * -0.5 + 1; }
} // namespace Detail

template<double (*Start)(double)> struct Curve {
    static double In(double t) { return Start(t); }
    static double Out(double t) { return Detail::Mirror(Start, t); }
    static double InOut(double t) { return Detail::Join(Start, t); }
};
using Quadratic = Curve<Detail::Quadratic>;
using Cubic = Curve<Detail::Cubic>;
using Quartic = Curve<Detail::Quartic>;
using Quintic = Curve<Detail::Quintic>;
using Circle = Curve<Detail::Circle>;
using Sine = Curve<Detail::Sine>;
using Bounce = Curve<Detail::Bounce>;
using Back = Curve<Detail::Back>;

struct Exponential : Curve<Detail::Exponential> {
    static double OutIn(double t) { return Detail::Join(Out, t); }
};

// Oscillates with the period p, shifted by p / s.
struct Elastic {
    static double In(double t, double p, double s) { return Detail::Mirror(Out(p, s), t); }
    static double Out(double t, double p, double s);
    static double InOut(double t, double p, double s) { return Detail::Join(In(p, s), t); }
    static std::function<double(double)> In(double p, double s) {
        return [=](double t) { return In(t, p, s); };
    }
    static std::function<double(double)> Out(double p, double s) {
        return [=](double t) { return Out(t, p, s); };
    }
    static std::function<double(double)> InOut(double p, double s) {
        return [=](double t) { return InOut(t, p, s); };
    }
};

} // namespace Qz::Core::Math::Ease
