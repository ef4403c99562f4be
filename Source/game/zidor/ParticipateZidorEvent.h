#pragma once
// The player has paid for a round of bingo, and it begins. His own simulation tells of it.
#include "runtime/types/Describe.h"

namespace Brackwen::Sim::Adventures {
class AdventurePoint;
}
namespace Brackwen::Sim::Proto {
class ProtoZidorRoom;
}

namespace Brackwen::Sim::Meta {

struct ParticipateZidorEvent {
    Qz::Ref<Adventures::AdventurePoint> AdventurePoint;
    Qz::Ref<Proto::ProtoZidorRoom> ZidorRoom;
    static void Describe(Qz::DescriptionOf<ParticipateZidorEvent>& type);
};

} // namespace Brackwen::Sim::Meta
