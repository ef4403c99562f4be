#pragma once
// The functions that are available to expressions as `Math`, such as `Math.Max(coins, 5)`.
//
// The results are bit-identical on every machine. Functions of fixed-point numbers throw the same exceptions as
// FixedPointNumber. The others never throw: a NaN stays a NaN, and the absolute value of the smallest integer is that
// integer itself. Round() rounds halves to the nearest even number, but fixed-point halves up.
#include "core/numbers/FixedPointNumber.h"
#include "runtime/time/TimeSpan.h"
#include "runtime/types/TypeOf.h"

namespace Qz::Express::GlobalContext {

struct Math {
    Math() = delete;
    static void Describe(DescriptionOf<Math>& type);

    using Fixed = Core::Math::FixedPointNumber;

    static int32_t Abs(int32_t value) { return value < 0 ? -value : value; }
    static int64_t Abs(int64_t value) { return value < 0 ? -value : value; }
    static float Abs(float value);
    static double Abs(double value);
    static Fixed Abs(Fixed value) { return Fixed::Abs(value); }

    static float Cos(float value) { return static_cast<float>(Cos(static_cast<double>(value))); }
    static double Cos(double value);
    static Fixed Cos(Fixed value) { return Fixed::Cos(value); }
    static float Sin(float value) { return static_cast<float>(Sin(static_cast<double>(value))); }
    static double Sin(double value);
    static Fixed Sin(Fixed value) { return Fixed::Sin(value); }

    // If both numbers are equal, Min and Max return the second one.
    template<class T> static T Min(T value1, T value2) { return value1 < value2 || value1 != value1 ? value1 : value2; }
    template<class T> static T Max(T value1, T value2) { return value1 > value2 || value1 != value1 ? value1 : value2; }

    static float Pow(float value1, float value2) { return static_cast<float>(Pow(double{value1}, double{value2})); }
    static double Pow(double value1, double value2);
    static Fixed Pow(Fixed x, int32_t y) { return Fixed::Pow(x, y); }
    static float Sqrt(float value);
    static double Sqrt(double value);
    static Fixed Sqrt(Fixed value) { return Fixed::Sqrt(value, 0); }

    // NaN counts as lower than any number. If `min` is greater than `max`, the result is one of the two.
    template<class T> static T Clamp(T value, T min, T max) {
        if (IsLess(value, min)) return min;
        return IsLess(max, value) ? max : value;
    }

    static float Round(float value) { return static_cast<float>(Round(static_cast<double>(value))); }
    static double Round(double value);
    static Fixed Round(Fixed value) { return Fixed::Round(value); }
    static float Floor(float value);
    static double Floor(double value);
    static Fixed Floor(Fixed value) { return Fixed::Floor(value); }
    static float Ceiling(float value);
    static double Ceiling(double value);
    static Fixed Ceiling(Fixed value) { return Fixed::Ceil(value); }

    static Fixed ToFixedPointNumber(TimeSpan timeSpan); // in seconds

private:
    template<class T> static bool IsLess(const T& a, const T& b) { return a < b || (a != a && b == b); }
};

} // namespace Qz::Express::GlobalContext
