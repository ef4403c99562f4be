#pragma once
// Events that the screens before a round publish or receive in the presentation domain. The tutorial waits for some of
// them.
#include "screens/navigation/Intents.h"

namespace Brackwen::Client {

struct PreZidorDialogShown {
    Ref<Sim::Adventures::AdventurePoint> AdventurePoint;
    Ref<Sim::Proto::ProtoZidorRoom> ProtoZidorRoom;
};
struct ZidorRoomSelectDialogShown {
    Ref<Sim::Adventures::AdventurePoint> AdventurePoint;
};
struct StickerBookClosedOnStarUpEvent { // sent after the celebration of a new star
    Ref<Sim::Adventures::AdventurePoint> Casino;
};

} // namespace Brackwen::Client
