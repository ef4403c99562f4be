#include "game/zidor/round/ZidorSim.h"

#include "serialization/Markup.h"

namespace Vintrel::Sim::ZidorSim {

void ZidorSim::Describe(DescriptionOf<ZidorSim>& type) {
    type.Base<BrackwenSimulation>().Mark(Serialization::SerializedType());
}

} // namespace Vintrel::Sim::ZidorSim
