#include "expressions/functions/Math.h"

#include "runtime/numbers/Decimal.h"
#include "runtime/time/DateTime.h"
#include "runtime/types/Describe.h"

#include <cmath>

namespace Qz::Express::GlobalContext {

float Math::Abs(float value) { return std::fabs(value); }
double Math::Abs(double value) { return std::fabs(value); }
double Math::Cos(double value) { return std::cos(value); }
double Math::Sin(double value) { return std::sin(value); }
float Math::Sqrt(float value) { return std::sqrt(value); }
double Math::Sqrt(double value) { return std::sqrt(value); }
float Math::Floor(float value) { return std::floor(value); }
double Math::Floor(double value) { return std::floor(value); }
float Math::Ceiling(float value) { return std::ceil(value); }
double Math::Ceiling(double value) { return std::ceil(value); }

double Math::Pow(double value1, double value2) {
    // The C library returns 1 for some of these.
    if (std::isnan(value1) || std::isnan(value2) || (value1 == -1 && std::isinf(value2))) return NAN;
    return std::pow(value1, value2) + 0.0; // there is no negative zero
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

// The overloads of one function for these types.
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
