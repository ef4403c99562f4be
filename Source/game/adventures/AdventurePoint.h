#pragma once
// One stop on the map of an adventure, as the player has it: its rooms, and what he has seen of them.
#include "game/MetaSimObject.h"
#include "game/zidor/ZidorRoom.h"

namespace Brackwen::Sim::Adventures {

class AdventurePoint final : public MetaSimObject {
public:
    static void Describe(DescriptionOf<AdventurePoint>& type);

    // What was seen stays so. Raises KeyNotFoundException for a room that isn't here.
    void UpdateRoomSeenStates(const ProtoRef<Proto::ProtoZidorRoom>& protoRoom, bool hasSeenRoomUnlockInterstitial,
                              bool hasSeenRoomSelectRoomUnlock, bool hasSeenStarUpRoomUnlock,
                              bool hasSeenCardSelectRoom);

    int32_t Stars = 0;
    Dictionary<ProtoRef<Proto::ProtoZidorRoom>, Ref<ZidorRoom>> ActiveZidorRooms;
};

} // namespace Brackwen::Sim::Adventures
