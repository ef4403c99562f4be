#include "game/BrackwenSimulation.h"

#include "serialization/Markup.h"

namespace Brackwen::Sim {

void BrackwenSimulation::Describe(DescriptionOf<BrackwenSimulation>& type) {
    type.Base<Simulation>().Mark(Serialization::SerializedType());
}

} // namespace Brackwen::Sim
