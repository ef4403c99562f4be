#include "expressions/functions/Math.h"

#include "runtime/numbers/Checked.h"
#include "runtime/numbers/Decimal.h"
#include "runtime/time/DateTime.h"
#include "runtime/types/Describe.h"

#include <cmath>

namespace Qz::Express::GlobalContext {

namespace {

// The sines and powers of different C libraries differ in the last bits, but phones and the server must compute
// identical results. SineOf and PowerOf therefore only use operations whose results are defined to the last bit.

// Returns the sine of `angle` plus `quarters` quarter turns.
double SineOf(double angle, int32_t quarters) {
    if (!std::isfinite(angle)) return NAN;
    angle = std::fmod(angle, 0x1p50); // adjacent doubles above 2^50 are too far apart for a meaningful sine
    constexpr double cQuarter = 0x1.921fb54442d18p0, cQuarterRest = 0x1.1a62633145c07p-54; // their sum is pi / 2
    double part = std::remainder(angle, cQuarter);
    const double wholeQuarters = std::nearbyint((angle - part) / cQuarter);
    part -= wholeQuarters * cQuarterRest;
    quarters += static_cast<int32_t>(std::fmod(wholeQuarters, 4));
    const bool isCosine = quarters & 1;
    double rest = 0; // the rest of the power series, relative to its first term
    for (int32_t n = isCosine ? 18 : 19; n > 1; n -= 2) rest = part * part / (n * (n - 1)) * (1 - rest);
    const double sine = (isCosine ? 1 : part) * (1 - rest);
    return quarters & 2 ? -sine : sine;
}

// Returns `base` to the power of `exponent`. Both must be finite, and `base` positive.
double PowerOf(double base, double exponent) {
    constexpr int32_t cPlaces = 61; // fractional bits of the fixed-point numbers below
    constexpr uint64_t cOne = uint64_t{1} << cPlaces;

    // Computes the base-2 logarithm: each time the mantissa is squared, it yields the next fractional bit.
    int32_t whole;
    auto mantissa = static_cast<uint64_t>(std::ldexp(std::frexp(base, &whole), 64)); // 1 to 2, with 63 fractional bits
    --whole;
    uint64_t fraction = 0;
    for (int32_t place = 0; place < cPlaces; ++place) {
        const UInt128 square = WideProduct(mantissa, mantissa);
        const bool isTwo = static_cast<bool>(square >> 127);
        mantissa = static_cast<uint64_t>(square >> (isTwo ? 64 : 63));
        fraction = 2 * fraction + isTwo;
    }
    const double estimate = (whole + std::ldexp(static_cast<double>(fraction), -cPlaces)) * exponent;
    if (std::fabs(estimate) > 4096) return estimate < 0 ? 0 : INFINITY;
    if (std::fabs(estimate) < 0x1p-60) return 1;

    int32_t shift;
    const auto factor = static_cast<int64_t>(std::ldexp(std::frexp(exponent, &shift), 53));
    shift -= 53;
    Int128 log = (Int128{whole} * cOne + fraction) * factor;
    log = shift < 0 ? log >> -shift : log << shift;

    // Computes 2 to the power of the fraction, using the power series of the exponential function.
    constexpr uint64_t cLog2 = 0xb17217f7d1cf79ab; // the natural logarithm of 2, with 64 fractional bits
    const auto natural = static_cast<uint64_t>(WideProduct(static_cast<uint64_t>(log) % cOne, cLog2) >> 64);
    uint64_t power = cOne;
    for (uint32_t n = 21; n > 0; --n) power = cOne + static_cast<uint64_t>(WideProduct(power, natural) >> cPlaces) / n;
    return std::ldexp(static_cast<double>(power), static_cast<int32_t>(log >> cPlaces) - cPlaces);
}

} // namespace

float Math::Abs(float value) { return std::fabs(value); }
double Math::Abs(double value) { return std::fabs(value); }
double Math::Cos(double value) { return SineOf(value, 1); }
double Math::Sin(double value) { return SineOf(value, 0); }
float Math::Sqrt(float value) { return std::sqrt(value); }
double Math::Sqrt(double value) { return std::sqrt(value); }
float Math::Floor(float value) { return std::floor(value); }
double Math::Floor(double value) { return std::floor(value); }
float Math::Ceiling(float value) { return std::ceil(value); }
double Math::Ceiling(double value) { return std::ceil(value); }

double Math::Pow(double value1, double value2) {
    // These cases return NaN, even if std::pow returns a number, as it does for pow(1, NaN).
    const bool hasFraction = std::isfinite(value2) && std::trunc(value2) != value2;
    if (std::isnan(value1) || std::isnan(value2) || (value1 == -1 && std::isinf(value2))) return NAN;
    if (value1 < 0 && hasFraction) return NAN;
    // For zeros and infinities, all C libraries return the same result. Adding 0.0 turns a negative zero into a
    // positive one.
    if (value1 == 0 || std::isinf(value1) || std::isinf(value2)) return std::pow(value1, value2) + 0.0;
    const double power = PowerOf(std::fabs(value1), value2);
    return value1 < 0 && std::fmod(value2, 2) != 0 ? 0.0 - power : power;
}

double Math::Round(double value) {
    double whole;
    const double fraction = std::modf(value, &whole);
    if (std::fabs(fraction) != 0.5) return value < 0 ? std::ceil(value - 0.5) : std::floor(value + 0.5);
    return std::fmod(whole, 2) == 0 ? whole : whole + 2 * fraction;
}

Math::Fixed Math::ToFixedPointNumber(TimeSpan timeSpan) {
    return Fixed::Divide(timeSpan.ticks, TimeSpan::cTicksPerSecond);
}

namespace {

// Calls a function for each of the types, to describe one overload per type.
template<class... T> struct For {
    template<class F> static void Each(const F& add) { (add(std::type_identity<T>()), ...); }
};

} // namespace

void Math::Describe(DescriptionOf<Math>& type) {
    const auto unary = [&](const char* name, auto list, auto function) {
        decltype(list)::Each([&]<class T>(std::type_identity<T>) {
            type.Method(name, static_cast<T (*)(T)>(function(std::type_identity<T>())), {"value"});
        });
    };
#define QZ_UNARY(NAME, ...)                                                                                            \
    unary(#NAME, For<__VA_ARGS__>(), []<class T>(std::type_identity<T>) -> T (*)(T) { return &Math::NAME; })
    QZ_UNARY(Abs, int32_t, int64_t, float, double, Fixed);
    QZ_UNARY(Cos, float, double, Fixed);
    QZ_UNARY(Sin, float, double, Fixed);
    QZ_UNARY(Sqrt, float, double, Fixed);
    QZ_UNARY(Round, float, double, Fixed);
    QZ_UNARY(Floor, float, double, Fixed);
    QZ_UNARY(Ceiling, float, double, Fixed);
#undef QZ_UNARY

    For<int32_t, int64_t, float, double, Fixed>::Each([&]<class T>(std::type_identity<T>) {
        type.Method("Min", &Math::Min<T>, {"value1", "value2"});
        type.Method("Max", &Math::Max<T>, {"value1", "value2"});
        type.Method("Clamp", &Math::Clamp<T>, {"value", "min", "max"});
    });
    For<std::string, DateTime, TimeSpan, Decimal>::Each([&]<class T>(std::type_identity<T>) {
        type.Method("Clamp", &Math::Clamp<T>, {"value", "min", "max"});
    });
    type.Method("Pow", static_cast<float (*)(float, float)>(&Math::Pow), {"value1", "value2"});
    type.Method("Pow", static_cast<double (*)(double, double)>(&Math::Pow), {"value1", "value2"});
    type.Method("Pow", static_cast<Fixed (*)(Fixed, int32_t)>(&Math::Pow), {"x", "y"});
    type.Method("ToFixedPointNumber", &Math::ToFixedPointNumber, {"timeSpan"});
}

} // namespace Qz::Express::GlobalContext
