#include "game/zidor/room/FrameBasedSim.h"

#include "runtime/tasks/Delay.h"
#include "serialization/Markup.h"

namespace Vintrel::Sim::ZidorSim {

void FrameBasedSim::Describe(DescriptionOf<FrameBasedSim>& type) {
    type.Base<BrackwenSimulation>().Mark(Serialization::SerializedType());
    type.Property("ElapsedTime", &FrameBasedSim::ElapsedTime);
    type.Method<TimeSpan (FrameBasedSim::*)(SimTime, SimTime) const>("GetElapsedTime", &FrameBasedSim::GetElapsedTime,
                                                                     {"end", "start"});
}

Task<> FrameBasedSim::WaitFor(IClock& clock, SimTimeSpan span) const { return Delay(clock, GetElapsedTime(span)); }

Task<> FrameBasedSim::WaitTill(IClock& clock, SimTime time, TimeSpan minimum) const {
    return Delay(clock, std::max(GetTimeToTarget(time), minimum));
}

} // namespace Vintrel::Sim::ZidorSim
