#include "core/numbers/QzMath.h"
#include "runtime/Exception.h"

#include <bit>
#include <optional>

namespace Qz::Core::Math {

using Number = FixedPointNumber;

static void RequireNotNegative(Number number, const char* caller) {
    if (number < Number::Zero) throw ArithmeticException(std::string(caller) + " called on a negative number");
}

// Returns the value between `min` and `max` whose power is closest to `number`. In a tie, returns the greater value.
static Number GetNearestRoot(Number number, Number min, Number max, int32_t exponent) {
    std::optional<Number> below, above; // the powers of min and max, once known
    for (Number half; (half = (max - min) >> 1) != Number::Zero;) {
        Number middle = min + half;
        Number power = Number::Pow(middle, exponent);
        if (power == number) return middle;
        if (power < number) {
            below = power;
            min = middle;
        } else {
            above = power;
            max = middle;
        }
    }
    if (min == max) return min;
    Number toLow = Number::Abs((below ? *below : Number::Pow(min, exponent)) - number);
    Number toHigh = Number::Abs((above ? *above : Number::Pow(max, exponent)) - number);
    return toLow >= toHigh ? max : min;
}

Number Number::Sqrt(Number number, int64_t breakThreshold) {
    RequireNotNegative(number, "Sqrt");
    if (number == Zero) return Zero;
    constexpr int32_t cMaxSteps = 64;
    try {
        Number estimate = (number + One) >> 1;
        for (int32_t step = 0; step < cMaxSteps; ++step) {
            Number next = (estimate + number / estimate) >> 1;
            if ((estimate - next).m_rawValue <= breakThreshold) {
                if (breakThreshold == 0) return next;
                return GetNearestRoot(number, Min(next, estimate), Max(next, estimate), 2);
            }
            estimate = next;
        }
    } catch (const ArithmeticException&) {
        // An intermediate value was out of range. GetSquareRoot() has other limits, so it may still succeed.
    }
    return GetSquareRoot(number);
}

Number Number::GetSquareRoot(Number number) {
    RequireNotNegative(number, "GetSquareRoot");
    constexpr int64_t cLastStart = 31; // the search for larger roots starts here
    int64_t start = 0;
    while (start < cLastStart && number >= (start + 1) * (start + 1)) ++start;
    if (number == start * start) return Create(start);
    return GetNearestRoot(number, Create(start), start < cLastStart ? Create(start + 1) : number / Create(start), 2);
}

Number Number::GetRoot(Number number, int32_t root) {
    RequireNotNegative(number, "GetRoot");
    if (root < 0) {
        number = One / number;
        root = -root;
    }
    if (root == 1) return number;
    if (root == 0 || number == One) return One;
    if (number == Zero) return Zero;

    if (number < One) return GetNearestRoot(number, number, One, root);
    if (number < 2) return GetNearestRoot(number, One, number, root);
    const auto bits = static_cast<int32_t>(std::bit_width(static_cast<uint64_t>(number.ToLong())));
    Number low = One << ((bits - 1) / root);
    return GetNearestRoot(number, low, low << 1, root);
}

Number Number::Pow(Number x, int32_t y) { return QzMath::Pow(x, y); }

// x^p is the square root of x^2p. A fractional exponent is therefore doubled, together with the precision, until the
// precision reaches 1.
Number Number::Power(Number value, Number power, Number precision) {
    constexpr Number cSmallest = CreateRaw(1);
    if (power == Zero) return One;
    precision = Max(precision, cSmallest);
    if (power < Zero) {
        Number divisor = Power(value, -power, precision);
        return One / (divisor == Zero ? cSmallest : divisor);
    }
    if (power >= 10) {
        Number half = Power(value, power >> 1, Max(precision >> 1, cSmallest));
        return half * half;
    }
    if (power >= One) return value * Power(value, power - One, precision);
    if (precision < One) value = Power(value, power << 1, precision << 1);
    return Sqrt(value, 0);
}

} // namespace Qz::Core::Math
