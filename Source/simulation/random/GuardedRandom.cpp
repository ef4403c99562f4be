#include "simulation/random/GuardedRandom.h"

#include "serialization/Markup.h"
#include "simulation/Simulation.h"

namespace Qz::DeferredSim {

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
