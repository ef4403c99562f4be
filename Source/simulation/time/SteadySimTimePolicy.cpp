#include "simulation/time/SteadySimTimePolicy.h"

#include "serialization/Markup.h"

namespace Qz::DeferredSim {

void SteadySimTimePolicy::Describe(DescriptionOf<SteadySimTimePolicy>& type) {
    type.Implements<ISimTimePolicy>().Implements<ISimTimeData>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    type.Field("_steadyTime", &SteadySimTimePolicy::_steadyTime).Mark(Serialization::SerializedField());
}

void SteadySimTimePolicy::AdvanceSimTime(ISimTimeData& simTimeData, SimTime newNow, SimTime) {
    if (newNow != simTimeData.Now()) throw NotSupportedException("Can't progress time in a SteadySimTimePolicy");
}

} // namespace Qz::DeferredSim
