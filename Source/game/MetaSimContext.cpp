#include "game/MetaSimContext.h"

#include "game/MetaSimulation.h"

namespace Brackwen::Sim::Meta {

void MetaSimContext::Describe(DescriptionOf<MetaSimContext>& type) {
    type.Implements<ISimContext<MetaSimulation>>().Implements<IRandomContext>().Mark(Serialization::SerializedType());
}

Ref<IRandomNumberGenerator> MetaSimContext::Random() const { return _sim->Random(); }

} // namespace Brackwen::Sim::Meta
