#include "core/numbers/FPNLookupTable.h"
#include "runtime/Exception.h"

#include <iterator>

namespace Qz::Core::Math {

using Number = FixedPointNumber;

static constexpr int64_t cSteps = std::size(FPNLookupTable::Sine);
static_assert(std::size(FPNLookupTable::ArcSine) == cSteps);

Number Number::WrapToTwoPi(Number radians) noexcept {
    int64_t remainder = radians.m_rawValue % TwoPi.m_rawValue;
    return CreateRaw(remainder < 0 ? remainder + TwoPi.m_rawValue : remainder);
}

Number Number::Sin(Number radians) noexcept {
    int64_t angle = WrapToTwoPi(radians).m_rawValue;
    int64_t quarter = angle / HalfPi.m_rawValue;
    Number part = CreateRaw(angle % HalfPi.m_rawValue) / HalfPi;
    int64_t index = (part * cSteps).ToLong();
    int64_t sine = FPNLookupTable::Sine[quarter % 2 == 0 ? index : cSteps - 1 - index];
    return CreateRaw(quarter < 2 ? sine : -sine);
}

Number Number::Cos(Number radians) { return Sin(radians + HalfPi); }

Number Number::Tan(Number radians) { return Sin(radians) / Cos(radians); }

// Arguments are rounded down to a table entry, so results for negative arguments may be one entry further from zero.
Number Number::Asin(Number x) {
    if (x < NegativeOne || x > One) throw ArgumentOutOfRangeException("x");
    int64_t index = (x * (cSteps - 1)).ToLong();
    return CreateRaw(index < 0 ? -FPNLookupTable::ArcSine[-index] : FPNLookupTable::ArcSine[index]);
}

Number Number::Acos(Number x) { return HalfPi - Asin(x); }

} // namespace Qz::Core::Math
