#include "simulation/random/LCGRandomAdapter.h"

#include "serialization/Markup.h"

namespace Qz::DeferredSim {

void LCGRandomAdapter::Describe(DescriptionOf<LCGRandomAdapter>& type) {
    type.Implements<IRandomNumberGenerator>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    type.Field("_rand", &LCGRandomAdapter::_rand).Mark(Serialization::SerializedField());
}

} // namespace Qz::DeferredSim
