#include "simulation/random/GuardedRandom.h"

#include "serialization/Markup.h"
#include "simulation/Simulation.h"

namespace Qz::DeferredSim {

template<class T> void GuardedRandomOf<T>::Describe(DescriptionOf<GuardedRandomOf>& type) {
    type.template Implements<IRandomNumberGenerator>().Mark(Serialization::SerializedType());
    type.template Constructor<>();
    type.Field("_owningSim", &GuardedRandomOf::_owningSim).Mark(Serialization::SerializedField());
    const auto rand = &GuardedRandomOf::_rand;
    type.Field("_rand", StorageOf<Ref<T>>::cStorage, Detail::OffsetOf(&rand)).Mark(Serialization::SerializedField());
}
template void GuardedRandomOf<Param<0>>::Describe(DescriptionOf<GuardedRandomOf>&);
template void GuardedRandomOf<IRandomNumberGenerator>::Describe(DescriptionOf<GuardedRandomOf>&);

IRandomNumberGenerator& GuardedRandom::Checked() const {
    const Ref<Simulation> sim = _owningSim.Lock();
    if (!sim || !sim->IsProcessing())
        throw InvalidOperationException("Call to generate random number when the sim isn't processing");
    return *_rand;
}

} // namespace Qz::DeferredSim
