#include "simulation/random/IRandomNumberGenerator.h"

#include "runtime/types/Describe.h"

namespace Qz::DeferredSim {

void IRandomNumberGenerator::Describe(DescriptionOf<IRandomNumberGenerator>& type) {
    using Generator = IRandomNumberGenerator;
    type.Property("PeekCurrent", &Generator::PeekCurrent);
    type.Method("GenerateCanonical", &Generator::GenerateCanonical);
    type.Method("RangeCanonical", &Generator::RangeCanonical, {"lower", "upper"});
    type.Method<int32_t (Generator::*)(int32_t, int32_t)>("Range", &Generator::Range, {"lower", "upper"});
    type.Method("Long", &Generator::Long);
}

Core::Math::FixedPointNumber IRandomNumberGenerator::Range(FixedPointNumber lower, FixedPointNumber upper) {
    if (lower > upper) throw InvalidOperationException("Expected lower <= upper");
    if (upper >= FixedPointNumber::MaxValue) throw OverflowException();
    return RangeCanonical(lower, FixedPointNumber::CreateRaw(upper.Raw() + 1));
}

} // namespace Qz::DeferredSim
