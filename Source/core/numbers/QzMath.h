#pragma once
// Small helpers for numbers of any type, and for angles in degrees.
//
//     QzMath::Pow(int64_t{10}, 3)                   // 1000; also for FixedPointNumber, float, …
//     QzMath::GCD(firstPeriod, secondPeriod)
//     QzMath::RoundUpLogic(amount * factor)         // rounds up, for example to whole coins
//     QzMath::NormalizeAngle(-90)                   // 270
#include "core/numbers/Arithmetic.h"
#include "runtime/Exception.h"

namespace Qz::Core::Math {

template<class T> struct Vector3;

namespace QzMath {

inline constexpr double Pi = 3.141592653589793;
inline constexpr double Tau = 6.283185307179586;
inline constexpr double Rad2Deg = 57.29577951308232;
inline constexpr double Deg2Rad = 0.017453292519943295;

constexpr double Clamp(double value, double min, double max) { return value > max ? max : value < min ? min : value; }
// Lerp and InverseLerp don't clamp their results.
constexpr double Lerp(double a, double b, double t) { return (b - a) * t + a; }
constexpr double InverseLerp(double a, double b, double v) { return (v - a) / (b - a); }

// Normalizes the angle to the range from 0 to 360, both inclusive.
float NormalizeAngle(float degrees);
Vector3<float> NormalizeRotation(const Vector3<float>& degrees);

// Rounds up, and clamps the result to the range of int32_t.
int32_t RoundUpLogic(FixedPointNumber number);

// For an integer and a negative exponent, returns 0, unless the value is 1 or -1. Throws if the value is 0 and the
// exponent isn't positive.
template<class T> T Pow(T value, int32_t exponent) {
    using A = Arithmetic<T>;
    if (exponent == 1) return value;
    if (exponent == 0) {
        if (A::Equal(value, A::Zero())) throw ArithmeticException("Pow(0, 0) is undefined");
        return A::One();
    }
    if (A::Equal(value, A::Zero())) {
        if (exponent < 0) ThrowDivideByZero();
        return value;
    }
    if (A::Equal(value, A::One())) return value;

    uint64_t bits = MagnitudeOf(exponent);
    T result = bits & 1 ? value : A::One();
    while (bits >>= 1) {
        value = A::Multiply(value, value);
        if (bits & 1) result = A::Multiply(result, value);
    }
    return exponent < 0 ? A::Divide(A::One(), result) : result;
}

template<class T> T GCD(const T& a, const T& b) {
    using A = Arithmetic<T>;
    T larger = A::Abs(a), smaller = A::Abs(b);
    while (!A::Equal(smaller, A::Zero())) larger = std::exchange(smaller, A::Mod(larger, smaller));
    return larger;
}

} // namespace QzMath

} // namespace Qz::Core::Math
