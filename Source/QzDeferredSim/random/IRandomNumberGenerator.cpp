#include "QzDeferredSim/random/GuardedRandom.h"
#include "QzDeferredSim/simulation/Simulation.h"
#include "serialization/Markup.h"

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

void GuardedRandom::Describe(DescriptionOf<GuardedRandom>& type) {
    type.Implements<IRandomNumberGenerator>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    type.Field("_owningSim", &GuardedRandom::_owningSim).Mark(Serialization::SerializedField());
    type.Field("_rand", &GuardedRandom::_rand).Mark(Serialization::SerializedField());
}

IRandomNumberGenerator& GuardedRandom::Checked() const {
    const Ref<Simulation> sim = _owningSim.Lock();
    if (!sim || !sim->IsProcessing())
        throw InvalidOperationException("Call to generate random number when the sim isn't processing");
    return *_rand;
}

} // namespace Qz::DeferredSim
